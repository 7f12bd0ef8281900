import { schema } from '@angular/forms/signals';
import { differsFrom, limitsOf, onStep, within } from '@app/forms';
import type { SensorValidationParas } from '@core/model/limits/validation-paras';
import type { CalibrationEntry } from './calibration-model';

const TOLERANCE = { min: 2, max: 5, step: 1 };
const TEMPERATURE = { min: 5, max: 35, step: 0.1 };

export const calibrationRules = (limits: () => SensorValidationParas) =>
  schema<CalibrationEntry>((entry) => {
    const rows = [
      [entry.calibrationDataValue1, () => limitsOf(limits(), 'cal1Value')],
      [entry.calibrationDataValue2, () => limitsOf(limits(), 'cal2Value')],
      [entry.calibrationTolerance, () => TOLERANCE],
      [entry.bufferTemp, () => TEMPERATURE],
    ] as const;
    for (const [row, limits] of rows) {
      within(row, limits);
      onStep(row, limits);
    }
    // A line needs two points.
    differsFrom(entry.calibrationDataValue2, entry.calibrationDataValue1);
  });
