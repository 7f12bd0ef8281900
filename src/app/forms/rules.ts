import {
  createMetadataKey,
  disabled,
  hidden,
  max,
  metadata,
  min,
  required,
  type SchemaPath,
} from '@angular/forms/signals';

export interface Limits {
  min: number;
  max: number;
  step?: number;
}

/** The step of a number, for the row that shows it. */
export const STEP = createMetadataKey<number>();

let conditional = true;

/** Makes a form in which every row is open, whatever the conditions below say: it tells which values the rules refuse. */
export function withAllRowsOpen<T>(make: () => T): T {
  conditional = false;
  try {
    return make();
  } finally {
    conditional = true;
  }
}

/** The rows can be edited only while the condition holds; until then they block no save. */
export function editableIf<T>(record: SchemaPath<T>, condition: (record: T) => boolean, rows: SchemaPath<unknown>[]) {
  if (!conditional) return;
  for (const row of rows) disabled(row, { when: ({ valueOf }) => !condition(valueOf(record)) });
}

/** The rows are shown only while the condition holds; until then they block no save. */
export function shownIf<T>(record: SchemaPath<T>, condition: (record: T) => boolean, rows: SchemaPath<unknown>[]) {
  if (!conditional) return;
  for (const row of rows) hidden(row, { when: ({ valueOf }) => !condition(valueOf(record)) });
}

/** A number is needed, within limits that may change with the device or the sensor type. */
export function within(row: SchemaPath<number | null>, limits: () => Limits): void {
  required(row);
  min(row, () => limits().min);
  max(row, () => limits().max);
  metadata(row, STEP, () => limits().step ?? 1);
}
