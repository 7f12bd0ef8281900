import type { Link } from '@core/link/open-link';
import { Observable, Subject } from 'rxjs';
import { PlatformError } from './platform-error';

/** A link over a WebSocket, binary both ways; what arrives as text is handed on as its UTF-8 bytes. */
export const openWebSocket = (url: string): Observable<Link> =>
  new Observable((opened) => {
    const socket = new WebSocket(url);
    const received = new Subject<Uint8Array>();
    socket.binaryType = 'arraybuffer';
    socket.onopen = () =>
      opened.next({
        received,
        send: (data) => {
          if (socket.readyState === WebSocket.OPEN) socket.send(data as Uint8Array<ArrayBuffer> | string);
        },
      });
    socket.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) =>
      received.next(typeof data === 'string' ? new TextEncoder().encode(data) : new Uint8Array(data));
    // Also follows every error event, which tells nothing by itself.
    socket.onclose = ({ code, reason }) => {
      const error = new PlatformError('failed', `${url} closed: ${reason || code}`);
      received.error(error);
      opened.error(error);
    };
    return () => {
      socket.onopen = socket.onmessage = socket.onclose = null;
      socket.close();
      received.complete();
    };
  });
