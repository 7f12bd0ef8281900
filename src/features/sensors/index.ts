import type { ResourceKind } from '@app/feature/resource-lists';

export * as pages from './pages';
export { tiles } from './tile/tiles';
export const resources: readonly ResourceKind[] = [
  { name: 'sensors', load: () => import('./listed-sensors').then((m) => m.listedSensors) },
];
