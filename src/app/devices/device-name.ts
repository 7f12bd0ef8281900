import { maxLength, required, type SchemaPath, validate } from '@angular/forms/signals';

/** What a device is called in the user's list. Blanks are no name. */
export function deviceName(row: SchemaPath<string>): void {
  required(row);
  maxLength(row, 32);
  validate(row, ({ value }) => (value() && !value().trim() ? { kind: 'required' } : undefined));
}
