import type { Link } from '@core/link/open-link';
import { DataEncoding, TcpSocket, type TcpSocketPlugin } from 'capacitor-tcp-socket';
import { map, Observable, Subject, switchMap, take } from 'rxjs';
import { bridge } from './development-server';
import { PlatformError } from './platform-error';
import { openWebSocket } from './web-socket-link';

const encoding = DataEncoding.BASE64;
const toBase64 = (bytes: Uint8Array) => btoa(String.fromCharCode(...bytes));
const fromBase64 = (text: string) => Uint8Array.from(atob(text), (character) => character.charCodeAt(0));

/** The last byte of each message on a device's TCP port, and of no other place in it. */
const END_OF_MESSAGE = 4;

/** The shortest time that the plug-in can wait for data, in seconds. */
const READ_LIMIT = 1;

/**
 * A link over the phone's TCP plug-in. On iOS a read that waits holds up every other call to the phone, so it reads only
 * while an answer is due.
 */
export const openTcp = (host: string, port: number, plugin: TcpSocketPlugin = TcpSocket): Observable<Link> =>
  new Observable((opened) => {
    const received = new Subject<Uint8Array>();
    let left = false;
    let reading = false;
    let due = 0;
    let answered = false;
    let sent = Promise.resolve();

    const fail = (cause: unknown) => {
      const error = new PlatformError('failed', `${host}:${port}: ${cause instanceof Error ? cause.message : cause}`);
      received.error(error);
      opened.error(error);
    };

    const readAnswers = async (client: number) => {
      reading = true;
      while (due > 0 && !left) {
        const started = Date.now();
        const { result } = await plugin.read({ client, expectLen: 512, timeout: READ_LIMIT, encoding });
        if (left) return;
        if (result) {
          const chunk = fromBase64(result);
          const ends = chunk.filter((byte) => byte === END_OF_MESSAGE).length;
          due = Math.max(0, due - ends);
          answered ||= ends > 0;
          received.next(chunk);
        } else if (Date.now() - started < READ_LIMIT * 900) {
          // Without data a read ends early only when the device has closed the connection.
          throw new Error('closed by the device');
        } else if (answered) {
          // The newest request has its answer: those of older ones are lost.
          due = 0;
        }
      }
      reading = false;
    };

    const send = async (client: number, data: Uint8Array | string) => {
      const bytes = typeof data === 'string' ? new TextEncoder().encode(data) : data;
      // The plug-in writes each message in a thread of its own: one that starts later may be the first to arrive.
      sent = sent.then(() => plugin.send({ client, data: toBase64(bytes), encoding }));
      await sent;
      due++;
      answered = false;
      if (!reading) await readAnswers(client);
    };

    const connected = plugin.connect({ ipAddress: host, port });
    connected
      .then(({ client }) => {
        if (!left) opened.next({ received, send: (data) => void (left || send(client, data).catch(fail)) });
      })
      .catch(fail);

    return () => {
      left = true;
      received.complete();
      // Also closes a connection that opens only now.
      connected
        .then(({ client }) => sent.catch(() => undefined).then(() => plugin.disconnect({ client })))
        .catch(() => undefined);
    };
  });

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
