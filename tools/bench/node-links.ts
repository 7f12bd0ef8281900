import type { Link, OpenLink } from '@core/link/open-link';
import { createConnection } from 'node:net';
import { Observable, Subject } from 'rxjs';
import { WebSocket } from 'ws';

/** Opens links from Node to a server on this machine. */
export const openLink: OpenLink = (address) =>
  new Observable<Link>((opened) => {
    const received = new Subject<Uint8Array>();
    const next = (data: Buffer) => received.next(new Uint8Array(data));
    const failed = (error: unknown) => opened.error(error);
    if (address.kind === 'tcp') {
      const socket = createConnection({ host: address.host, port: address.port, noDelay: true });
      socket.on('connect', () => opened.next({ received, send: (data) => socket.write(data) }));
      socket.on('data', next).on('error', failed);
      return () => socket.destroy();
    }
    const socket = new WebSocket(address.url, { perMessageDeflate: false });
    socket.on('open', () => opened.next({ received, send: (data) => socket.send(data) }));
    socket.on('message', next).on('error', failed);
    return () => socket.terminate();
  });
