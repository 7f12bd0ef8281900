import { PerhapsTakenError } from '@core/link/errors';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import type { QuarvDevice } from '@core/model/quarv-device';
import {
  catchError,
  defer,
  filter,
  first,
  interval,
  map,
  merge,
  type Observable,
  of,
  retry,
  skipWhile,
  switchMap,
  throwError,
  timer,
} from 'rxjs';
import type { NetworkKind } from './network-codes';

/** After so many milliseconds without an answer to anything the device has left its network. */
const SILENCE = 5000;
/** A command that the device didn't get is sent again. */
const MORE_TRIES = 2;

/**
 * Lets the device join its networks anew. That cuts the link on which it would acknowledge the command, so that its silence says
 * as much.
 */
export const restartNetwork = (device: QuarvDevice, { code, data }: NetworkKind['apply']): Observable<true> =>
  defer(() => {
    // Until then the link may still be cut.
    const end = new Date(Date.now() + SILENCE);
    const command = device
      .command(codeOfParameter(device.family, code), data)
      .pipe(catchError((error) => timer(isLost(error) ? end : 0).pipe(switchMap(() => throwError(() => error)))));
    return merge(hasLeft(device), command).pipe(first());
  }).pipe(retry({ count: MORE_TRIES, delay: (error) => (isLost(error) ? of(true) : throwError(() => error)) }));

const isLost = (error: unknown): boolean => error instanceof PerhapsTakenError;

/** Emits once the link is cut, or the device silent. Before it is open nothing has been sent. */
function hasLeft({ socket }: QuarvDevice): Observable<true> {
  const start = Date.now();
  const isSilent = () => Date.now() - Math.max(start, socket.scheduler.heardAt) >= SILENCE;
  return socket.connectionStatus$.pipe(
    skipWhile((isOpen) => !isOpen),
    switchMap((isOpen) => (isOpen ? interval(250).pipe(filter(isSilent)) : of(true))),
    map(() => true),
  );
}
