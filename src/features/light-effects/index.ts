import type { ResourceKind } from '@app/feature/resource-lists';
import { texts } from './texts';

export * as pages from './pages';
export { tiles } from './tile/tiles';
export const resources: readonly ResourceKind[] = [
  {
    name: 'lightscenes',
    texts,
    load: () => import('./light-scenes/lightscene.provider').then((m) => m.listedLightscenes),
  },
];
