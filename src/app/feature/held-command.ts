import { NotSavedError, ReadOnlyError } from '@core/link/errors';
import { catchError, EMPTY, exhaustMap, finalize, type Observable, throwError, timeout, timer } from 'rxjs';

/** What the device does only for as long as somebody holds it, as dosing by hand. Each subscription to its streams sends anew. */
export interface HeldCommand {
  readonly run: Observable<unknown>;
  /** Milliseconds after which `run` is sent again. */
  readonly every: number;
  /** Without it the device stops by itself once `run` is no longer sent. */
  readonly stop?: Observable<unknown>;
  /** Milliseconds: when the device has taken nothing for so long, nobody holds it any more. */
  readonly longestSilence?: number;
}

const LONGEST_SILENCE = 3000;

/** Runs a command for as long as one listens, and emits each time that the device has taken it. Then it stops the device. */
export const hold = ({
  run,
  every,
  stop = EMPTY,
  longestSilence = Math.max(LONGEST_SILENCE, 3 * every),
}: HeldCommand): Observable<unknown> =>
  timer(0, every).pipe(
    // One at a time: a slow device would still work off the others after the release.
    exhaustMap(() => run.pipe(catchError((error: unknown) => (isRefused(error) ? throwError(() => error) : EMPTY)))),
    // One lost answer ends nothing.
    timeout({ each: longestSilence }),
    finalize(() => stop.subscribe({ error: () => undefined })),
  );

/** The device does nothing of it. After any other failure it may: its answer was lost. */
export const isRefused = (error: unknown): boolean => error instanceof NotSavedError || error instanceof ReadOnlyError;
