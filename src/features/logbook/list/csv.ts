import type { Period } from '@core/model/logbook-readings';
import { type LogbookSeries, latestFirst } from '../logbook-series';

const HEADER =
  'Date YYYY-MM-DD,Time HH:mm:ss,Timezone,Source ID,Source name,Value 1,Unit 1,Value 2,Unit 2,Value 3,Unit 3';

/** A name with a comma in it would move all columns behind it, and a spreadsheet would run one that looks like a formula. */
function field(value: string | number | null): string {
  const text = typeof value === 'string' && /^[=+\-@\t\r]/.test(value) ? `'${value}` : `${value ?? ''}`;
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

/** All entries of the period, the latest first. */
export function generateCSV(series: readonly LogbookSeries[], period: Period): string {
  const lines = [HEADER];
  for (const { series: one, index } of latestFirst(series, period)) {
    const { SourceID, SourceName, Unit1, Unit2, Unit3 } = one.category;
    const { time_ISO8601: time, floatValue1, floatValue2, floatValue3 } = one.event(index);
    const offset = time.slice(19).replace('Z', '+00:00');
    const fields = [
      time.slice(0, 10),
      time.slice(11, 19),
      `UTC${offset}`,
      SourceID,
      SourceName,
      ...[floatValue1, Unit1, floatValue2, Unit2, floatValue3, Unit3],
    ];
    lines.push(fields.map(field).join());
  }
  return lines.join('\r\n');
}
