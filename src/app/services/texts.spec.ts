import { expect, it } from 'vitest';
import { PlaceholderPipe } from './placeholder.pipe';
import { pluralText } from './plural-text';

it('puts values into texts, and nothing into the values', () => {
  expect(new PlaceholderPipe().transform('# of #, #', '#1', 0)).toBe('#1 of 0, #');
  const hidden = { '=0': '', '=1': '(One item filtered)', other: '(# items filtered)' };
  expect([0, 1, 12].map((count) => pluralText(hidden, count))).toEqual([
    '',
    '(One item filtered)',
    '(12 items filtered)',
  ]);
});
