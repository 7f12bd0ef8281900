import type { Resource } from '@app/feature/bound-rows';
import type { CodeRow } from '@app/feature/code-row';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import type { Unit } from '@app/forms';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { MXBDeviceInfo } from '@core/model/mxb-device-info';
import type { QuarvDevice } from '@core/model/quarv-device';
import { getSensorDescription } from '@core/model/sensor-descriptions';
import type { SensorType } from '@core/model/sensor-type';

/**
 * From where to where a display draws the curve of a sensor, in steps of the display: it divides what the sensor can measure into
 * so many.
 */
export interface SensorRange extends Resource {
  readonly name: string;
  readonly steps: number;
  /** What a step stands for, in the first unit of the sensor's type. */
  readonly unit: Unit;
  readonly TouchMin: number | null;
  readonly TouchMax: number | null;
}

interface Sensor extends Resource {
  readonly name?: string;
  readonly sensorType: SensorType;
}

/** Of which only the ends have still to be read. */
export function unreadRange(device: QuarvDevice, sensor: Sensor, steps: number): SensorRange {
  const { resourceIndex, name = '', sensorType } = sensor;
  const { measureRangeMin = 0, measureRangeMax = 100 } = getValidationParas(device).sensor[sensorType] ?? {};
  const text = getSensorDescription(sensorType)?.pUnit[0] ?? '';
  const factor = (measureRangeMax - measureRangeMin) / steps;
  const unit = { text, decimals: 2, factor, offset: measureRangeMin, whole: true };
  return { resourceIndex, name, steps, unit, TouchMin: null, TouchMax: null };
}

/** Both ends share a word, which lies in this place for each sensor. */
export function rangesTable(
  steps: number,
  place: Pick<CodeRow<SensorRange>, 'code' | 'at' | 'plus' | 'when'>,
  on?: MXBDeviceInfo,
): Table<SensorRange> {
  const ends = packed<SensorRange>({ TouchMin: [8, 8], TouchMax: [0, 8] }, 'cleared');
  const held = (end: number | null = 0) => Math.min(steps, end ?? 0);
  return {
    on,
    empty: { resourceIndex: 0, name: '', steps, unit: { text: '' }, TouchMin: null, TouchMax: null },
    rows: [
      {
        ...place,
        ...ends,
        read(answer) {
          const { TouchMin, TouchMax } = ends.read(answer);
          return { TouchMin: held(TouchMin), TouchMax: held(TouchMax) };
        },
      },
    ],
  };
}
