import type { ResourceKind } from '@app/feature/resource-lists';
import { texts } from './texts';

export * as pages from './pages';
export const resources: readonly ResourceKind[] = [
  { name: 'oneToTenVInterfaces', texts, load: () => import('./one-to-ten-v.provider').then((m) => m.listedInterfaces) },
];
