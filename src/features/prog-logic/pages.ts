import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const ProgLogicPage = page('prog-logic', () => import('./pages/prog-logic').then((m) => m.ProgLogicPage));
export const ProgLogicDetailsPage = page('prog-logic-details', () =>
  import('./pages/prog-logic-details').then((m) => m.ProgLogicDetailsPage),
);
