import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { expect, it, vi } from 'vitest';
import { Modals } from '@app/navigation/modals';
import { ColorPickerModalPage } from './color-picker-modal';
import { hexOf, readColor, shadeOf } from './shade';

async function open(inputs: { color?: string; presetColors?: string[] }) {
  const close = vi.fn();
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: Modals, useValue: { close } }],
  });
  const fixture = TestBed.createComponent(ColorPickerModalPage);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  await fixture.whenStable();
  const page: HTMLElement = fixture.nativeElement;
  const presets = [...page.querySelectorAll<HTMLElement>('.presets button')];
  const sliders = [...page.querySelectorAll<HTMLInputElement>('input[type=range]')];
  return {
    presets,
    places: () => sliders.map((slider) => slider.valueAsNumber),
    async move(slider: number, value: number) {
      sliders[slider]!.valueAsNumber = value;
      sliders[slider]!.dispatchEvent(new Event('input'));
      await fixture.whenStable();
    },
    async type(value: string) {
      page.querySelector('ion-input')!.dispatchEvent(new CustomEvent('ionInput', { detail: { value } }));
      await fixture.whenStable();
    },
    apply() {
      page.querySelector<HTMLElement>('ion-footer ion-button')!.click();
      return close.mock.lastCall![0];
    },
  };
}

it('gives each colour back as it was mixed', () => {
  for (const color of ['#2889e9', '#fff500', '#ec4040', '#0625a0', '#7f7f7f', '#000000', '#01fe02'])
    expect(hexOf(shadeOf(readColor(color)!))).toBe(color);
});

it('answers the colour as it came until somebody changes it, then six digits', async () => {
  const picker = await open({ color: '#0f8' });
  expect(picker.apply()).toBe('#0f8');
  expect(picker.presets).toHaveLength(6);
  picker.presets[5]!.click();
  expect(picker.apply()).toBe('#ec4040');
  await picker.type('#12345');
  expect(picker.apply()).toBe('#ec4040');
  await picker.type('2889E9');
  expect(picker.apply()).toBe('#2889e9');
});

it('keeps the sliders where they are when the colour has no hue for a while', async () => {
  const picker = await open({ color: '#2889e9', presetColors: [] });
  const [hue, saturation] = picker.places();
  await picker.move(2, 0);
  expect(picker.apply()).toBe('#000000');
  await picker.move(2, 91);
  expect(picker.places()).toEqual([hue, saturation, 91]);
  await picker.move(1, 0);
  await picker.move(1, 83);
  expect(picker.places()).toEqual([hue, 83, 91]);
});

it('calls the colours of lights by their names', async () => {
  const { presets } = await open({ presetColors: ['#0625a0', '#2889e9'] });
  expect(presets.map(({ ariaLabel }) => ariaLabel)).toEqual(['MAINTENANCE.LIRRA_COLORS.COLOR7', '#2889e9']);
});
