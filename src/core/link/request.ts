import type { CodeDataPair, CodeEnquiry, CodeSelect } from './code-data-pair';

export type ValueKind = 'number' | 'text' | 'bytes';

/** One code to be read or written, from its queueing until it is answered or given up. */
export interface Request {
  readonly code: number;
  readonly kind: ValueKind;
  /** What to write; absent: a read. */
  readonly write?: CodeSelect;
  /** Those who wait for the answer. */
  readonly waiting: ((answer: CodeDataPair) => void)[];
  readonly queuedAt: number;
  /** The last time that someone asked for it. */
  askedAt: number;
  firstSentAt?: number;
  refusals: number;
}

/** What a device says to the requests of a message. On the device bus only values name their code. */
export type Answer =
  | { kind: 'value'; pair: CodeDataPair & { code: number } }
  | { kind: 'accepted' | 'refused' | 'damaged'; code?: number };

export function readRequest({ code, isStringData, isBytesData }: CodeEnquiry, ...waiting: Request['waiting']): Request {
  const kind = isStringData ? 'text' : isBytesData ? 'bytes' : 'number';
  return { code, kind, waiting, ...fresh() };
}

export function writeRequest(write: CodeSelect, ...waiting: Request['waiting']): Request {
  const kind = write.stringData !== undefined ? 'text' : write.bytesData ? 'bytes' : 'number';
  return { code: write.code, kind, write, waiting, ...fresh() };
}

function fresh() {
  const now = Date.now();
  return { queuedAt: now, askedAt: now, refusals: 0 };
}
