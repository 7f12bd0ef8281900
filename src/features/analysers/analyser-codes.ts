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
    dependsOn: ['automeasurementMode'],
    fields: ['measPerDay', 'automeasurementTimer'],
    read: ({ data = 0 }, { automeasurementMode: byTimer }) => ({
      measPerDay: byTimer ? 0 : data,
      automeasurementTimer: byTimer ? data : 0,
    }),
    write: ({ automeasurementMode, measPerDay, automeasurementTimer }) =>
      (automeasurementMode ? automeasurementTimer : measPerDay) ?? undefined,
  });

/** Told in seconds since 1970, by UTC; 0 before the first measurement. The rows of what was measured stand below this one. */
export const measuredAt = <R extends AnalyserPara>(device: QuarvDevice, code: Code<R>): CodeRow<R> =>
  rowOf({
    code,
    overview: true,
    live: true,
    fields: ['lastMeasTime'],
    read: ({ data = 0 }) => ({
      lastMeasTime: data ? new Date((data + device.utcOffsetInSeconds) * 1000).toISOString() : null,
    }),
  });
