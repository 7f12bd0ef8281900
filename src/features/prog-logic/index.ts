import type { ResourceKind } from '@app/feature/resource-lists';
import { texts } from './texts';

export * as pages from './pages';
export const resources: readonly ResourceKind[] = [
  { name: 'progLogic', texts, load: () => import('./prog-logic.provider').then((m) => m.listedProgLogic) },
];
