import type { SchemaPathTree } from '@angular/forms/signals';
import { editableIf, type Limits, shownIf, wholeNumber, within } from '@app/forms';
import { keepsMeasurements } from '@core/model/device-abilities';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { AnalyserPara } from './analyser-model';

interface AnalyserLimits {
  readonly measurementsPerDay: Limits;
  /** mL. */
  readonly tubeVolume: Limits;
}

/** Which settings of either analyser are shown, editable and valid. */
export function analyserRules(row: SchemaPathTree<AnalyserPara>, device: QuarvDevice, limits: AnalyserLimits): void {
  const perDay = [row.measPerDay, row.syncTime];
  within(row.measPerDay, () => limits.measurementsPerDay);
  within(row.probeTubeVolume, () => limits.tubeVolume);
  [row.measPerDay, row.probeTubeVolume].forEach(wholeNumber);
  shownIf(row, () => keepsMeasurements(device), [row.recordMeasurement]);
  // The same firmware for both analysers.
  shownIf(row, () => supports(device, 'khWarden', 'measurementTimerMinFirmware'), [row.automeasurementMode]);
  shownIf(row, ({ automeasurementMode }) => !automeasurementMode, perDay);
  shownIf(row, ({ automeasurementMode }) => automeasurementMode, [row.automeasurementTimer]);
  editableIf(row, ({ enabled }) => enabled, [
    row.recordMeasurement,
    row.pumpChannelProbe,
    row.probeTubeVolume,
    ...perDay,
  ]);
}
