import type { IncomingMessage, Server } from 'node:http';
import type { AddressInfo, Server as TcpServer } from 'node:net';
import type { Duplex } from 'node:stream';
import { type RawData, type WebSocket, WebSocketServer } from 'ws';

/** Simulated devices and the development server can be reached from this machine only. */
export const LOOPBACK = '127.0.0.1';

/** Starts a server on a port of the loopback address, on a free one if none is given, and resolves with the port. */
export function listen(server: TcpServer | Server, port = 0): Promise<number> {
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, LOOPBACK, () => resolve((server.address() as AddressInfo).port));
  });
}

/** What a request asks for, as an address of this machine. */
export function urlOf({ url = '/' }: IncomingMessage): URL {
  return new URL(`http://localhost${url}`);
}

const HERE = ['localhost', '127.0.0.1', '[::1]'];

/** Any website that somebody has open could send requests too: only pages of this machine may. */
export function isFromHere({ headers }: IncomingMessage): boolean {
  const { origin, host = '' } = headers;
  const isHere = (url: string) => HERE.includes(URL.parse(url)?.hostname ?? '');
  return isHere(`http://${host}`) && (!origin || isHere(origin)) && headers['sec-fetch-site'] !== 'cross-site';
}

/** Serves WebSockets at one path of an HTTP server. */
export function serveWebSocket(
  server: Server,
  path: string,
  connected: (socket: WebSocket, request: IncomingMessage) => void,
): WebSocketServer {
  const sockets = new WebSocketServer({ noServer: true });
  server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    if (urlOf(request).pathname !== path) return void socket.destroy();
    sockets.handleUpgrade(request, socket, head, (webSocket) => {
      webSocket.on('error', () => webSocket.terminate());
      connected(webSocket, request);
    });
  });
  return sockets;
}

/** A received message as bytes of its own: a Buffer shares its memory with others. */
export function bytesOfMessage(data: RawData): Uint8Array {
  return new Uint8Array(Array.isArray(data) ? Buffer.concat(data) : data);
}
