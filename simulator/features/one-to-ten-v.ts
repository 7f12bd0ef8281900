import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import type { DeviceState, Feature, Parameter } from '../device-types';
import { isSensorControlOn } from './sensors';

const NOT_USED = DEFS.AOF_NOTUSED << 11;
/** The first two lamps, the controller of the first sensor, a feeder and a pump. */
const FUNCTIONS = [0, 64, 4096, 10240, 2048];
/** Seconds that everything else takes to go up and down once. */
const WAVE = 60;

/** Analogue outputs, whose voltage follows what each is set to. */
export const oneToTenV: Feature = (device) => {
  const count = device.count('1TO10VINT1_FUNCTION');
  if (!count) return;
  device.set(device.code('GETONTETOTENVINTCOUNT'), count);
  for (let index = 0; index < count; index++) {
    device.set(device.code('1TO10VINT1_FUNCTION', index), FUNCTIONS[index] ?? NOT_USED);
    device.set(device.code('1TO10VINT1_UMIN', index), 1000);
    device.set(device.code('1TO10VINT1_UMAX', index), 10_000);
  }
  const banks = device.count('1TO10VINT_1_X_VOLTAGE');
  const inBank = count / banks;
  for (let bank = 0; bank < banks; bank++) {
    const tenths = (_: unknown, place: number) => Math.round(millivolts(device, bank * inBank + place) / 100);
    const voltages = () => new Uint8Array(Array.from({ length: inBank }, tenths));
    device.define(device.code('1TO10VINT_1_X_VOLTAGE', bank), voltages);
  }
  // The controller passes these on to what is plugged in, and keeps nothing of them.
  for (const command of ['PROGRAM_LED_LIGHT', 'PROGRAM_PTC'] as const) {
    const forget = () => undefined;
    device.define(device.code(command), () => 0, forget);
  }
};

function millivolts(device: DeviceState, index: number): number {
  const value = (parameter: Parameter, of = index) => Number(device.get(device.code(parameter, of)));
  const word = value('1TO10VINT1_FUNCTION');
  const [group, source] = [word >> 11, (word >> 6) & 31];
  const share = () => {
    if (group === DEFS.AOF_ILLUMINATION) return value('ILLUMINATION1_ACTPERCENT', source) / 100;
    if (group === DEFS.AOF_SENSORCONTROLOUT) return isControllerOn(device, source) ? 1 : 0;
    return (1 + Math.sin((2 * Math.PI * Date.now()) / (1000 * WAVE))) / 2;
  };
  if (group === DEFS.AOF_NOTUSED) return 0;
  const [lowest, highest] = [value('1TO10VINT1_UMIN'), value('1TO10VINT1_UMAX')];
  return lowest + (highest - lowest) * share();
}

const isControllerOn = (device: DeviceState, sensor: number): boolean =>
  [DEFS.SPF_SENSORCONTROLUP, DEFS.SPF_SENSORCONTROLDOWN].some((way) => isSensorControlOn(device, way, sensor, false));
