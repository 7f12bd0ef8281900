import { schema, type SchemaPath, validate } from '@angular/forms/signals';
import { deviceText, differsFrom, editableIf, limitsOf, shownIf, within, withinTimes } from '@app/forms';
import type { SensorValidationParas } from '@core/model/limits/validation-paras';
import { SensorType } from '@core/model/sensor-type';
import type { SensorParas } from './sensor-model';

const { TEMP, AIRTEMP, PH, REDOX, VOLTAGE, HUMIDITY, OXYGEN } = SensorType;
const { CONDUCTANCE_F, CONDUCTANCE_S, CONDUCTANCE_B } = SensorType;

/** The controller's mode that takes neither pulses nor pauses. */
const PLAIN_MODE = 4;

/** What the device knows of its sensors beside their readings. */
export interface Offered {
  /** Unit and recording. */
  properties: boolean;
  recording: boolean;
  description: boolean;
  /** It switches sockets by them. */
  regulation: boolean;
  waterChange: boolean;
  maintenance: boolean;
  /** The nominal value can follow a channel. */
  dynamicNominalValue: boolean;
  calibration: boolean;
}

/** Probes that the user calibrates in fluids. */
export const isCalibrated = ({ sensorType, isVirtualSensor }: SensorParas): boolean =>
  !isVirtualSensor && [PH, REDOX, CONDUCTANCE_F, CONDUCTANCE_S, CONDUCTANCE_B].includes(sensorType);

/** For which kind of sensor the values of a channel are: for none while it has no source; nothing where nobody knows. */
export interface Channel {
  readonly index: number;
  readonly kind?: SensorType;
}

/**
 * Why a sensor can't follow a channel. Values of another kind would be far off: pH 8.20 is 82.0 °C. Until the device has told what
 * the channel is for, nobody can say.
 */
export function misfitOf(
  { UseDynamicNominalValue, DynamicNominalValueChannel, sensorType }: SensorParas,
  channel?: Channel,
): 'ASKED' | 'NO_SOURCE' | 'OTHER_KIND' | undefined {
  if (!UseDynamicNominalValue) return undefined;
  if (channel?.index !== DynamicNominalValueChannel) return 'ASKED';
  if (channel.kind === undefined || channel.kind === sensorType) return undefined;
  return channel.kind === SensorType.NONE ? 'NO_SOURCE' : 'OTHER_KIND';
}

/** Which rows of a sensor are shown, editable and valid. */
export function sensorRules(
  limits: () => SensorValidationParas,
  offered: Offered,
  isExpert: () => boolean,
  misfit: (sensor: SensorParas) => string | undefined,
) {
  return schema<SensorParas>((row) => {
    const { Enabled, RecordMeasurement } = row;
    const unit = [row.DisplayMode_Unit];
    const recording = [RecordMeasurement, row.samplePeriod];
    const nightChange = [row.nightChangeChangeOf, row.nightChangeStart, row.nightChangeEnd];
    const summer = [row.summerSwitchingEnabled, row.summerSwitchingIntensity];
    const temperatureSource = [row.temperatureCompensationSensor, row.temperatureCompensationManualTemperature];
    const salinitySource = [row.salinitySensor, row.salinityManualTemperature];
    const alarm = [row.alarmDisableAtAWC, row.alarmShutoffController, row.alarmDeviation];
    const pulses = [row.offDuringFeedpause, row.pulse, row.pause];
    const controller = [row.operationModeController, ...pulses];
    const dynamic = [row.UseDynamicNominalValue, row.DynamicNominalValueChannel];
    const fluids = [row.calibrationDataValue1, row.calibrationDataValue2];
    const regulation = [
      row.nominalValue,
      row.hysteresis,
      row.coolingDiff,
      row.oneToTenMax,
      row.nightChangeEnabled,
      ...nightChange,
      row.alarmEnabled,
      ...alarm,
      ...summer,
      ...temperatureSource,
      ...salinitySource,
      row.densityOffset,
      ...controller,
      ...fluids,
    ];

    deviceText(row.description, () => limits().descriptionMaxLength);
    within(row.samplePeriod, () => limitsOf(limits(), 'samplePeriod'));
    within(row.nominalValue, () => limitsOf(limits(), 'desired'));
    within(row.hysteresis, () => limitsOf(limits(), 'hysteresis'));
    within(row.coolingDiff, () => limitsOf(limits(), 'para3'));
    within(row.oneToTenMax, () => limitsOf(limits(), 'para5'));
    within(row.nightChangeChangeOf, () => limitsOf(limits(), 'nightChangeValue'));
    within(row.alarmDeviation, () => limitsOf(limits(), 'alarmDeviation'));
    within(row.summerSwitchingIntensity, () => limitsOf(limits(), 'para2'));
    within(row.temperatureCompensationManualTemperature, () => limitsOf(limits(), 'para3'));
    within(row.salinityManualTemperature, () => limitsOf(limits(), 'para5'));
    within(row.densityOffset, () => limitsOf(limits(), 'para5'));
    within(row.calibrationDataValue1, () => limitsOf(limits(), 'cal1Value'));
    within(row.calibrationDataValue2, () => limitsOf(limits(), 'cal2Value'));
    differsFrom(row.calibrationDataValue2, row.calibrationDataValue1);
    const times = () => ({ min: limits().pulseMin, max: limits().pulseMax });
    withinTimes(row.pulse, times);
    withinTimes(row.pause, times);
    validate(row.DynamicNominalValueChannel, ({ valueOf }) => {
      const kind = misfit(valueOf(row));
      if (!kind) return undefined;
      return {
        kind,
        message: kind === 'ASKED' ? undefined : `SENSORS.VIEW_DETAILS.DYNAMIC_NOMINAL_VALUE_MISFIT.${kind}`,
      };
    });

    shownIf(row, () => offered.properties, [Enabled, ...unit]);
    shownIf(row, () => offered.description, [row.description]);
    shownIf(row, ({ isVirtualSensor }) => offered.recording && !isVirtualSensor, recording);
    shownIf(row, () => offered.regulation, regulation);
    shownIf(row, () => offered.regulation && isExpert(), [row.signalFilter, ...controller]);
    shownIf(row, () => offered.dynamicNominalValue && isExpert(), dynamic);
    shownIf(row, () => offered.waterChange, [row.alarmDisableAtAWC]);
    const shownFor = (types: SensorType[], rows: SchemaPath<unknown>[]) =>
      shownIf(row, ({ sensorType }) => types.includes(sensorType), rows);
    shownFor([TEMP], [row.coolingDiff, ...summer]);
    shownFor([TEMP, AIRTEMP], [row.oneToTenMax]);
    shownFor([TEMP, AIRTEMP, PH, VOLTAGE, HUMIDITY], [row.nightChangeEnabled, ...nightChange]);
    shownFor([CONDUCTANCE_F, CONDUCTANCE_S, OXYGEN], temperatureSource);
    shownFor([OXYGEN], salinitySource);
    shownFor([CONDUCTANCE_S], [row.densityOffset]);

    editableIf(row, ({ Enabled }) => Enabled, [...unit, row.signalFilter, ...recording, ...regulation, ...dynamic]);
    editableIf(row, ({ UseDynamicNominalValue }) => UseDynamicNominalValue, [row.DynamicNominalValueChannel]);
    editableIf(row, ({ RecordMeasurement }) => RecordMeasurement, [row.samplePeriod]);
    editableIf(row, ({ nightChangeEnabled }) => nightChangeEnabled, nightChange);
    editableIf(row, ({ alarmEnabled }) => alarmEnabled, alarm);
    editableIf(row, ({ summerSwitchingEnabled }) => summerSwitchingEnabled, [row.summerSwitchingIntensity]);
    editableIf(row, (sensor) => offered.calibration && isCalibrated(sensor), fluids);
    // The first point of the others is taken without a fluid.
    editableIf(row, ({ sensorType }) => sensorType === PH, [row.calibrationDataValue1]);
    editableIf(row, ({ operationModeController }) => operationModeController !== PLAIN_MODE, pulses);
  });
}
