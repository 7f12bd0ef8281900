import type { ResourceKind } from '@app/feature/resource-lists';
import { texts } from './texts';

export * as pages from './pages';
export const resources: readonly ResourceKind[] = [
  { name: 'timers', texts, load: () => import('./timer.provider').then((m) => m.listedTimers) },
];
