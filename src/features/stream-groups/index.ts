/*
 * Gathers the feature's pages and tiles, and loads its list of stream groups only on demand.
 */
import type { ResourceKind } from '@app/feature/resource-lists';
import { texts } from './texts';

export * as pages from './pages';
export { tiles } from './tile/tiles';
export const resources: readonly ResourceKind[] = [
  { name: 'streamGroups', texts, load: () => import('./stream-group.provider').then((m) => m.listedStreamGroups) },
];
