import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const StirrersPage = page('stirrers', () => import('./pages/stirrers').then((m) => m.StirrersPage));
export const StirrerDetailsPage = page('stirrer-details', () =>
  import('./pages/stirrer-details').then((m) => m.StirrerDetailsPage),
);
