import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const ApiTestPage = page('page-api-test', () => import('./pages/api-test').then((m) => m.ApiTestPage));
export const ChangeLirraKQModelModal = page('page-change-lirraKQ-model-modal', () =>
  import('./modals/change-model-modal').then((m) => m.ChangeLirraKQModelModalPage),
);
export const MyQuarvModal = page('myquarv-modal', () =>
  import('./modals/my-quarv-modal').then((m) => m.MyQuarvModalPage),
);
export const SystemPage = page('system', () => import('./pages/system').then((m) => m.SystemPage));
