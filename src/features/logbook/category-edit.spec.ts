/*
 * Takes a category into the form's shape and back, and checks the reminder time shown and the one
 * saved.
 */
import { expect, it } from 'vitest';
import { categoryOfEdit, editOf } from './category-edit';
import { NEW_CATEGORY } from './logbook-model';
import type { MeasuringChoices } from './measuring-choices';

const [MAINTENANCE, REMINDER] = [2, 10];
const [NEXT, TOMORROW] = ['2027-03-01T08:00:00+01:00', '2027-01-02T15:00:00+01:00'];
const measuring = { parameters: [], unitsOf: () => [], chosen: () => '' } as unknown as MeasuringChoices;

// MAINTENANCE without a reminder shows the proposed TOMORROW but saves null. REMINDER has no
// EnableReminder, so it reminds even from null and saves the proposal.
it.each([
  ['is off', MAINTENANCE, null, [false, TOMORROW], null],
  ['is on', MAINTENANCE, NEXT, [true, NEXT], NEXT],
  ['can’t be off, and was the last one', REMINDER, null, [true, TOMORROW], TOMORROW],
])('offers a time for a reminder that %s', (_, SensorType, NextReminder_ISO8601, shown, saved) => {
  const category = { ...NEW_CATEGORY, SensorType, NextReminder_ISO8601 };
  const edit = editOf(category, measuring, TOMORROW);
  expect([edit.reminds, edit.next]).toEqual(shown);
  expect(categoryOfEdit(edit, category, '').NextReminder_ISO8601).toBe(saved);
});
