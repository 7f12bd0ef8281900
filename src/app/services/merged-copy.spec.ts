import { expect, it } from 'vitest';
import { asCopy, type Content, contentOf, merged } from './merged-copy';

/** One device, by its fields; nothing where there is none. */
type Device = Content[string] | undefined;

const both = { name: 'Reef', host: 'a' };
const content = (device: Device): Content => (device ? { reef: device } : {});

it.each<[string, Device, Device, Device, Device]>([
  // What it shows, what both had, what the account has, what the phone has, and the result.
  ['nothing changes', both, both, both, both],
  ['a change of another phone comes', both, { ...both, name: 'Nano' }, both, { ...both, name: 'Nano' }],
  ['a change made here goes', both, both, { ...both, name: 'Nano' }, { ...both, name: 'Nano' }],
  [
    'both change different fields',
    both,
    { ...both, host: 'b' },
    { ...both, name: 'Nano' },
    { name: 'Nano', host: 'b' },
  ],
  [
    'both change the same field: the own value holds',
    both,
    { ...both, host: 'b' },
    { ...both, host: 'c' },
    { ...both, host: 'c' },
  ],
  ['a field is emptied here', both, both, { name: 'Reef' }, { name: 'Reef' }],
  ['a field is emptied elsewhere', both, { name: 'Reef' }, both, { name: 'Reef' }],
  ['added here', undefined, undefined, both, both],
  ['added elsewhere', undefined, both, undefined, both],
  ['removed here', both, both, undefined, undefined],
  ['removed elsewhere', both, undefined, both, undefined],
  ['removed here, changed elsewhere', both, { ...both, name: 'Nano' }, undefined, undefined],
  ['removed elsewhere, changed here', both, undefined, { ...both, name: 'Nano' }, undefined],
  [
    'new on both: the account knows more of it',
    undefined,
    { ...both, host: 'b' },
    { name: 'Reef', host: 'a', port: 1 },
    { name: 'Reef', host: 'b', port: 1 },
  ],
])('%s', (_, common, theirs, own, expected) => {
  const start = merged({}, {}, content(common));
  const other = merged(start, start, content(theirs));
  const result = merged(start, other, content(own));
  expect(contentOf(result)).toEqual(content(expected));
  // Once more changes nothing, and the other phone gets the same.
  expect(merged(result, result, contentOf(result))).toEqual(result);
  expect(contentOf(merged(other, result, contentOf(other)))).toEqual(content(expected));
  // It makes no difference that somebody has put an older copy in its place meanwhile.
  expect(contentOf(merged(result, start, contentOf(result)))).toEqual(content(expected));
});

it('takes what an older copy of the app has changed, which leaves the numbers as they were', () => {
  const start = merged({}, {}, { reef: both, nano: both });
  const known = merged(start, start, { reef: { ...both, host: 'b' }, nano: both });
  const numbers = { reef: { host: 1 }, nano: {} };
  const theirs = asCopy({ reef: { ...both, host: 'c' }, pond: both }, numbers);
  expect(contentOf(merged(known, theirs, contentOf(known)))).toEqual({ reef: { ...both, host: 'c' }, pond: both });
});
