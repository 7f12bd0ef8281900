import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const KhWardenTabsPage = page('kh-warden-tabs', () =>
  import('./kh/kh-warden-tabs').then((m) => m.KhWardenTabsPage),
);
export const TubeVolumeModal = page('tube-volume-modal', () =>
  import('./parts/tube-volume-modal').then((m) => m.TubeVolumeModalPage),
);
