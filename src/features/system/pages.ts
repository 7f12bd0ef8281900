import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const ChangeLirraKQModelModalPage = page('page-change-lirraKQ-model-modal', () =>
  import('./modals/change-model-modal').then((m) => m.ChangeLirraKQModelModalPage),
);
export const SystemPage = page('system', () => import('./pages/system').then((m) => m.SystemPage));
