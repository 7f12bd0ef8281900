import { toShown } from '@app/forms/unit';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import { nominalUnit } from './sensor-display';
import { gaugeUnit, type SensorParas } from './sensor-model';

const ALARM = '#E15959';
const GOOD = '#AEE159';

/** The scale on which a gauge shows a sensor, with the band around its nominal value. */
export function scaleOf(sensor: SensorParas, device: QuarvDevice | undefined) {
  const { measureRangeMin = 0, measureRangeMax = 100 } = getValidationParas(device).sensor[sensor.sensorType] ?? {};
  const onScale = (value: number) => toShown(value, nominalUnit(sensor));
  const [min, max] = [onScale(measureRangeMin), onScale(measureRangeMax)];
  return {
    min,
    max,
    thresholds: thresholds(sensor, min, onScale),
    value: sensor.m_ActValue[gaugeUnit(sensor)] ?? null,
  };
}

function thresholds(
  { nominalValue, alarmDeviation }: SensorParas,
  min: number,
  onScale: (value: number) => number,
): Record<string, string> {
  if (nominalValue === null || alarmDeviation === null) return {};
  // The end of the band still belongs to it.
  const end = Number((onScale(nominalValue + alarmDeviation) + 0.001).toFixed(6));
  return { [min]: ALARM, [Math.max(min, onScale(nominalValue - alarmDeviation))]: GOOD, [end]: ALARM };
}
