import type { CodeRow } from '@app/feature/code-row';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { AnalyserPara } from './analyser-model';

// The codes that both analysers have, each under names of its own.

type Code<R> = CodeRow<R>['code'];
const rowOf = <R extends AnalyserPara>(row: CodeRow<AnalyserPara>) => row as unknown as CodeRow<R>;

/** One code for the number of measurements a day and for the timer that starts them. Its row stands below that of the mode. */
export const schedule = <R extends AnalyserPara>(code: Code<R>): CodeRow<R> =>
  rowOf({
    code,
    dependsOn: ['m_AutomeasurementMode'],
    fields: ['m_MeasPerDay', 'm_AutomeasurementTimer'],
    read: ({ data = 0 }, { m_AutomeasurementMode: byTimer }) => ({
      m_MeasPerDay: byTimer ? 0 : data,
      m_AutomeasurementTimer: byTimer ? data : 0,
    }),
    write: ({ m_AutomeasurementMode, m_MeasPerDay, m_AutomeasurementTimer }) =>
      (m_AutomeasurementMode ? m_AutomeasurementTimer : m_MeasPerDay) ?? undefined,
  });

/** Told in seconds since 1970, by UTC; 0 before the first measurement. The rows of what was measured stand below this one. */
export const measuredAt = <R extends AnalyserPara>(device: QuarvDevice, code: Code<R>): CodeRow<R> =>
  rowOf({
    code,
    overview: true,
    live: true,
    fields: ['lastMeasTime_ISO8601'],
    read: ({ data = 0 }) => ({
      lastMeasTime_ISO8601: data ? new Date((data + device.m_utcOffsetInSeconds) * 1000).toISOString() : null,
    }),
  });
