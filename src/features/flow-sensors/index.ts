/*
 * Offers the feature's pages, tiles and resource kind, whose provider is imported when `load()` is
 * called.
 */
import type { ResourceKind } from '@app/feature/resource-lists';
import { texts } from './texts';

export * as pages from './pages';
export { tiles } from './tile/tiles';
export const resources: readonly ResourceKind[] = [
  { name: 'flowSensors', texts, load: () => import('./flow-sensor.provider').then((m) => m.listedFlowSensors) },
];
