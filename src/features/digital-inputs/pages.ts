import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const DigitalInputPage = page('digital-input', () =>
  import('./pages/digital-input').then((m) => m.DigitalInputPage),
);
