import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const VortechControllerPage = page('vortech-controller', () =>
  import('./pages/vortech-controller').then((m) => m.VortechControllerPage),
);
export const VtControllerDetailsPage = page('vt-controller-details', () =>
  import('./pages/vt-controller-details').then((m) => m.VtControllerDetailsPage),
);
export const VtControllerIntervalModal = page('vt-controller-interval-modal', () =>
  import('./modals/vt-controller-interval-modal').then((m) => m.VtControllerIntervalModalPage),
);
