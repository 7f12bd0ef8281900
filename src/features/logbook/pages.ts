import { inject } from '@angular/core';
import { CloudLogin } from '@app/cloud/cloud-login';
import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const LogbookTabsPage = page(
  'logbook-tabs',
  () => import('./pages/logbook-tabs').then((m) => m.LogbookTabsPage),
  () => inject(CloudLogin).mayEnter('LOGBOOK.ALERT_MYQUARV_INACTIVE.MESSAGE'),
);
export const DeviceChartPage = page('device-chart', () =>
  import('./pages/device-chart').then((m) => m.DeviceChartPage),
);
export const FilterLogbookEventsModal = page('modal-filter-logbook-events', () =>
  import('./modals/filter-logbook-events-modal').then((m) => m.FilterLogbookEventsModalPage),
);
export const AddEditLogbookEventModal = page('modal-add-edit-logbook-events', () =>
  import('./modals/add-edit-logbook-event-modal').then((m) => m.AddEditLogbookEventModalPage),
);
export const EditLogbookSensorEventModal = page('modal-edit-logbook-sensor-events', () =>
  import('./modals/edit-logbook-sensor-event-modal').then((m) => m.EditLogbookSensorEventModalPage),
);
export const AddEditLogbookSourceModal = page('modal-add-edit-logbook-sources', () =>
  import('./modals/add-edit-logbook-source-modal').then((m) => m.AddEditLogbookSourceModalPage),
);
export const ChartFilterModal = page('chart-filter-modal', () =>
  import('./chart/chart-filter-modal').then((m) => m.ChartFilterModalPage),
);
export const LogbookChartModal = page('logbook-chart-modal', () =>
  import('./chart/logbook-chart-modal').then((m) => m.LogbookChartModalPage),
);
