/*
 * Names the two tab pages and the range modal and ties them to their texts. Each loader is a
 * function with a dynamic import, so naming a page here does not load its component.
 */
import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const MedrixTouchTabsPage = page('medrix-touch-tabs', () =>
  import('./pages/medrix-touch-tabs').then((m) => m.MedrixTouchTabsPage),
);
export const QuarvControlPadTabsPage = page('quarv-control-pad-tabs', () =>
  import('./pages/quarv-control-pad-tabs').then((m) => m.QuarvControlPadTabsPage),
);
export const MedrixTouchSensorRangeModal = page('medrix-touch-sensor-range-modal', () =>
  import('./modals/medrix-touch-sensor-range-modal').then((m) => m.MedrixTouchSensorRangeModal),
);
