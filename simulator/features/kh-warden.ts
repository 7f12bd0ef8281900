/*
 * Simulates an analyser that measures carbonate hardness and can hand its control of dosing over
 * to the pumps. The feature fills the device's codes with starting values and lets an Analyser run
 * the actions. A finished measurement moves the stored hardness, from which the range alarm is
 * worked out, while a finished transfer empties the control settings into those of the dosing
 * pumps.
 */
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import { SensorType } from '@core/model/sensor-type';
import { Analyser } from '../analyser';
import type { DeviceState, Feature, Parameter } from '../device-types';

const START: Partial<Record<Parameter, number>> = {
  KHW_PROPS: 3,
  KHW_ALARMMODE: 1,
  KHW_CONTROLMODE: 3,
  KHW_PUMPCHANNEL_PROBE: 5,
  KHW_PUMPCHANNEL_REAGENT: 6,
  KHW_PUMPCHANNEL_WASTE: 7,
  KHW_MEASUREMENTSPERDAY: 4,
  KHW_SYNCTIME: 480,
  KHW_PROBEVOLUME: 50,
  KHW_PROBETUBEVOLUME: 20,
  KHW_NOMINALVALUE: 80,
  KHW_ALARMTHRESHOLDMIN: 70,
  KHW_ALARMTHRESHOLDMAX: 95,
  KHW_ACTKH: 82,
  KHW_ACTPH: 805,
  KHW_CONTROLFACTOR1: 10,
  KHW_CONTROLFACTORLIMITUP1: 30,
  KHW_CONTROLFACTORLIMITDOWN1: 20,
  KHW_CONTROLOUTPUT1: 2,
  KHW_CALIBRATION_ADC_PH4: 101,
  KHW_CALIBRATION_ADC_PH7: 506,
};

const [MEASURE, TRANSFER] = [1, 100];
const OUT_OF_RANGE = 32;
const CHANNELS = 5;
const BLOCK = 4;
/**
 * Source and target of each value that a transfer moves. The sources repeat every BLOCK codes, one
 * block per control channel.
 */
const CONTROL = [
  ['KHW_CONTROLFACTOR1', 'DOSINGPUMP1_CONTROLFACTOR'],
  ['KHW_CONTROLFACTORLIMITUP1', 'DOSINGPUMP1_CONTROLFACTORLIMITUP'],
  ['KHW_CONTROLFACTORLIMITDOWN1', 'DOSINGPUMP1_CONTROLFACTORLIMITDOWN'],
] as const;

/** The analyser of the water's carbonate hardness. */
export const khWarden: Feature = (device) => {
  if (device.code('KHW_PROPS') < 0) return;
  for (const [parameter, value] of Object.entries(START)) device.set(device.code(parameter as Parameter), value);
  const twoHoursAgo = Math.floor(Date.now() / 1000) - 7200;
  device.set(device.code('KHW_LASTMEASUREMENTTIME'), twoHoursAgo);

  const value = (parameter: Parameter) => Number(device.get(device.code(parameter)));
  let measurements = 0;
  // Steps from the stored value and not from a fixed one, so hardness written by a test stays the
  // starting point. The first step is round(2 * sin 1) = 2, from 82 to 84.
  const measure = () => {
    device.set(device.code('KHW_LASTMEASUREMENTTIME'), Math.floor(Date.now() / 1000));
    // Around where it was.
    device.set(device.code('KHW_ACTKH'), value('KHW_ACTKH') + Math.round(2 * Math.sin(++measurements)));
  };
  const isInRange = () => {
    const kh = value('KHW_ACTKH');
    return kh >= value('KHW_ALARMTHRESHOLDMIN') && kh <= value('KHW_ALARMTHRESHOLDMAX');
  };
  const analyser = new Analyser(device, {
    prefix: 'KHW',
    command: DEFS.SF_KHWSTARTACTION,
    alarms: { range: 2, leakage: 1 },
    outputTime: 2000,
    duration: (action) => (action === TRANSFER ? 0 : action === MEASURE ? 20_000 : 5000),
    done(action) {
      if (action === MEASURE) measure();
      if (action === TRANSFER) moveControl(device);
    },
    // Bit 0 of the mode enables the alarm; values equal to a threshold are still in range.
    rangeAlarms: () => (value('KHW_ALARMMODE') & 1 && !isInRange() ? OUT_OF_RANGE : 0),
  });
  device.report('khWarden', () => analyser.report());
};

/** The dosing pumps take over how the analyser has steered them. */
function moveControl(device: DeviceState): void {
  // Reading also clears the code, so the analyser keeps no control of its own after the transfer.
  const take = (code: number) => {
    const value = Number(device.get(code));
    device.set(code, 0);
    return value;
  };
  const mode = take(device.code('KHW_CONTROLMODE'));
  for (let channel = 0; channel < CHANNELS; channel++) {
    const pump = take(device.code('KHW_CONTROLCHANNEL1') + BLOCK * channel);
    // A channel that names no existing pump is still cleared below, but its values go nowhere.
    const isPump = pump < device.count('DOSINGPUMP1_PROPS');
    // The mode sits in the low byte and the sensor type in the high one. The mode was taken once
    // before the loop because all channels share it.
    if (isPump) device.set(device.code('DOSINGPUMP1_CONTROLMODE', pump), mode | (SensorType.KH << 8));
    for (const [from, to] of CONTROL) {
      const value = take(device.code(from) + BLOCK * channel);
      if (isPump) device.set(device.code(to, pump), value);
    }
  }
}
