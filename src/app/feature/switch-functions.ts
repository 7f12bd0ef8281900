import type { Choice } from '@app/forms';
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import { isLargeController } from '@core/model/family';
import type { MINIMUM_FIRMWARE } from '@core/model/limits/minimum-firmware';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { ResourceCounts } from '@core/model/resource-counts';
import { SensorType } from '@core/model/sensor-type';
import { SENSORCOUNT } from './switch-function-word';

/** Something that can drive a channel or an input of a logic function. */
export interface SwitchFunction extends Choice<number> {
  /** Which timer, level control … of them, or what of a sensor; none where there is nothing to choose. */
  switchSubFunctions: readonly Choice<number>[];
}

interface Row extends Choice<number> {
  count?: keyof ResourceCounts;
  when?(device: QuarvDevice): boolean;
}

const since = (version: keyof (typeof MINIMUM_FIRMWARE)['switchChannel']) => (device: QuarvDevice) =>
  supports(device, 'switchChannel', version);

/** In the order in which they are offered. */
const FUNCTIONS: readonly Row[] = [
  { value: DEFS.SPF_ILLUMINATION, text: 'SHARED.SPF.ILLUMINATION', count: 'illuminationCount' },
  { value: DEFS.SPF_CLOCKTIMER, text: 'SHARED.SPF.TIMER', count: 'timerCount' },
  { value: DEFS.SPF_DOSINGPUMP, text: 'SHARED.SPF.DOSING_PUMP', count: 'dosingPumpCount', when: isLargeController },
  { value: DEFS.SPF_STIRRER, text: 'SHARED.SPF.MAGNETIC_STIRRER', count: 'stirrerCount', when: isLargeController },
  { value: DEFS.SPF_WATERFILL, text: 'SHARED.SPF.FILL_WATER', count: 'levelSensorControlCount' },
  { value: DEFS.SPF_WATERDRAIN, text: 'SHARED.SPF.DRAIN_WATER', count: 'levelSensorControlCount' },
  { value: DEFS.SPF_WATERFILLAWCONLY, text: 'SHARED.SPF.FILL_WATER_AWC', count: 'levelSensorControlCount' },
  { value: DEFS.SPF_WATERFILLATOONLY, text: 'SHARED.SPF.FILL_WATER_ATO', count: 'levelSensorControlCount' },
  {
    value: DEFS.SPF_CURRENTPUMP,
    text: 'SHARED.SPF.STREAM_PUMP',
    count: 'currentPumpCount',
    when: since('StreamPumpMinFirmware'),
  },
  {
    value: DEFS.SPF_PROGLOGIC,
    text: 'SHARED.SPF.PROGRAMMABLE_LOGIC',
    count: 'progLogicCount',
    when: isLargeController,
  },
  {
    value: DEFS.SPF_VARIABLEILLUMINATION,
    text: 'SHARED.SPF.VARIABLE_ILLUMINATION',
    count: 'variableIlluminationCount',
  },
  {
    value: DEFS.SPF_DIGITALINPUT,
    text: 'SHARED.SPF.DIGITAL_INPUT',
    count: 'digitalInputCount',
    when: isLargeController,
  },
  { value: DEFS.SPF_MAINTENANCE_505, text: 'SHARED.SPF.MAINTENANCE', count: 'maintenanceCount' },
  { value: DEFS.SPF_FILTER_512, text: 'SHARED.SPF.FILTER', count: 'feedpauseCount' },
  { value: DEFS.SPF_AWC_611, text: 'SHARED.SPF.WATER_CHANGE', count: 'levelSensorControlCount' },
  {
    value: DEFS.SPF_FLOWSENSORALARM,
    text: 'SHARED.SPF.FLOWSENSOR_ALARM',
    count: 'flowSensorCount',
    when: since('FlowSensorAlarmMinFirmware'),
  },
  { value: DEFS.SPF_SUMALARM, text: 'SHARED.SPF.GENERAL_ALARM' },
  { value: DEFS.SPF_PERMANENT, text: 'SHARED.SPF.ALWAYS_ON' },
  { value: DEFS.SPF_NOTUSED, text: 'SHARED.SPF.ALWAYS_OFF' },
  { value: DEFS.SPF_THUNDER, text: 'SHARED.SPF.THUNDER' },
  { value: DEFS.SPF_THUNDERSTORM, text: 'SHARED.SPF.THUNDERSTORM' },
  { value: DEFS.SPF_RAINYDAY, text: 'SHARED.SPF.RAINY_DAYS' },
  {
    value: DEFS.SPF_KHWCONTROLDOWN,
    text: 'SHARED.SPF.SPF_KHWCONTROLDOWN',
    when: since('KHWControlMinFirmware'),
  },
  { value: DEFS.SPF_KHWCONTROLUP, text: 'SHARED.SPF.SPF_KHWCONTROLUP', when: since('KHWControlMinFirmware') },
];

/** What the analysers measure; older firmware knows only the first value. */
const ANALYSED: readonly Choice<number>[] = [
  { value: 0, text: 'DOSAGE.VIEW_SETTINGS.CONTROL.VALUES.KH' },
  { value: 1, text: 'DOSAGE.VIEW_SETTINGS.CONTROL.VALUES.CALCIUM' },
  { value: 2, text: 'DOSAGE.VIEW_SETTINGS.CONTROL.VALUES.MAGNESIUM' },
  { value: 3, text: 'DOSAGE.VIEW_SETTINGS.CONTROL.VALUES.POTASSIUM' },
  { value: 4, text: 'DOSAGE.VIEW_SETTINGS.CONTROL.VALUES.SODIUM' },
  { value: 5, text: 'DOSAGE.VIEW_SETTINGS.CONTROL.VALUES.NITRATE' },
];

const ALARM = { value: DEFS.SPF_SENSORCONTROLALARM, text: 'SHARED.SPF_PARAMS.ALARM' };
const COOLER = { value: DEFS.SPF_SENSORCONTROLDOWN, text: 'SHARED.SPF_PARAMS.COOLER' };
const HEATER = { value: DEFS.SPF_SENSORCONTROLUP, text: 'SHARED.SPF_PARAMS.HEATER' };

/** What a channel can do for a sensor. */
const SENSOR_CONTROLLERS: { [type in SensorType]?: readonly Choice<number>[] } = {
  [SensorType.TEMP]: [
    COOLER,
    HEATER,
    { value: DEFS.SPF_SENSORCONTROLUP2, text: 'SHARED.SPF_PARAMS.BOTTOM_HEATER' },
    { value: DEFS.SPF_PTC, text: 'SHARED.SPF_PARAMS.PTC' },
    ALARM,
  ],
  [SensorType.AIRTEMP]: [COOLER, HEATER, ALARM],
};
const OTHER_CONTROLLERS: readonly Choice<number>[] = [
  { value: DEFS.SPF_SENSORCONTROLDOWN, text: 'SHARED.SPF_PARAMS.DECREASE' },
  { value: DEFS.SPF_SENSORCONTROLUP, text: 'SHARED.SPF_PARAMS.INCREASE' },
  ALARM,
];

interface Sensor {
  resourceIndex: number;
  sensorType: SensorType;
  name: string;
}

/** All functions that the device has, the sensors last. */
export function switchFunctions(device: QuarvDevice, sensors: readonly Sensor[]): SwitchFunction[] {
  return [
    ...FUNCTIONS.filter(({ when }) => when?.(device) !== false).map((row) => ({
      value: row.value,
      text: row.text,
      switchSubFunctions: subFunctions(device, row),
    })),
    ...sensors.map(({ resourceIndex, sensorType, name }) => ({
      value: SENSORCOUNT + resourceIndex,
      text: name,
      switchSubFunctions: SENSOR_CONTROLLERS[sensorType] ?? OTHER_CONTROLLERS,
    })),
  ];
}

function subFunctions(device: QuarvDevice, { value, count }: Row): readonly Choice<number>[] {
  if (value === DEFS.SPF_KHWCONTROLUP || value === DEFS.SPF_KHWCONTROLDOWN)
    return since('IONWControlMinFirmware')(device) ? ANALYSED : ANALYSED.slice(0, 1);
  return Array.from({ length: count ? device[count] : 0 }, (_, index) => ({ value: index, text: `${index + 1}` }));
}

/** What is chosen of a new function at first: of another sensor the same as before, where it has that. */
export function firstSubFunction(
  next: SwitchFunction | undefined,
  before: { value: number; subFunction: number },
): number {
  const choices = next?.switchSubFunctions ?? [];
  const areSensors = before.value >= SENSORCOUNT && (next?.value ?? 0) >= SENSORCOUNT;
  const isKept = areSensors && choices.some(({ value }) => value === before.subFunction);
  return isKept ? before.subFunction : (choices[0]?.value ?? 0);
}
