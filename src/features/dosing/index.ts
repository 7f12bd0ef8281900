import type { ResourceKind } from '@app/feature/resource-lists';
import { texts } from './texts';

export * as pages from './pages';
export { tiles } from './tile/tiles';
export const resources: readonly ResourceKind[] = [
  { name: 'dosingPumps', texts, load: () => import('./dosing-pump.provider').then((m) => m.listedDosingPumps) },
];
