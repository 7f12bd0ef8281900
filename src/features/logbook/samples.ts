import { DOSING_PUMP, MEASUREMENT_VALUE } from './category-types';
import { NEW_CATEGORY, NEW_EVENT } from './logbook-model';

const category = { ...NEW_CATEGORY, SourceID: 1, SensorType: MEASUREMENT_VALUE, SourceName: 'Calcium', Unit1: 'ppm' };
const pump = { ...category, SensorType: DOSING_PUMP, Unit1: 'mL', Unit2: 'mL', Unit3: 's' };
const event = { ...NEW_EVENT, ID: 1, SourceID: 1, time_ISO8601: '2027-01-01T08:00:00Z', floatValue1: 420 };

/** Settings beside which a chart can stand. */
const editor = {
  known: () => true,
  rows: () => [],
  savable: () => false,
  saveAlong: () => undefined,
  writePage: () => undefined,
};

/** The inputs with which the walk through all screens opens these, by their names; the others open with their defaults. */
export const samples = {
  'device-chart': { editor, kind: 'ionWarden' },
  'modal-add-edit-logbook-events': { event, categories: [category] },
  'modal-add-edit-logbook-sources': { intro: true },
  'modal-edit-logbook-sensor-events': { event: { ...event, floatValue2: 410, floatValue3: 60 }, category: pump },
};
