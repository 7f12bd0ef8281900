import type { CodeDataPair } from '@core/link/code-data-pair';

/** For a row whose code holds seconds below a day: the record holds them as the time of an ISO 8601 text, as time rows do. */
export const duration = <Field extends string>(field: Field) => ({
  fields: [field],
  read: ({ data = 0 }: CodeDataPair) => ({ [field]: new Date(data * 1000).toISOString() }) as Record<Field, string>,
  write: (record: Record<Field, string>) => secondsOf(record[field]),
});

/** For a row whose code counts the minutes that something has run: the record holds hours. */
export const hoursRun = <Field extends string>(field: Field) => ({
  fields: [field],
  read: ({ data = 0 }: CodeDataPair) => ({ [field]: data / 60 }) as Record<Field, number>,
  write(record: Record<Field, number | null>) {
    const hours = record[field];
    return hours === null ? undefined : Math.round(hours * 60);
  },
});

function secondsOf(text: string): number | undefined {
  const [, hours, minutes, seconds] = /T(\d\d):(\d\d):(\d\d)/.exec(text) ?? [];
  return hours === undefined ? undefined : Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds);
}
