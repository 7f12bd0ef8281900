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
  const perDay = [row.m_MeasPerDay, row.syncTime_ISO8601];
  within(row.m_MeasPerDay, () => limits.measurementsPerDay);
  within(row.m_ProbeTubeVolume, () => limits.tubeVolume);
  [row.m_MeasPerDay, row.m_ProbeTubeVolume].forEach(wholeNumber);
  shownIf(row, () => keepsMeasurements(device), [row.m_RecordMeasurement]);
  // The same firmware for both analysers.
  shownIf(row, () => supports(device, 'khWarden', 'measurementTimerMinFirmware'), [row.m_AutomeasurementMode]);
  shownIf(row, ({ m_AutomeasurementMode }) => !m_AutomeasurementMode, perDay);
  shownIf(row, ({ m_AutomeasurementMode }) => m_AutomeasurementMode, [row.m_AutomeasurementTimer]);
  editableIf(row, ({ m_Enabled }) => m_Enabled, [
    row.m_RecordMeasurement,
    row.m_PumpChannelProbe,
    row.m_ProbeTubeVolume,
    ...perDay,
  ]);
}
