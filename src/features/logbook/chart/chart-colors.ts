import { DestroyRef, inject, type Signal, signal } from '@angular/core';
import { readColor } from '@app/widgets/shade';
import { DEFAULT_COLOR, type LogbookCategory } from '../logbook-model';

/** From 0 to 255, as bright as people see it. */
const [BRIGHT, DARK] = [170, 70];

/** In a component's constructor: whether the dark look is on. */
export function darkLook(): Signal<boolean> {
  const query = matchMedia('(prefers-color-scheme: dark)');
  const isDark = signal(query.matches);
  const read = () => isDark.set(query.matches);
  query.addEventListener('change', read);
  inject(DestroyRef).onDestroy(() => query.removeEventListener('change', read));
  return isDark;
}

/** The colour of a category, moved away from that of the page: some sensors are pale, and one is black. */
export function colorOf({ extendedPara: { Color = DEFAULT_COLOR } }: LogbookCategory, isDark: boolean): string {
  const color = readColor(Color);
  if (!color) return DEFAULT_COLOR;
  const brightness = 0.299 * color.Red + 0.587 * color.Green + 0.114 * color.Blue;
  if (isDark && brightness < DARK) color.lighten(40);
  if (!isDark && brightness > BRIGHT) color.darken(25);
  return color.toHex();
}
