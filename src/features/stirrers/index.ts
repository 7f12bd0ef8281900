import type { ResourceKind } from '@app/feature/resource-lists';
import { texts } from './texts';

export * as pages from './pages';
export { tiles } from './tile/tiles';
export const resources: readonly ResourceKind[] = [
  { name: 'stirrers', texts, load: () => import('./stirrer.provider').then((m) => m.listedStirrers) },
];
