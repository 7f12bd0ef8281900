import type { Modals } from '@app/navigation/modals';
import { isOfDevice, type ListedEvent, type LogbookCategory } from './logbook-model';
import { AddEditLogbookEventModal, EditLogbookSensorEventModal } from './pages';

/** Opens the form of an entry: that of the user's own ones, or that of what the device has recorded. */
export const openEventForm = (
  modals: Modals,
  { event, category }: ListedEvent,
  categories: readonly LogbookCategory[],
) =>
  isOfDevice(category)
    ? modals.open(EditLogbookSensorEventModal, { event, category })
    : modals.open(AddEditLogbookEventModal, { event, categories });
