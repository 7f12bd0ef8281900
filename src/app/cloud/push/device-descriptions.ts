import type { ResourceKindName, ResourceLists } from '@app/feature/resource-lists';
import type { Descriptions } from '@core/model/cloud-device';
import { CONSTANTS } from '@core/model/constants';
import { Family } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import { concatMap, defer, from, map, type Observable, reduce, switchMap, timeout } from 'rxjs';

const KINDS: Record<keyof Descriptions, ResourceKindName> = {
  DosingPump: 'dosingPumps',
  Feedpause: 'feedPauses',
  Feeder: 'feeders',
  Flowsensor: 'flowSensors',
  LevelControlAndLevelInput: 'levelControls',
  Maintenance: 'maintenances',
  Reminder: 'reminders',
  Sensor: 'sensors',
};
type Kind = keyof Descriptions;

/** Of what the messages of a device can tell. */
const TOLD: Partial<Record<Family, readonly Kind[]>> = {
  [Family.Medrix4]: Object.keys(KINDS) as Kind[],
  [Family.MedrixMini]: ['Feedpause', 'LevelControlAndLevelInput', 'Maintenance', 'Reminder', 'Sensor'],
  [Family.Roder2]: ['DosingPump', 'LevelControlAndLevelInput'],
  [Family.Zuzud3]: ['DosingPump', 'LevelControlAndLevelInput'],
};

const NOTHING: Descriptions = {
  DosingPump: [],
  Feedpause: [],
  Feeder: [],
  Flowsensor: [],
  LevelControlAndLevelInput: [],
  Maintenance: [],
  Reminder: [],
  Sensor: [],
};

/** Reads what people call the pumps, sensors and so on of a device; what has no name is told by its kind and number. */
export function readDescriptions(device: QuarvDevice, lists: ResourceLists): Observable<Descriptions> {
  // Somebody else may be setting up the devices on its bus, which are selected in turn by all who may write.
  device.readWrite = false;
  const namesOf = (kind: Kind) =>
    lists.of(device, KINDS[kind]).pipe(
      timeout({ first: CONSTANTS.CONNECT_TIMEOUT_DELAY }),
      map((listed) => ({ [kind]: listed.map(({ description, name }) => description || name) })),
    );
  return defer(() => device.loadDetailedSystemInformation()).pipe(
    timeout({ first: CONSTANTS.TIMEOUT_DELAY }),
    switchMap(() => from(TOLD[device.family] ?? [])),
    concatMap(namesOf),
    reduce((all, names) => ({ ...all, ...names }), NOTHING),
  );
}
