import { expect, it } from 'vitest';
import { escapeMarkup } from './markup';
import { pluralText } from './plural-text';

it('puts a number into the text for it', () => {
  const hidden = { '=0': '', '=1': '(One item filtered)', other: '(# items filtered)' };
  expect([0, 1, 12].map((count) => pluralText(hidden, count))).toEqual([
    '',
    '(One item filtered)',
    '(12 items filtered)',
  ]);
});

it('shows markup in names as it is written', () => {
  const shown = document.createElement('p');
  const name = `<img src=x onerror="alert('&amp;')">`;
  shown.innerHTML = `Not a ${escapeMarkup(name)}`;
  expect([shown.textContent, shown.children.length]).toEqual([`Not a ${name}`, 0]);
});
