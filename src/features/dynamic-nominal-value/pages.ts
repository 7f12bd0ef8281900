import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const DynamicNominalValueChannelDetailsPage = page('page-dynamic-nominal-value', () =>
  import('./pages/channel-details').then((m) => m.DynamicNominalValueChannelDetailsPage),
);
export const DynamicNominalValueFileRecordsAddEditModal = page(
  'page-dynamic-nominal-value-file-records-addedit-modal',
  () => import('./modals/file-record-modal').then((m) => m.DynamicNominalValueFileRecordsAddEditModal),
);
