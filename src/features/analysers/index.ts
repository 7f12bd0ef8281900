import type { ResourceKind } from '@app/feature/resource-lists';

export * as pages from './pages';
export { tiles } from './tile/tiles';
export const resources: readonly ResourceKind[] = [
  { name: 'khWarden', load: () => import('./kh/kh-warden.provider').then((m) => m.listedKhWarden) },
  { name: 'ionWarden', load: () => import('./ion/ion-warden.provider').then((m) => m.listedIons) },
];
