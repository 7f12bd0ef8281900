import { all, loadLayouts } from '@app/feature/bound-rows';
import { decimalText, toShown, type Unit } from '@app/forms/unit';
import { scaleValue, unscaleValue } from '@core/link/scale-value';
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
export const createSensorParaArray = (
  device: QuarvDevice,
): Observable<{ records: ParameterRecord[]; probes: string } | undefined> =>
  installed(device).pipe(
    map((sensors) => {
      const records = sensors.flatMap(({ resourceIndex }) => recordsOf(device, resourceIndex));
      const sorted = [...headOf(device), ...records].sort((one, other) => one.Code - other.Code);
      return records.length ? { records: sorted, probes: probesLine(sensors) } : undefined;
    }),
  );

/** Which probe is in which slot, as "PROBES, 0=1 2=5". Whoever doesn't know the line passes over it: a record has more fields. */
const probesLine = (sensors: readonly Sensor[]): string =>
  `PROBES, ${sensors.map(({ resourceIndex, sensorType }) => `${resourceIndex}=${sensorType}`).join(' ')}\n`;

export type Probes = ReadonlyMap<number, SensorType>;

/** Nothing in an older backup, and in one whose end is missing. */
export function probesIn(text: string): Probes | undefined {
  const [, told] = /^PROBES, ([\d= ]+)\r?\n/m.exec(text) ?? [];
  return told === undefined
    ? undefined
    : new Map(told.split(' ').map((one) => one.split('=').map(Number) as [number, number]));
}

/** A nominal value that a restore would change, of a sensor of which nobody knows whether it still has the same probe. */
export interface NominalChange {
  readonly slot: number;
  readonly name: string;
  /** As people read them. */
  readonly now: string;
  readonly next: string;
}

/** What people have to look at: with the nominal value of another probe a heater would boil the tank. */
export const nominalChanges = (
  device: QuarvDevice,
  records: readonly ParameterRecord[],
): Observable<readonly NominalChange[]> =>
  installed(device).pipe(
    switchMap((sensors) =>
      all(
        sensors
          .filter((sensor) => isFit(device, sensor, records))
          .map((sensor) => sensorsOf(device).read(sensor, ['nominalValue', 'DisplayMode_Unit'], 'now')),
      ),
    ),
    map((sensors) =>
      sensors.flatMap((sensor) => {
        const { resourceIndex: slot, sensorType, nominalValue, name } = sensor;
        const next = unscaleValue(nominalIn(device, slot, records)! | 0, decimalsOf(sensorType));
        const unit = unitOf(sensor);
        const shown = (value: number) => `${decimalText(toShown(value, unit), unit)} ${unit.text}`;
        return next === nominalValue
          ? []
          : [{ slot, name, now: nominalValue === null ? '–' : shown(nominalValue), next: shown(next) }];
      }),
    ),
  );

/** Leaves out what was made for another probe than the one that is there now, and names these sensors. */
export const forPresentSensors = (
  device: QuarvDevice,
  records: readonly ParameterRecord[],
  isSame: (sensor: Sensor) => boolean,
) =>
  installed(device).pipe(
    map((sensors) => {
      const unfit: string[] = [];
      const leftOut = new Set<number>();
      for (let slot = 0; slot < device.sensorCount; slot++) {
        const codes = recordsOf(device, slot).map(({ Code }) => Code);
        const sensor = sensors.find(({ resourceIndex }) => resourceIndex === slot);
        const isKept = sensor && isSame(sensor) && isFit(device, sensor, records);
        if (!records.some(({ Code }) => codes.includes(Code)) || isKept) continue;
        unfit.push(sensor?.name ?? `#${slot + 1}`);
        for (const code of codes) leftOut.add(code);
      }
      return { unfit, records: records.filter(({ Code }) => !leftOut.has(Code)) };
    }),
  );

/** Settings follow the chosen unit only to °F. */
function unitOf({ sensorType, DisplayMode_Unit }: Sensor & { DisplayMode_Unit: number }): Unit {
  const units = getSensorDescription(sensorType)?.pUnit ?? [];
  const unit = { text: units[0] ?? '', decimals: decimalsOf(sensorType) };
  return units[DisplayMode_Unit] === '°F' ? { ...unit, text: '°F', factor: 1.8, offset: 32 } : unit;
}

const decimalsOf = (type: SensorType): number => getSensorDescription(type)?.DesiredDecPart[0] ?? 0;

/** As the device tells it. */
function nominalIn(device: QuarvDevice, slot: number, records: readonly ParameterRecord[]): number | undefined {
  const code = codeOfParameter(device.family, 'SENSORPARA1_DESVALUE') + blockOf(device, slot);
  const value = records.find(({ Code }) => Code === code)?.Value;
  return typeof value === 'number' && !isNaN(value) ? value : undefined;
}

function isFit(device: QuarvDevice, { sensorType, resourceIndex }: Sensor, records: readonly ParameterRecord[]) {
  const nominalValue = nominalIn(device, resourceIndex, records);
  const limits = getValidationParas(device).sensor[sensorType];
  if (nominalValue === undefined || !limits) return false;
  // Those below zero stand in the file as the device tells them, without a sign.
  const value = nominalValue | 0;
  const places = decimalsOf(sensorType);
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
