import type { ResourceKind } from '@app/feature/resource-lists';
import { texts } from './texts';

export * as pages from './pages';
export { tiles } from './tile/tiles';
export const resources: readonly ResourceKind[] = [
  { name: 'illumination', texts, load: () => import('./illumination.provider').then((m) => m.listedIllumination) },
  {
    name: 'variableIlluminations',
    texts,
    load: () => import('./variable-illumination').then((m) => m.listedVariableIlluminations),
  },
];
