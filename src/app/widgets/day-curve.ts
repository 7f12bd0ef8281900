/** An entry of a daily or yearly plan, as a chart draws it: a point of a line or, with an end, a block of one height. */
export interface CurveEntry {
  /** Minutes after midnight, or days after New Year. */
  readonly at: number;
  /** Percent. */
  readonly value: number;
  /** The end of a block, past midnight where it comes first. The same time stands for the whole day. */
  readonly until?: number;
  /** What a finger can move; both without it. */
  readonly moves?: 'time' | 'value' | 'nothing';
  /** Where it isn't that of the curve. */
  readonly colour?: string;
}

/** A place in the plot. */
export interface Place {
  readonly at: number;
  readonly value: number;
}

/** What a finger takes: a point, or one of the two upper corners of a block. */
export interface Grip extends Place {
  readonly entry: number;
  readonly isEnd: boolean;
}

/** What holds for all moves in a chart. */
export interface Range {
  /** After so much the axis begins again. */
  readonly length: number;
  readonly min: number;
  readonly max: number;
  /** Entries don't stop each other: whoever uses the chart puts them in order after the drop. */
  readonly crossing: boolean;
}

export const gripsOf = (entries: readonly CurveEntry[], length: number): Grip[] =>
  entries.flatMap(({ at, value, until }, entry) => {
    const start = { entry, isEnd: false, at, value };
    return until === undefined ? [start] : [start, { entry, isEnd: true, at: until || length, value }];
  });

/** The entry after one of its grips was moved: a step from the next ones around the clock, and within the limits. */
export function moveEntry(entries: readonly CurveEntry[], grip: Grip, by: Place, range: Range): CurveEntry {
  const { length, min, max, crossing } = range;
  const entry = entries[grip.entry]!;
  const others = gripsOf(entries, length)
    .filter((other) => (other.entry === grip.entry ? other.isEnd !== grip.isEnd : !crossing))
    .map(({ at }) => at);
  const turn = (distance: number) => ((distance % length) + length) % length || length;
  const room = (distances: number[]) => Math.min(length, ...distances.map(turn)) - 1;
  const first = grip.isEnd ? 1 : 0;
  const low = Math.max(first, grip.at - room(others.map((at) => grip.at - at)));
  const high = Math.min(first + length - 1, grip.at + room(others.map((at) => at - grip.at)));
  const { moves } = entry;
  const at = moves === 'value' || moves === 'nothing' ? grip.at : step(grip.at, by.at, low, high);
  const value = moves === 'time' || moves === 'nothing' ? entry.value : step(entry.value, by.value, min, max);
  return grip.isEnd ? { ...entry, until: at % length, value } : { ...entry, at, value };
}

/** In whole steps, and to whole numbers. What doesn't move stays what it is: 45.5, or beyond a limit. */
function step(from: number, by: number, low: number, high: number): number {
  const steps = Math.round(by);
  if (!steps) return from;
  const to = steps > 0 ? Math.floor(from + steps) : Math.ceil(from + steps);
  return Math.min(Math.max(to, low), high);
}

/** The points of a curve between the edges of the plot, where the last one is joined with the first. */
export function lineOf(entries: readonly CurveEntry[], length: number): CurveEntry[] {
  const points = entries.filter(({ until }) => until === undefined).sort((one, other) => one.at - other.at);
  const [first, last] = [points[0], points.at(-1)];
  if (!first || !last) return [];
  const share = (length - last.at) / (length - last.at + first.at);
  const edge = {
    value: last.value + (first.value - last.value) * share,
    colour: first.colour && `color-mix(in srgb, ${first.colour} ${share * 100}%, ${last.colour})`,
  };
  return [{ at: 0, ...edge }, ...points, { at: length, ...edge }];
}

/** The pieces of a block between the edges of the plot. */
export function piecesOf({ at, until = at }: CurveEntry, length: number): [from: number, to: number][] {
  const end = until || length;
  if (end === at) return [[0, length]];
  return end > at
    ? [[at, end]]
    : [
        [at, length],
        [0, end],
      ];
}
