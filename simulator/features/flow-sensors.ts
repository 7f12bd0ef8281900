/*
 * Simulates flow readings that sway slightly around a fixed value, until a written flow replaces
 * them. Each sensor gets its settings once, and its alarm then compares the present reading with
 * the stored threshold whenever it is asked for.
 */
import { bitsOf } from '@core/model/bits';
import type { DeviceState, Feature, Parameter } from '../device-types';

interface FlowSensor {
  source: number;
  flow: number;
  settings: Partial<Record<Parameter, number>>;
}

/** The last four level inputs. */
const INPUTS_FOR_FLOW = 0xf000;
const NO_INPUT = 255;
const GALLONS = 1 << 15;

const SENSORS: readonly FlowSensor[] = [
  {
    source: 12,
    flow: 1180,
    settings: { FLOWSENSOR1_AMOUNTPERPULSE: 140, FLOWSENSOR1_ALARMTHRESHOLD: 800, FLOWSENSOR1_NOMINALVALUE: 1200 },
  },
  {
    source: 13,
    flow: 2900,
    settings: {
      FLOWSENSOR1_AMOUNTPERPULSE: 622,
      FLOWSENSOR1_PROPS: GALLONS,
      FLOWSENSOR1_ALARMTHRESHOLD: 2000,
      FLOWSENSOR1_NOMINALVALUE: 3000,
    },
  },
];
/**
 * For sensors beyond the presets: no input and no flow.
 */
const UNUSED: FlowSensor = { source: NO_INPUT, flow: 0, settings: { FLOWSENSOR1_AMOUNTPERPULSE: 140 } };

/** Sensors that count the litres an hour, and raise an alarm when these are too few. */
export const flowSensors: Feature = (device) => {
  const count = device.count('FLOWSENSOR1_SOURCELEVELINPUT');
  device.set(device.code('GETFLOWSENSORCOUNT'), count);
  device.set(device.code('LEVELINPUTSFORFLOWMASK'), INPUTS_FOR_FLOW);
  for (let index = 0; index < count; index++) install(device, SENSORS[index] ?? UNUSED, index);
};

function install(device: DeviceState, { source, flow, settings }: FlowSensor, index: number): void {
  const code = (parameter: Parameter) => device.code(parameter, index);
  const value = (parameter: Parameter) => Number(device.get(code(parameter)));
  device.set(code('FLOWSENSOR1_SOURCELEVELINPUT'), source);
  for (const [parameter, start] of Object.entries(settings)) device.set(code(parameter as Parameter), start);

  let seconds = 0;
  device.everySecond(() => seconds++);
  // Whoever writes a flow holds it.
  let held: number | undefined;
  // Sways by one percent over about 31 seconds: 1180 moves between 1168 and 1192. Only undefined
  // falls through to the wave, so a written 0 is held as a real standstill.
  const measured = () => held ?? Math.round(flow * (1 + 0.01 * Math.sin(seconds / 5)));
  device.define(code('FLOW1_ACTVOLUME'), measured, (written) => (held = Number(written)));

  const isSilenced = () => {
    const props = value('FLOWSENSOR1_PROPS');
    // Each of the lowest four bits ties the sensor to one maintenance; one that is active is
    // enough to silence it.
    const isInMaintenance = bitsOf(props & 15).some((one) => device.get(device.code('MAINTENANCE_ISACTIVE', one)));
    return isInMaintenance || ((props >> 4) & value('FEEDPAUSE_ACTIVITYSTATE') & 15) > 0;
  };
  // The alarm bits of the flow sensors begin at bit 8 of a mask that they share with other
  // features. A flow that equals the threshold raises nothing.
  device.shared.raise(
    'MISCALARMMASK',
    8 + index,
    () => measured() < value('FLOWSENSOR1_ALARMTHRESHOLD') && !isSilenced(),
  );
}
