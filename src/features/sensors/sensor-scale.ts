import { toShown } from '@app/forms/unit';
import { type Range, thresholdsOf, verdictWithin } from '@app/widgets/good-range';
import type { Verdict } from '@app/widgets/verdict';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import { nominalUnit } from './sensor-display';
import { gaugeUnit, type SensorParas } from './sensor-model';

/** The scale on which a gauge shows a sensor, with the good range on it. */
export function scaleOf(sensor: SensorParas, device: QuarvDevice | undefined) {
  const { measureRangeMin = 0, measureRangeMax = 100 } = getValidationParas(device).sensor[sensor.sensorType] ?? {};
  const min = onScale(sensor, measureRangeMin);
  const good = goodRange(sensor);
  return {
    min,
    max: onScale(sensor, measureRangeMax),
    value: valueOf(sensor),
    good,
    thresholds: good ? thresholdsOf(good, min) : {},
    verdict: verdictOf(sensor),
  };
}

const onScale = (sensor: SensorParas, value: number): number => toShown(value, nominalUnit(sensor));

const valueOf = (sensor: SensorParas): number | null => sensor.actValue[gaugeUnit(sensor)] ?? null;

/** What the sensor is regulated to now. */
export const presentNominal = ({
  UseDynamicNominalValue,
  dynamicNominalValue,
  nominalValue,
}: SensorParas): number | null => (UseDynamicNominalValue ? dynamicNominalValue : nominalValue);

/** By the settings: both ends belong to it. */
function goodRange(sensor: SensorParas): Range | undefined {
  const { alarmDeviation } = sensor;
  const nominalValue = presentNominal(sensor);
  if (nominalValue === null || alarmDeviation === null) return undefined;
  return {
    from: onScale(sensor, nominalValue - alarmDeviation),
    to: onScale(sensor, nominalValue + alarmDeviation),
  };
}

function bySettings(sensor: SensorParas): Verdict | undefined {
  const [value, good] = [valueOf(sensor), goodRange(sensor)];
  if (value === null || !good) return undefined;
  return verdictWithin(value, good);
}

/** What the device says of the reading. It reports an alarm only while that of the sensor is switched on. */
const isAlarmed = ({ alarmEnabled, isInAlarm }: SensorParas): boolean | null => (alarmEnabled ? isInAlarm : null);

/**
 * Whether a sensor's reading is well; nothing while nobody can say. The device decides where it does: it knows what holds at
 * night, and which settings it has by now.
 */
export function verdictOf(sensor: SensorParas): Verdict | undefined {
  if (sensor.hasError) return 'faulty';
  const [verdict, isAlarm] = [bySettings(sensor), isAlarmed(sensor)];
  if (!verdict || isAlarm === null) return verdict;
  if (!isAlarm) return 'good';
  if (verdict !== 'good') return verdict;
  return valueOf(sensor)! < onScale(sensor, presentNominal(sensor)!) ? 'low' : 'high';
}

/** Its gauge is red, or it measures nothing since it is faulty. */
export const isSensorInAlarm = (sensor: SensorParas): boolean =>
  sensor.Enabled && (verdictOf(sensor) ?? 'good') !== 'good';

/** The device judges otherwise than the settings would: they may have been changed since they were read. */
export function isDoubtful(sensor: SensorParas): boolean {
  const [verdict, isAlarm] = [bySettings(sensor), isAlarmed(sensor)];
  return verdict !== undefined && isAlarm !== null && (verdict === 'good') === isAlarm;
}
