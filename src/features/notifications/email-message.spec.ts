import { expect, it } from 'vitest';
import { bodyOf, messageOf } from './email-message';
import { EMPTY_EMAIL } from './email-model';

const tokens = [
  { NAME: 'Interfaces', TOKEN: '$$A$$\n$$B$$' },
  { NAME: 'Sensors', TOKEN: '$$C$$' },
];
const stored = (body: string) => ({ ...EMPTY_EMAIL, recipient: 'a@example.com', body });

it.each([
  ['a report', stored('$$A$$\r\n$$B$$\n'), { advancedMessageMode: false, selectedToken: 0 }],
  ['another report', stored('$$C$$\n'), { advancedMessageMode: false, selectedToken: 1 }],
  ['almost a report', stored('$$C$$!\n'), { advancedMessageMode: true, body: '$$C$$!' }],
  ['no text', stored('\n'), { advancedMessageMode: true, body: '' }],
  ['the longest text', stored(`${'x'.repeat(255)}\n`), { advancedMessageMode: true, body: 'x'.repeat(255) }],
  ['a new e-mail', EMPTY_EMAIL, { advancedMessageMode: false, selectedToken: 0 }],
])('opens %s as people know it', (_, email, message) => {
  expect(messageOf(email, tokens)).toMatchObject(message);
});

it('ends a text with a line feed, but leaves alone what nobody has changed', () => {
  const text = { advancedMessageMode: true, selectedToken: 0 };
  expect(bodyOf(EMPTY_EMAIL, { ...text, advancedMessageMode: false, body: '' }, tokens)).toBe('$$A$$\n$$B$$\n');
  expect(bodyOf(stored('old\n'), { ...text, body: 'new' }, tokens)).toBe('new\n');
  for (const body of ['no end', 'two ends\n\n', '\n'])
    expect(bodyOf(stored(body), messageOf(stored(body), tokens), tokens)).toBe(body);
});
