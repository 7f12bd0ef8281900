/** What a code of a simulated device holds. */
export type Value = number | string | Uint8Array;

/** What a test can make a device do wrong. Changed at any time; takes effect with the next answer. */
export interface Faults {
  /** Milliseconds before each answer. */
  delay: number;
  /** The link stays open, but nothing is answered. */
  silent: boolean;
  /** So many of the next replies are lost. */
  dropReplies: number;
  /** Each reply arrives in two pieces: the second one starts after this byte and comes `gap` ms later. */
  split?: { after: number; gap: number };
  /** Replies end after so many bytes. */
  truncate?: number;
  /** Reads and writes of these codes are refused. */
  refuse: Set<number>;
  /** These codes are never answered. */
  mute: Set<number>;
  /** Cloud-bus answers carry this cloud id in place of the device's own. */
  foreignCloudId?: number;
  /** New connections are refused. */
  refuseConnections: boolean;
}

export interface LogEntry {
  time: number;
  link: 'tcp' | 'websocket' | 'relay';
  direction: 'in' | 'out';
  bytes: Uint8Array;
}

/** A running device: a real server on free ports of the loopback address, whose state survives every connection. */
export interface SimulatedDevice {
  readonly tcpPort: number;
  /** Speaks the device's WebSocket at "/ws". */
  readonly webSocketPort: number;
  readonly cloudId: number;
  readonly serialNumber: number;
  readonly faults: Faults;
  /** Every message received and sent. */
  readonly log: LogEntry[];
  /** Every write that was accepted, in order. */
  readonly writes: { code: number; value: Value }[];
  get(code: number): Value | undefined;
  set(code: number, value: Value): void;
  /** Cuts every open connection. */
  closeLinks(): void;
  stop(): Promise<void>;
}
