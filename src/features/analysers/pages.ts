import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const KhWardenTabsPage = page('kh-warden-tabs', () =>
  import('./kh/kh-warden-tabs').then((m) => m.KhWardenTabsPage),
);
export const IonWardenTabsPage = page('ion-warden-tabs', () =>
  import('./ion/ion-warden-tabs').then((m) => m.IonWardenTabsPage),
);
export const IonWardenSensorDetailsModal = page('page-ion-warden-sensordetails-modal', () =>
  import('./ion/sensor-details-modal').then((m) => m.IonWardenSensorDetailsModalPage),
);
export const IonWardenSensorPerformanceModal = page('page-ion-warden-sensorperformance-modal', () =>
  import('./ion/sensor-performance-modal').then((m) => m.IonWardenSensorPerformanceModalPage),
);
export const TubeVolumeModal = page('tube-volume-modal', () =>
  import('./parts/tube-volume-modal').then((m) => m.TubeVolumeModalPage),
);
