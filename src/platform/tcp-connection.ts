/** Hears of a connection. */
export interface ConnectionListener {
  opened(): void;
  received(data: Uint8Array): void;
  /** The connection has failed, or could not be opened. */
  ended(cause: unknown): void;
}

/** A TCP connection of the phone. */
export interface Connection {
  /** What is sent arrives in its order: a write is meant for the device on the bus that was selected before. */
  send(data: Uint8Array): void;
  /** Also gives up opening. What was sent before still goes out. */
  close(): void;
}

/** Begins to open a connection. */
export type Connect = (host: string, port: number, listener: ConnectionListener) => Connection;

/** The phone's plug-ins take and give bytes as base64. */
export const toBase64 = (bytes: Uint8Array): string => btoa(String.fromCharCode(...bytes));
export const fromBase64 = (text: string): Uint8Array =>
  Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
