import { DeviceResources } from '@app/feature/device-resources';
import type { Limits } from '@app/forms';
import { Family } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import { SensorType } from '@core/model/sensor-type';
import { EMPTY, map, type Observable, of, switchMap } from 'rxjs';
import { CALIBRATION, type CalibrationData, CORRECTION, TYPES } from './sensor-codes';
import { EMPTY_SENSOR, type SensorParas } from './sensor-model';

// What experts do to a controller's sensor. Each action is written at once.

/** How a digital temperature sensor is calibrated: 20 °C and 30 °C, in tenths. */
const digTempSensorCalibrationData: CalibrationData = { Value1: 200, Value2: 300, ADC1: 320, ADC2: 480 };

export const setCalibrationData = (
  device: QuarvDevice,
  resourceIndex: number,
  data: CalibrationData,
): Observable<true> => new DeviceResources(device, CALIBRATION).write({ resourceIndex }, data);

export const fixDigTempIssue = (device: QuarvDevice, index: number): Observable<true> =>
  setCalibrationData(device, index, digTempSensorCalibrationData);

/** What a sensor adds to its reading, in °C. A Medrix3 keeps no such number: its whole calibration is moved. */
export function correctionOf(device: QuarvDevice, { resourceIndex }: SensorParas): Observable<number | undefined> {
  if (device.family === Family.Medrix3) return of(undefined);
  const corrections = new DeviceResources(device, CORRECTION);
  return corrections.read({ resourceIndex }, 'all', 'fresh').pipe(map(({ correction }) => correction));
}

/** Makes a temperature sensor read higher by so many °C. Emits nothing when its calibration doesn't allow that. */
export function adjustTemp(device: QuarvDevice, sensor: SensorParas, rise: number, limits: Limits): Observable<true> {
  const { resourceIndex } = sensor;
  if (device.family !== Family.Medrix3) {
    return correctionOf(device, sensor).pipe(
      switchMap((present = 0) => {
        const correction = Math.max(limits.min, Math.min(present + rise, limits.max));
        return new DeviceResources(device, CORRECTION).write({ resourceIndex, correction }, { correction });
      }),
    );
  }
  const { calibrationDataADC1: ADC1, calibrationDataADC2: ADC2 } = sensor;
  const { calibrationDataValue1: Value1, calibrationDataValue2: Value2 } = sensor;
  if (ADC1 === null || ADC2 === null || Value1 === null || Value2 === null || Value1 === Value2) return EMPTY;
  const shift = (rise * (ADC2 - ADC1)) / (Value2 - Value1);
  return setCalibrationData(device, resourceIndex, { ADC1: Math.floor(ADC1 - shift), ADC2: Math.floor(ADC2 - shift) });
}

/** What an input that measures one type can measure as well, the types in the order in which they are offered. */
const RANGES = [
  [SensorType.CONDUCTANCE_S, SensorType.CONDUCTANCE_F],
  [SensorType.PH, SensorType.REDOX],
];

/** The types that a sensor can be changed to, its own among them; none when it can't be changed. */
export function measuringRanges(device: QuarvDevice, { resourceIndex, sensorType }: SensorParas): SensorType[] {
  const isChangeable =
    device.family === Family.Medrix3 ? resourceIndex === 2 && device.isExtendedModel() : resourceIndex < 4;
  return (isChangeable && RANGES.find((types) => types.includes(sensorType))) || [];
}

/** The device starts anew with the sensor's new type. */
export function changeMeasRange(device: QuarvDevice, resourceIndex: number, sensorType: SensorType): Observable<true> {
  return new DeviceResources(device, TYPES).write({ ...EMPTY_SENSOR, resourceIndex }, { sensorType });
}
