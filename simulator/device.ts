import { createServer } from 'node:http';
import type { Duplex } from 'node:stream';
import { Access } from './access';
import { Clock } from './clock';
import { DeviceLink } from './device-link';
import type { DeviceOptions, Faults, LinkKind, LogEntry, SimulatedDevice, Value } from './device-types';
import { Memory } from './memory';
import { bytesOfMessage, listen, serveWebSocket, tcpServer } from './servers';
import { startValues } from './start-values';
import { wifiModule } from './wifi-module';

/** Starts a device that speaks the device bus over TCP, and both the device bus and the cloud bus over its WebSocket. */
export async function startDevice(options: DeviceOptions = {}): Promise<SimulatedDevice> {
  const { name = 'Aquarium', cloudId = 7, serialNumber = 1234567890 } = options;
  const memory = new Memory();
  const clock = new Clock(memory);
  const values = { ...startValues({ ...options, cloudId, serialNumber }), ...options.values };
  for (const [code, value] of Object.entries(values)) memory.set(Number(code), value);
  options.features?.forEach((feature) => feature(memory));

  const faults: Faults = {
    silent: false,
    dropReplies: 0,
    refuse: new Set(),
    mute: new Set(),
    refuseConnections: false,
    readOnlyOnRelay: false,
    wifiModule: {},
    ...options.faults,
  };
  const log: LogEntry[] = [];
  const writes: { code: number; value: Value }[] = [];
  const access = (kind: LinkKind) => new Access(kind, memory, faults, writes);
  const link = (kind: LinkKind, send: (bytes: Uint8Array) => void) => {
    const link = new DeviceLink(kind, { cloudId, serialNumber, faults, log, access }, send);
    return (bytes: Uint8Array) => link.received(bytes);
  };

  const busServer = tcpServer((socket) => {
    const received = link('tcp', (bytes) => socket.write(bytes));
    socket.on('data', (data) => received(new Uint8Array(data)));
  });
  const webServer = createServer(wifiModule(memory, faults));
  serveWebSocket(webServer, '/ws', (socket) => {
    const received = link('websocket', (bytes) => socket.send(bytes));
    socket.on('message', (data) => received(bytesOfMessage(data)));
  });

  const connections = new Set<Duplex>();
  const servers = [busServer, webServer];
  for (const server of servers) {
    server.on('connection', (socket: Duplex) => {
      if (faults.refuseConnections) return socket.destroy();
      connections.add(socket);
      return socket.on('close', () => connections.delete(socket));
    });
  }
  const closeLinks = () => connections.forEach((socket) => socket.destroy());
  const [tcpPort, webSocketPort] = await Promise.all([listen(busServer), listen(webServer)]);

  return {
    name,
    tcpPort,
    webSocketPort,
    cloudId,
    serialNumber,
    faults,
    log,
    writes,
    get clockOffset() {
      return clock.offset;
    },
    set clockOffset(minutes) {
      clock.offset = minutes;
    },
    get: (code) => memory.get(code),
    set: (code, value) => memory.set(code, value),
    link,
    closeLinks,
    stop: async () => {
      memory.stop();
      const stopped = servers.map((server) => new Promise((resolve) => server.close(resolve)));
      closeLinks();
      await Promise.all(stopped);
    },
  };
}
