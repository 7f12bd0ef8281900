import { loadLayouts, type Resource } from '@app/feature/bound-rows';
import { SENSORCOUNT } from '@app/feature/switch-function-word';
import type { SwitchFunction } from '@app/feature/switch-functions';
import { type Choice, countedChoices } from '@app/forms';
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import { isLargeController } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';
import { sensorsOf } from '@features/sensors/sensor.provider';
import { forkJoin, map, type Observable } from 'rxjs';
import { isIndexedOneToTenV, type OneToTenVInterfacePara } from './one-to-ten-v-codes';

interface Row extends Choice<number> {
  count?(device: QuarvDevice): number;
  when?(device: QuarvDevice): boolean;
}

/** In the order in which they are offered. */
const FUNCTIONS: readonly Row[] = [
  { value: DEFS.AOF_ILLUMINATION, text: 'SHARED.SPF.ILLUMINATION', count: (device) => device.illuminationCount },
  { value: DEFS.AOF_CURRENTPUMP, text: 'SHARED.SPF.STREAM_PUMP', count: (device) => device.currentPumpCount },
  {
    value: DEFS.AOF_VARIABLEILLUMINATION,
    text: 'SHARED.SPF.VARIABLE_ILLUMINATION',
    count: (device) => device.variableIlluminationCount,
  },
  {
    value: DEFS.AOF_FLOWSENSORCONTROLOUT,
    text: 'SHARED.SPF.CONSTANT_FLOW',
    count: (device) => device.flowSensorCount,
    when: isLargeController,
  },
  {
    value: DEFS.AOF_FEEDER,
    text: '1TO10V_INTERFACES.FEEDER',
    count: (device) => device.feederResourceInfo.calcResourceCount(),
    when: (device) => supports(device, 'oneToTenVInterfaces', 'feederMinFirmware'),
  },
  { value: DEFS.AOF_NOTUSED, text: '1TO10V_INTERFACES.NOT_USED' },
];

const CONTROLLER_OUTPUT = {
  value: DEFS.AOF_SENSORCONTROLOUT,
  text: '1TO10V_INTERFACES.VIEW_DETAILS.CONTROLLER_OUTPUT',
};

interface Sensor extends Resource {
  readonly name: string;
}

/** What can drive an interface, the sensors last. */
export const interfaceFunctions = (device: QuarvDevice, sensors: readonly Sensor[]): readonly SwitchFunction[] => [
  ...FUNCTIONS.filter(({ when }) => when?.(device) !== false).map(({ value, text, count }) => ({
    value,
    text,
    switchSubFunctions: countedChoices([...Array(count?.(device) ?? 0).keys()]),
  })),
  ...sensors.map(({ resourceIndex, name }) => ({
    value: SENSORCOUNT + resourceIndex,
    text: name,
    switchSubFunctions: [CONTROLLER_OUTPUT],
  })),
];

export const getInterfaceFunctions = (device: QuarvDevice): Observable<readonly SwitchFunction[]> =>
  forkJoin([sensorsOf(device).installed(), loadLayouts(device, ['feederResourceInfo'])]).pipe(
    map(([sensors]) => interfaceFunctions(device, sensors)),
  );

/** What drives an interface, as "Illumination 2", in keys of texts or the texts themselves. */
export function sourceOf(
  { selectedFunction, selectedSubFunction }: OneToTenVInterfacePara,
  functions: readonly SwitchFunction[],
): readonly string[] {
  const source = functions.find(({ value }) => value === selectedFunction);
  if (!source) return ['---'];
  if (selectedFunction >= SENSORCOUNT) return [source.text, CONTROLLER_OUTPUT.text];
  return isIndexedOneToTenV(selectedFunction) ? [source.text, `${selectedSubFunction + 1}`] : [source.text];
}
