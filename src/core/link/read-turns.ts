import type { Request } from './request';

/** Milliseconds by which a read goes behind others of its kind: for each place in its list, and as a name. */
const [NEXT_PLACE, NAME] = [120_000, 300_000];

/** How many others go first between two patient reads. */
const PATIENCE = 4;

/** What waits at the same time takes turns: numbers that share a message, what needs one or several for itself, and of that the patient. */
const [TOGETHER, ALONE, PATIENT] = [0, 1, 2];

/** Needs a message, or several, for itself. */
export const isAlone = ({ kind, busDevice }: Request): boolean => kind !== 'number' || busDevice !== undefined;

/**
 * The order in which a busy link reads. One message may carry many numbers, but a single text: a hundred names would hold up every
 * reading. Where each number needs a message too, what is measured would hold up all that is read for the first time.
 */
export class ReadTurns {
  /** Counted in turns. */
  private now = 0;
  /** When the next turn of each kind comes, of which something waits. */
  private next: (number | undefined)[] = [];
  private pauses: readonly number[] = [];
  private carriesMany = false;

  order(reads: readonly Request[], capacity: number): Request[] {
    this.carriesMany = capacity > 1;
    this.pauses = [1, 1, reads.every(({ isPatient }) => isPatient) ? 1 : PATIENCE];
    const kinds = new Set(reads.map((read) => this.kindOf(read)));
    this.next = this.pauses.map((pause, kind) => (kinds.has(kind) ? (this.next[kind] ?? this.now + pause) : undefined));
    const next = [...this.next];
    return reads
      .map((read) => ({ read, due: dueOf(read), kind: this.kindOf(read) }))
      .sort((one, other) => Number(!!one.read.isPatient) - Number(!!other.read.isPatient) || one.due - other.due)
      .map(({ read, kind }) => ({ read, kind, turn: this.takeTurn(kind, next) }))
      .sort((one, other) => one.turn - other.turn || one.kind - other.kind)
      .map(({ read }) => read);
  }

  /** They go out together. */
  take(message: readonly Request[]): void {
    const kinds = message.map((read) => this.kindOf(read));
    for (const kind of kinds[0] === TOGETHER ? [TOGETHER] : kinds)
      if (this.next[kind] !== undefined) this.now = this.takeTurn(kind, this.next);
  }

  private takeTurn(kind: number, next: (number | undefined)[]): number {
    const turn = next[kind] ?? 0;
    next[kind] = turn + this.pauses[kind]!;
    return turn;
  }

  private kindOf(read: Request): number {
    if (this.carriesMany && !isAlone(read)) return TOGETHER;
    return read.isPatient ? PATIENT : ALONE;
  }
}

const dueOf = ({ waitsSince, place = 0, kind }: Request): number =>
  waitsSince + place * NEXT_PLACE + (kind === 'text' ? NAME : 0);
