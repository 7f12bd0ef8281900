import { loadLayouts } from '@app/feature/bound-rows';
import { scaleValue } from '@core/link/scale-value';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import type { Parameter } from '@core/model/codes/parameter';
import { Family } from '@core/model/family';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import { getSensorDescription } from '@core/model/sensor-descriptions';
import type { SensorType } from '@core/model/sensor-type';
import { sensorsOf } from '@features/sensors/sensor.provider';
import { map, type Observable, switchMap } from 'rxjs';
import type { ParameterRecord } from './parameter-file';

interface Sensor {
  readonly resourceIndex: number;
  readonly sensorType: SensorType;
  readonly name: string;
}

/** The first firmware that keeps the range of a sensor's chart with the sensor. */
const CHART_RANGES_SINCE = 747;

/** The sensors that are there, in their slots. */
const installed = (device: QuarvDevice): Observable<readonly Sensor[]> =>
  loadLayouts(device, ['sensorResourceInfo', 'sensorStateResourceInfo']).pipe(
    switchMap(() => sensorsOf(device).installed()),
  );

/** What a backup of a controller's sensors holds, without the values; nothing for a controller without sensors. */
export const createSensorParaArray = (device: QuarvDevice): Observable<ParameterRecord[]> =>
  installed(device).pipe(
    map((sensors) => {
      const records = sensors.flatMap(({ resourceIndex }) => recordsOf(device, resourceIndex));
      return records.length ? [...headOf(device), ...records].sort((one, other) => one.Code - other.Code) : [];
    }),
  );

/**
 * Leaves out what was made for another probe than the one that is there now: the file doesn't tell which one that was, but with
 * the nominal value of a pH probe a heater would boil the tank. `unfit` names these sensors.
 */
export const forPresentSensors = (device: QuarvDevice, records: readonly ParameterRecord[]) =>
  installed(device).pipe(
    map((sensors) => {
      const unfit: string[] = [];
      const leftOut = new Set<number>();
      for (let slot = 0; slot < device.sensorCount; slot++) {
        const codes = recordsOf(device, slot).map(({ Code }) => Code);
        const sensor = sensors.find(({ resourceIndex }) => resourceIndex === slot);
        if (!records.some(({ Code }) => codes.includes(Code)) || (sensor && isFit(device, sensor, records))) continue;
        unfit.push(sensor?.name ?? `#${slot + 1}`);
        for (const code of codes) leftOut.add(code);
      }
      return { unfit, records: records.filter(({ Code }) => !leftOut.has(Code)) };
    }),
  );

function isFit(device: QuarvDevice, { sensorType, resourceIndex }: Sensor, records: readonly ParameterRecord[]) {
  const code = codeOfParameter(device.family, 'SENSORPARA1_DESVALUE') + blockOf(device, resourceIndex);
  const nominalValue = records.find(({ Code }) => Code === code)?.Value;
  const limits = getValidationParas(device).sensor[sensorType];
  const [places = 0] = getSensorDescription(sensorType)?.DesiredDecPart ?? [];
  if (typeof nominalValue !== 'number' || !limits) return false;
  // Those below zero stand in the file as the device tells them, without a sign.
  const value = nominalValue | 0;
  return value >= scaleValue(limits.desiredMin, places) && value <= scaleValue(limits.desiredMax, places);
}

/** Who the device is. */
function headOf({ family }: QuarvDevice): ParameterRecord[] {
  const labels = {
    FIRMWAREVERSION: family === Family.MedrixMini ? 'CODE_FIRMWAREVERSION' : 'CODE_SOFTWAREVERSION',
    PRODUCTID: 'CODE_PRODUCTID',
    SERIALNUMBER: 'CODE_SERIALNUMBER',
  };
  return Object.entries(labels).map(([parameter, Info]) => ({
    Code: codeOfParameter(family, parameter as keyof typeof labels),
    Info,
    Value: 0,
  }));
}

/** The settings of a sensor, but for what its probe is, and its operating hours. */
function recordsOf(device: QuarvDevice, slot: number): ParameterRecord[] {
  const { family, firmwareVersion = 0, sensorResourceInfo, sensorStateResourceInfo } = device;
  const codeOf = (parameter: Parameter) => codeOfParameter(family, parameter);
  const leftOut = [codeOf('SENSORPARA1_SENSORTYPE'), codeOf('SENSORPARA1_SENSORID')];
  if (firmwareVersion < CHART_RANGES_SINCE) leftOut.push(codeOf('SENSORPARA1_CHARTRANGE'));
  const items = Array.from({ length: sensorResourceInfo.blocksize }, (_, item) => ({
    first: codeOf('SENSORPARA1_CAL1VALUE') + item,
    Info: `CODE_SENSORPARA${slot}ITEM${item}`,
  }));
  return [
    ...items
      .filter(({ first }) => !leftOut.includes(first))
      .map(({ first, Info }) => ({ Code: first + blockOf(device, slot), Info, Value: 0 })),
    {
      Code: codeOf('SENSORPARA1_OHM') + sensorStateResourceInfo.calcCodeOffset(slot),
      Info: `CODE_SENSORPARA${slot}_OHM${slot}`,
      Value: 0,
    },
  ];
}

const blockOf = ({ sensorResourceInfo }: QuarvDevice, slot: number): number => sensorResourceInfo.calcCodeOffset(slot);
