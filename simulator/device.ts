import { describeValue } from '@core/model/codes/name-of-code';
import { createServer as createWebServer } from 'node:http';
import { createServer, type Socket } from 'node:net';
import { Access } from './access';
import { Clock } from './clock';
import { DeviceLink } from './device-link';
import type { DeviceOptions, Faults, LinkKind, LogEntry, SimulatedDevice, Value } from './device-types';
import { familyOf, identify, type Identity } from './identity';
import { Memory } from './memory';
import { bytesOfMessage, listen, serveWebSocket } from './servers';
import { wifiModule } from './wifi-module';

/** Starts a device that speaks the device bus over TCP, and both the device bus and the cloud bus over its WebSocket. */
export async function startDevice(options: DeviceOptions = {}): Promise<SimulatedDevice> {
  const device = new Device(options);
  await device.start();
  return device;
}

/** Milliseconds from the command to join the network anew until the links are cut, and until the device is back. */
const LEAVING = 200;
/** The cloud is reached last. */
const AWAY: Record<LinkKind, number> = { tcp: 2000, websocket: 2000, relay: 8000 };

class Device implements SimulatedDevice {
  readonly name: string;
  readonly cloudId: number;
  readonly faults: Faults;
  readonly log: LogEntry[] = [];
  readonly writes: { code: number; value: Value }[] = [];
  readonly cuts = new Set<() => void>();
  tcpPort = 0;
  webSocketPort = 0;

  private readonly memory: Memory;
  private readonly clock: Clock;
  private readonly connections = new Set<Socket>();
  private work = Promise.resolve();
  private waiting = 0;
  private leftAt = -Infinity;
  private readonly busServer;
  private readonly webServer;

  constructor({ name = 'Aquarium', values = {}, features = [], faults, ...options }: DeviceOptions) {
    const identity: Identity = {
      productId: 23,
      firmwareVersion: 753,
      wifiFirmwareVersion: 7613,
      cloudId: 7,
      serialNumber: 1234567890,
      ...options,
    };
    this.name = name;
    this.cloudId = identity.cloudId;
    this.faults = {
      silent: false,
      dropRequests: 0,
      oneAtATime: false,
      dropReplies: 0,
      refuse: new Set(),
      readDelays: {},
      mute: new Set(),
      refuseConnections: false,
      readOnlyOnRelay: false,
      wifiModule: {},
      ...faults,
    };
    this.memory = new Memory(familyOf(identity.productId), () => this.restartNetwork());
    this.clock = new Clock(this.memory);
    identify(this.memory, identity);
    features.forEach((feature) => feature(this.memory));
    for (const [code, value] of Object.entries(values)) this.set(Number(code), value);

    this.busServer = createServer({ noDelay: true }, (socket) => {
      const received = this.link('tcp', (bytes) => socket.write(bytes));
      socket.on('data', (data) => received(new Uint8Array(data)));
    });
    this.webServer = createWebServer(wifiModule(this.memory, this.faults));
    serveWebSocket(this.webServer, '/ws', (socket) => {
      const received = this.link('websocket', (bytes) => socket.send(bytes));
      socket.on('message', (data) => received(bytesOfMessage(data)));
    });
    for (const server of [this.busServer, this.webServer]) server.on('connection', (socket) => this.accept(socket));
  }

  async start(): Promise<void> {
    this.tcpPort = await listen(this.busServer);
    this.webSocketPort = await listen(this.webServer);
  }

  async stop(): Promise<void> {
    this.memory.stop();
    const stopped = [this.busServer, this.webServer].map((server) => new Promise((done) => server.close(done)));
    this.closeLinks();
    await Promise.all(stopped);
  }

  get serialNumber(): number {
    return Number(this.get(this.memory.code('SERIALNUMBER'))) >>> 0;
  }

  get clockOffset(): number {
    return this.clock.offset;
  }

  set clockOffset(minutes: number) {
    this.clock.offset = minutes;
  }

  get reports(): Record<string, unknown> {
    return this.memory.reports();
  }

  change(name: string, value: object): void {
    this.memory.change(name, value);
  }

  passesOn(bytes: Uint8Array, answer: (bytes: Uint8Array) => void): boolean {
    return this.memory.taker?.(bytes, answer) ?? false;
  }

  get(code: number): Value | undefined {
    return this.memory.get(code);
  }

  set(code: number, value: Value): void {
    this.memory.set(code, value);
  }

  link(kind: LinkKind, send: (bytes: Uint8Array) => void): (request: Uint8Array) => void {
    const trace = (action: string, code: number, value?: Value) => {
      if (process.env.TRACE) console.info(`${this.name}: ${action} ${describeValue(this.memory.family, code, value)}`);
    };
    const newAccess = () => new Access(kind, this.memory, this.faults, this.writes, trace);
    // One request after the other, whoever has sent it: also what a link that has been cut had brought.
    const inTurn = (step: () => Promise<void>) => {
      if (this.waiting && this.faults.oneAtATime) return;
      this.waiting++;
      this.work = this.work.then(step).finally(() => this.waiting--);
    };
    const link = new DeviceLink(kind, this, newAccess, inTurn, send);
    return (request) => link.received(request);
  }

  closeLinks(): void {
    this.connections.forEach((socket) => socket.destroy());
    this.cuts.forEach((cut) => cut());
  }

  isAway(link: LinkKind): boolean {
    return Date.now() - this.leftAt < AWAY[link];
  }

  private restartNetwork(): void {
    if (!this.faults.acknowledgesRestart) this.leftAt = Date.now();
    setTimeout(() => {
      this.leftAt = Date.now();
      this.closeLinks();
    }, LEAVING);
  }

  private accept(socket: Socket): void {
    if (this.faults.refuseConnections || this.isAway('tcp')) return void socket.destroy();
    this.connections.add(socket);
    socket.on('error', () => socket.destroy());
    socket.on('close', () => this.connections.delete(socket));
  }
}
