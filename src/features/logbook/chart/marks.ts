import { clipboard, construct, flask, timer } from 'ionicons/icons';
import { type LogbookCategory, typeOf } from '../logbook-model';

const ICONS: Readonly<Record<string, string>> = { clipboard, construct, flask, timer };

/** The icon of a category's type in its colour, as the charts library takes it. */
export function markOf(category: LogbookCategory, color: string): string {
  const [, drawing = ''] = (ICONS[typeOf(category).DefaultIcon] ?? '').split(/utf8,/);
  // Without a size of its own not every browser draws it.
  const colored = drawing.replace('<svg ', `<svg width="64" height="64" fill="${color}" `);
  return `image://data:image/svg+xml;utf8,${encodeURIComponent(colored)}`;
}
