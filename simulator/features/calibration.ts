import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import { KHW_PSEUDOSENSORINDEX } from '@core/model/sensor-type';
import type { Feature, Parameter } from '../device-types';
import { countsIn } from './sensors';

enum State {
  Idle,
  Configuration,
  Point1Active,
  Point1Done,
  Point2Active,
  Point2Done,
}
const [CANCEL, START, PROCEED] = [0, 1, 2];

/** Seconds after which the device gives up. */
const PATIENCE = 899;
/** How far the readings of a probe lie apart that was just dipped, and which part of that is left a second later. */
const [DIFFERENCE, REST] = [40, 0.69];
/** Each probe has aged a little since it was made. */
const AGEING = 5;

/**
 * Calibrates a probe in two fluids, a few seconds each. It keeps nothing but what its codes hold: by setting these, a test has a
 * point done at once, or the device give up or be busy.
 */
export const calibration: Feature = (device) => {
  const value = (parameter: Parameter) => Number(device.get(device.code(parameter)));
  const set = (parameter: Parameter, value: number) => device.set(device.code(parameter), value);
  let index = 0;
  let tolerance = 0;

  /** What both fluids give, and where that is stored. */
  const found = () => {
    const points =
      index === KHW_PSEUDOSENSORINDEX
        ? [
            { fluid: 400, code: device.code('KHW_CALIBRATION_ADC_PH4') },
            { fluid: 700, code: device.code('KHW_CALIBRATION_ADC_PH7') },
          ]
        : ([1, 2] as const).map((point) => ({
            fluid: Number(device.get(device.code(`SENSORPARA1_CAL${point}VALUE`, index))),
            code: device.code(`SENSORPARA1_CAL${point}ADC`, index),
          }));
    return points.map(({ fluid, code }) => ({ code, counts: countsIn(fluid, index) + AGEING }));
  };
  /** The analyser measures more finely. */
  const scale = () => (index === KHW_PSEUDOSENSORINDEX ? 16 : 1);
  const end = () => {
    set('CALIBRATION_STATE', State.Idle);
    set('CALIBRATION_TIMEOUT', 0);
  };

  device.shared.onCommand(DEFS.SF_CALIBRATION, (step, sensor, extra) => {
    const state = value('CALIBRATION_STATE');
    if (step === CANCEL) end();
    if (step === START && state === State.Idle) {
      [index, tolerance] = [sensor, extra];
      set('CALIBRATION_STATE', State.Configuration);
      set('CALIBRATION_TIMEOUT', PATIENCE);
    }
    if (step !== PROCEED) return;
    if (state === State.Configuration || state === State.Point1Done) {
      set('CALIBRATION_STATE', state + 1);
      set('CALIBRATION_MAXADCDIFFERENCE', DIFFERENCE * scale());
    }
    if (state === State.Point2Done) {
      for (const { code, counts } of found()) device.set(code, counts);
      end();
    }
  });

  device.everySecond(() => {
    const state = value('CALIBRATION_STATE');
    if (!state) return;
    set('CALIBRATION_TIMEOUT', value('CALIBRATION_TIMEOUT') - 1);
    if (value('CALIBRATION_TIMEOUT') <= 0) return end();
    if (state !== State.Point1Active && state !== State.Point2Active) return;
    const difference = Math.round(value('CALIBRATION_MAXADCDIFFERENCE') * REST);
    set('CALIBRATION_MAXADCDIFFERENCE', difference);
    const { counts } = found()[state === State.Point1Active ? 0 : 1]!;
    set('CALIBRATION_ACTADC', counts + Math.round(difference / scale()));
    if (difference <= tolerance * scale()) set('CALIBRATION_STATE', state + 1);
  });
};
