import type { ResourceKind } from '@app/feature/resource-lists';
import { texts } from './texts';

export * as pages from './pages';
export { tiles } from './tile/tiles';
export const resources: readonly ResourceKind[] = [
  { name: 'feedPauses', texts, load: () => import('./feedpause.provider').then((m) => m.listedFeedPauses) },
  { name: 'feeders', texts, load: () => import('./feeder.provider').then((m) => m.listedFeeders) },
  { name: 'reminders', texts, load: () => import('./reminder.provider').then((m) => m.listedReminders) },
];
