import type { Observable } from 'rxjs';

/** Where a link leads: a device's raw TCP port, or a WebSocket of a device or of the cloud relay. */
export type LinkAddress = { kind: 'tcp'; host: string; port: number } | { kind: 'websocket'; url: string };

/** An open link. What is sent after its end is lost. */
export interface Link {
  /** What arrives, chunk by chunk and never replayed. Fails when the link breaks. */
  readonly received: Observable<Uint8Array>;
  send(data: Uint8Array | string): void;
}

/**
 * Opens a link for each subscriber and closes it when the subscriber leaves. Emits once, when the link is open; fails
 * when it can't be opened or breaks. Handed to the device objects from above, so that they run in Node as on a phone.
 */
export type OpenLink = (address: LinkAddress) => Observable<Link>;
