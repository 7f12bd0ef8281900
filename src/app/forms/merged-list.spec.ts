import { expect, it } from 'vitest';
import { mergedList } from './merged-list';

/** "8/0 12/80" as points of a day. */
const day = (text: string) =>
  text
    .split(' ')
    .filter(Boolean)
    .map((point) => {
      const [time, brightness] = point.split('/').map(Number);
      return { time, brightness };
    });

const READ = '8/0 10/40 12/80 20/0';

it.each([
  ['each has deleted one', '8/0 12/80 20/0', '8/0 10/40 12/80', '8/0 12/80'],
  ['each has deleted one, side by side', '8/0 12/80 20/0', '8/0 10/40 20/0', '8/0 20/0'],
  ['both have deleted the same', '8/0 12/80 20/0', '8/0 12/80 20/0', '8/0 12/80 20/0'],
  ['each has changed one, side by side', '8/0 10/50 12/80 20/0', '8/0 10/40 12/90 20/0', '8/0 10/50 12/90 20/0'],
  ['each has added one', '7/5 8/0 10/40 12/80 20/0', '8/0 10/40 12/80 20/0 22/5', '7/5 8/0 10/40 12/80 20/0 22/5'],
  ['each has added one at the same place', `${READ} 21/5`, `${READ} 22/5`, `${READ} 21/5 22/5`],
  [
    'one point became later there, and brighter here',
    '8/0 11/40 12/80 20/0',
    '8/0 10/50 12/80 20/0',
    '8/0 11/50 12/80 20/0',
  ],
  ['the same number was changed by both', '8/0 10/50 12/80 20/0', '8/0 10/60 12/80 20/0', '8/0 10/60 12/80 20/0'],
  [
    'all became later there, and one brighter here',
    '9/0 11/40 13/80 21/0',
    '8/0 10/40 12/90 20/0',
    '9/0 11/40 13/90 21/0',
  ],
  [
    'one replaced there, and the next one changed here',
    '8/0 12/80 14/9 20/0',
    '8/0 10/40 12/90 20/0',
    '8/0 12/90 14/9 20/0',
  ],
  ['all became later there, and one was deleted here', '9/0 11/40 13/80 21/0', '8/0 12/80 20/0', undefined],
  ['all but one became later there, and one was deleted here', '9/0 11/40 13/80', '8/0 12/80 20/0', undefined],
  ['deleted there, and changed here', '8/0 12/80 20/0', '8/0 10/50 12/80 20/0', undefined],
  ['two became another one in either', '8/0 11/60 20/0', '8/0 13/70 20/0', undefined],
  ['begun anew in either', '1/1', '2/2', undefined],
])('%s', (_, theirs, own, merged) => {
  expect(mergedList(day(READ), day(theirs), day(own))).toEqual(merged === undefined ? undefined : day(merged));
});
