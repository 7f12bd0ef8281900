import { Capacitor } from '@capacitor/core';
import type { Link } from '@core/link/open-link';
import { map, Observable, Subject, switchMap, take } from 'rxjs';
import { bridge } from './development-server';
import { PlatformError } from './platform-error';
import { connectOnAndroid } from './tcp-android';
import type { Connect } from './tcp-connection';
import { connectOnIPhone } from './tcp-iphone';
import { openWebSocket } from './web-socket-link';

/** A link over a TCP connection of the phone. */
export const openTcpWith =
  (connect: Connect) =>
  (host: string, port: number): Observable<Link> =>
    new Observable((opened) => {
      const received = new Subject<Uint8Array>();
      const connection = connect(host, port, {
        opened: () =>
          opened.next({
            received,
            send: (data) => {
              if (!opened.closed) connection.send(typeof data === 'string' ? new TextEncoder().encode(data) : data);
            },
          }),
        received: (data) => received.next(data),
        ended: (cause) => {
          const reason = cause instanceof Error ? cause.message : cause;
          const error = new PlatformError('failed', `${host}:${port}: ${reason}`);
          received.error(error);
          opened.error(error);
        },
      });
      return () => {
        received.complete();
        connection.close();
      };
    });

export const openTcp = openTcpWith(Capacitor.getPlatform() === 'ios' ? connectOnIPhone() : connectOnAndroid());

/** The same for a browser, through the development server. */
export const openTcpOverBridge = (host: string, port: number): Observable<Link> => {
  const url = bridge(`tcp?host=${encodeURIComponent(host)}&port=${port}`);
  url.protocol = url.protocol.replace('http', 'ws');
  // The first message tells that the connection is open.
  const opening = (link: Link) =>
    link.received.pipe(
      take(1),
      map(() => link),
    );
  return openWebSocket(url.href).pipe(switchMap(opening));
};
