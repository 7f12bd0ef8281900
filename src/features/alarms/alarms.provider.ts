import type { Resource } from '@app/feature/bound-rows';
import type { CodeRow } from '@app/feature/code-row';
import { DeviceResources, type Table } from '@app/feature/device-resources';
import { type MiscAlarms, readMiscAlarms } from '@core/model/alarm-masks';
import { bitsOf } from '@core/model/bits';
import { isController } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import { sensorsOf } from '@features/sensors/sensor.provider';
import { combineLatest, map, type Observable, of, scan, startWith } from 'rxjs';

/** A bit for each resource in alarm. */
interface Masks extends Resource {
  misc: number;
  sensors: number;
  dosingPumps: number;
  dosingPumpWarnings: number;
  levelControls: number;
}

/** Silence ends no alarm. */
const live = { silence: () => ({}) };
const rows: readonly CodeRow<Masks>[] = [
  { code: 'MISCALARMMASK', field: 'misc', live },
  { code: 'SENSORALARMMASK', field: 'sensors', live },
  { code: 'DOSERALARMMASK', field: 'dosingPumps', live },
  { code: 'DOSERWARNINGMASK', field: 'dosingPumpWarnings', live },
  { code: 'LEVELCONTROLARMMASK', field: 'levelControls', live },
];
const MASKS: Table<Masks> = {
  empty: { resourceIndex: 0, misc: 0, sensors: 0, dosingPumps: 0, dosingPumpWarnings: 0, levelControls: 0 },
  rows,
};

/** What is in alarm on a device: sensors with their names, other resources by their index. */
export interface Alarms {
  misc: MiscAlarms;
  sensors: readonly { resourceIndex: number; name: string }[];
  dosingPumps: readonly number[];
  dosingPumpWarnings: readonly number[];
  levelControls: readonly number[];
}

const PERIOD = 2500;

/** Emits with every answer of the device, for as long as one listens. */
export function followAlarms(device: QuarvDevice): Observable<Alarms> {
  const masks = new DeviceResources(device, MASKS)
    .follow(() => [MASKS.empty], 'all', PERIOD)
    .pipe(scan((masks, change) => ({ ...masks, ...change }), MASKS.empty));
  // The temperature sensor of a dosing pump raises no alarm here.
  const sensors = isController(device) ? sensorsOf(device).installed().pipe(startWith([])) : of([]);
  return combineLatest([masks, sensors]).pipe(
    map(([masks, sensors]) => ({
      misc: readMiscAlarms(masks.misc, device.m_FlowSensorCount),
      sensors: sensors.filter(({ resourceIndex }) => bitsOf(masks.sensors).includes(resourceIndex)),
      dosingPumps: bitsOf(masks.dosingPumps),
      dosingPumpWarnings: bitsOf(masks.dosingPumpWarnings),
      levelControls: bitsOf(masks.levelControls),
    })),
  );
}
