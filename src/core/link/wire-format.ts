import type { Answer, Request } from './request';

/** How requests and their answers travel over one kind of link. */
export interface WireFormat {
  /** The most codes that one message carries. */
  readonly capacity: number;
  /** One message of requests that are all reads or all writes, and all of one kind. */
  encode(message: readonly Request[]): Uint8Array;
  /** Reads what arrives over one connection. */
  decoder(): (chunk: Uint8Array) => Answer[];
}
