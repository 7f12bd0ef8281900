import { expect, it } from 'vitest';
import { type CurveEntry, gripsOf, lineOf, moveEntry, piecesOf } from './day-curve';
import { Drag } from './finger';

const DAY = { length: 1440, min: 0, max: 100, crossing: false };

it('stops each direction at its own limit, a step from the next entries around the clock', () => {
  const light: CurveEntry[] = [
    { at: 0, value: 0 },
    { at: 720, value: 45.5 },
    { at: 1200, value: 80 },
  ];
  const night: CurveEntry[] = [
    { at: 480, until: 720, value: 80 },
    { at: 1320, until: 120, value: 60 },
  ];
  const band: CurveEntry[] = [{ at: 0, until: 0, value: 40, moves: 'value' }, ...night];
  const twice: CurveEntry[] = [light[1]!, { at: 720, value: 10 }, light[2]!];
  const cases: [string, CurveEntry[], number, number, number, object, object?][] = [
    ['what does not move keeps its tenths', light, 1, 3.2, 0.4, { at: 723, value: 45.5 }],
    ['tenths go to the next whole number', light, 1, 0, 1, { value: 46 }],
    ['and down too', light, 1, 0, -1, { value: 45 }],
    ['before the next one', light, 1, 900, 900, { at: 1199, value: 100 }],
    ['after the previous one', light, 1, -900, -900, { at: 1, value: 0 }],
    ['the last one ends with the day', light, 2, 900, 0, { at: 1439 }],
    ['the first one begins with it', light, 0, -5, 0, { at: 0 }],
    ['a start before its end', night, 0, 900, 0, { at: 719, until: 720 }],
    ['an end as late as midnight', night, 1, 999, 5, { at: 480, until: 1319, value: 85 }],
    ['an end past midnight before the next start', night, 3, 999, 0, { at: 1320, until: 479 }],
    ['past others where they may cross', night, 0, -900, 0, { at: 0 }, { crossing: true }],
    ['to the edge where they may cross', night, 1, 999, 0, { until: 0 }, { crossing: true }],
    ['a band moves in height only', band, 1, -500, 10, { at: 0, until: 0, value: 50 }],
    ['two at one time come apart', twice, 0, -60, 0, { at: 660 }],
  ];
  for (const [name, entries, grip, at, value, moved, range] of cases)
    expect(moveEntry(entries, gripsOf(entries, 1440)[grip]!, { at, value }, { ...DAY, ...range }), name).toMatchObject(
      moved,
    );
});

it('joins the last point with the first across the edges', () => {
  const edges = (entries: CurveEntry[], length: number) => {
    const line = lineOf(entries, length);
    return [line[0], line.at(-1)].map((point) => Number(point?.value.toFixed(1)));
  };
  const season = [
    { at: 243, value: 90 },
    { at: 59, value: 60 },
  ];
  expect(edges(season, 365)).toEqual([69.8, 69.8]);
  expect(edges([{ at: 100, value: 30 }], 365)).toEqual([30, 30]);
  expect(edges([{ at: 0, value: 30 }], 365)).toEqual([30, 30]);
  expect(lineOf([], 365)).toEqual([]);
});

it.each([
  ['within the day', 480, 720, [[480, 720]]],
  [
    'past midnight',
    1320,
    120,
    [
      [1320, 1440],
      [0, 120],
    ],
  ],
  ['to midnight', 1320, 0, [[1320, 1440]]],
  ['the whole day', 600, 600, [[0, 1440]]],
])('draws a block %s', (_, at, until, pieces) => {
  expect(piecesOf({ at, until, value: 100 }, 1440)).toEqual(pieces);
});

it('lets each direction of a drag join in after its slack, and no sooner', () => {
  const drag = new Drag({ x: 100, y: 100 }, 10);
  expect(drag.to({ x: 109, y: 91 })).toBeUndefined();
  expect(drag.to({ x: 108, y: 150 })).toEqual({ x: 0, y: 40 });
  expect(drag.to({ x: 80, y: 100 })).toEqual({ x: -10, y: -10 });
});
