import { createServer, type RequestListener } from 'node:http';
import { isFor, keepAlive } from './cloud-message';
import type { SimulatedDevice } from './device-types';
import { bytesOfMessage, listen, serveWebSocket } from './servers';

const KEEP_ALIVE_INTERVAL = 5000;

export interface Relay {
  readonly port: number;
  stop(): Promise<void>;
}

/**
 * Starts the cloud's relay, which passes messages on to the device that they name; one for an unknown device stays
 * without answer. What else the cloud serves on the same host is left to `answerHttp`.
 */
export async function startRelay(devices: SimulatedDevice[], answerHttp?: RequestListener): Promise<Relay> {
  const server = createServer(answerHttp);
  const sockets = serveWebSocket(server, '/WSRelayHandler.ashx', (socket) => {
    const send = (bytes: Uint8Array) => socket.send(bytes);
    const links = new Map<SimulatedDevice, (message: Uint8Array) => void>();
    const timer = setInterval(() => devices[0] && send(keepAlive(devices[0])), KEEP_ALIVE_INTERVAL);
    socket.on('close', () => clearInterval(timer));
    socket.on('message', (data) => {
      const message = bytesOfMessage(data);
      const device = devices.find((device) => isFor(device, message));
      if (!device) return;
      const receive = links.get(device) ?? device.link('relay', send);
      links.set(device, receive);
      receive(message);
    });
  });
  const port = await listen(server);
  return {
    port,
    stop: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
        sockets.clients.forEach((socket) => socket.terminate());
      }),
  };
}
