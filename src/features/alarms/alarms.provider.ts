import type { Resource } from '@app/feature/bound-rows';
import type { CodeRow } from '@app/feature/code-row';
import { DeviceResources, type Table } from '@app/feature/device-resources';
import { type FeederAlarm, type MiscAlarms, readFeederAlarms, readMiscAlarms } from '@core/model/alarm-masks';
import { bitsOf } from '@core/model/bits';
import { knowsFeeders } from '@core/model/device-abilities';
import { isController } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import { feedersOf } from '@features/feeding/feeder.provider';
import { followDueReminders } from '@features/feeding/reminder.provider';
import { sensorsOf } from '@features/sensors/sensor.provider';
import { combineLatest, map, type Observable, of, scan, startWith } from 'rxjs';

/** A bit for each resource in alarm. */
interface Masks extends Resource {
  misc: number;
  sensors: number;
  dosingPumps: number;
  dosingPumpWarnings: number;
  levelControls: number;
  feeders: number;
  feederWarnings: number;
}

/** Silence ends no alarm. */
const live = { silence: () => ({}) };
const rows: readonly CodeRow<Masks>[] = [
  { code: 'MISCALARMMASK', field: 'misc', live },
  { code: 'SENSORALARMMASK', field: 'sensors', live },
  { code: 'DOSERALARMMASK', field: 'dosingPumps', live },
  { code: 'DOSERWARNINGMASK', field: 'dosingPumpWarnings', live },
  { code: 'LEVELCONTROLARMMASK', field: 'levelControls', live },
  { code: 'FEEDERALARMMASK', when: knowsFeeders, field: 'feeders', live },
  { code: 'FEEDERWARNINGMASK', when: knowsFeeders, field: 'feederWarnings', live },
];
const MASKS: Table<Masks> = {
  empty: {
    resourceIndex: 0,
    misc: 0,
    sensors: 0,
    dosingPumps: 0,
    dosingPumpWarnings: 0,
    levelControls: 0,
    feeders: 0,
    feederWarnings: 0,
  },
  rows,
};

/** What is in alarm on a device: sensors with their names, other resources by their index. */
export interface Alarms {
  misc: MiscAlarms;
  sensors: readonly { resourceIndex: number; name: string }[];
  dosingPumps: readonly number[];
  dosingPumpWarnings: readonly number[];
  levelControls: readonly number[];
  feeders: readonly FeederAlarm[];
  feederWarnings: readonly number[];
  reminders: readonly { resourceIndex: number; text: string }[];
}

const PERIOD = 2500;

/** Emits with every answer of the device, for as long as one listens. */
export function followAlarms(device: QuarvDevice): Observable<Alarms> {
  const masks = new DeviceResources(device, MASKS)
    .follow(() => [MASKS.empty], 'all', PERIOD)
    .pipe(scan((masks, change) => ({ ...masks, ...change }), MASKS.empty));
  // The temperature sensor of a dosing pump raises no alarm here.
  const sensors = isController(device) ? sensorsOf(device).installed().pipe(startWith([])) : of([]);
  const feeders = knowsFeeders(device) ? feedersOf(device).installed().pipe(startWith([])) : of([]);
  const reminders = followDueReminders(device).pipe(startWith([]));
  return combineLatest([masks, sensors, feeders, reminders]).pipe(
    map(([masks, sensors, feeders, reminders]) => ({
      misc: readMiscAlarms(masks.misc, device.flowSensorCount),
      sensors: sensors.filter(({ resourceIndex }) => bitsOf(masks.sensors).includes(resourceIndex)),
      dosingPumps: bitsOf(masks.dosingPumps),
      dosingPumpWarnings: bitsOf(masks.dosingPumpWarnings),
      levelControls: bitsOf(masks.levelControls),
      feeders: readFeederAlarms(masks.feeders, feeders.length),
      feederWarnings: bitsOf(masks.feederWarnings),
      reminders,
    })),
  );
}
