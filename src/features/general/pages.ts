import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const GeneralPage = page('general', () => import('./pages/general').then((m) => m.GeneralPage));
export const PinModal = page('pin-modal', () => import('./modals/pin-modal').then((m) => m.PinModal));
export const DisplayPage = page('display', () => import('./display/display-page').then((m) => m.DisplayPage));
