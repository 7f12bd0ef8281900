import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const TimersPage = page('timers', () => import('./pages/timers').then((m) => m.TimersPage));
export const TimerTabsPage = page('timer-tabs', () => import('./pages/timer-tabs').then((m) => m.TimerTabsPage));
export const TimerTimeModal = page('timer-time-modal', () =>
  import('./modals/timer-time-modal').then((m) => m.TimerTimeModal),
);
