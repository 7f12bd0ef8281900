import type { CodeDataPair, CodeEnquiry, CodeSelect } from './code-data-pair';

export type ValueKind = 'number' | 'text' | 'bytes';

/**
 * What becomes of a command whose answer is lost:
 * - `start`: it is sent once, since a second dose could be one too many.
 * - `stop`: it is repeated until the device has it, ahead of everything else.
 * - `repeat`: it is sent again, as it names the state that is wanted.
 */
export type CommandKind = 'start' | 'stop' | 'repeat';

/** What a write brings to the device. What a code holds after a command tells nothing of it. */
export type Written = Pick<CodeSelect, 'data' | 'stringData' | 'bytesData'> & { readonly command?: CommandKind };

/** How a request ends: with the value that was read, or with what became of a write. */
export type End = CodeDataPair | 'taken' | 'refused' | 'perhaps taken';

/**
 * What an exchange tells of a request: nothing when the answer was lost, "proven" when the written code itself has told it,
 * "damaged" when it never arrived, "disturbed" when another phone came between.
 */
export type Outcome = CodeDataPair | 'taken' | 'proven' | 'refused' | 'damaged' | 'disturbed' | undefined;

/** One code to be read or written. */
export interface Request {
  readonly code: number;
  readonly kind: ValueKind;
  /** The device on the bus that it is for, by its place among the assigned ones. */
  readonly busDevice?: number;
  /** Absent: a read. */
  readonly write?: Written;
  /** As with `CodeEnquiry`. */
  readonly isPatient?: boolean;
  readonly place?: number;
  /** Who waits for it. What nobody waits for any more is neither sent nor repeated. */
  ended?: (end: End) => void;
  /** Has those who wait look whether it still has time. */
  looked?: () => void;
  /** Since when it waits for its turn; in the future while it leaves the link to others. */
  waitsSince: number;
  /** When its turn came for the first time; and when it was first sent over the present link. */
  triedAt?: number;
  firstSentAt?: number;
  /** When it was last sent in vain. */
  failedAt?: number;
  /** How often it was refused, and how often it was sent in vain. */
  refusals: number;
  failures: number;
}

/** What a device says to the requests of a message. On the device bus only values name their code. */
export type Answer = { readonly kind: 'value'; readonly pair: CodeDataPair & { code: number } } | Result;

/** Of a write. */
export interface Result {
  readonly kind: 'taken' | 'refused' | 'damaged';
  readonly code?: number;
}

export function readRequest(
  { code, isStringData, isBytesData, busDevice, isUrgent, isPatient, place }: CodeEnquiry,
  ended?: Request['ended'],
): Request {
  const kind = isStringData ? 'text' : isBytesData ? 'bytes' : 'number';
  const waitsSince = isUrgent ? 0 : Date.now();
  return { code, kind, busDevice, isPatient, place, ended, waitsSince, refusals: 0, failures: 0 };
}

export function writeRequest({ code, busDevice, ...write }: CodeSelect & Written, ended?: Request['ended']): Request {
  const kind = write.stringData !== undefined ? 'text' : write.bytesData ? 'bytes' : 'number';
  return { code, kind, busDevice, write, ended, waitsSince: Date.now(), refusals: 0, failures: 0 };
}

export const isSameCode = (one: Request, other: Request): boolean =>
  one.code === other.code && one.busDevice === other.busDevice;

export const isStop = ({ write }: Request): boolean => write?.command === 'stop';
