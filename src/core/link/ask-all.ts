import { Observable } from 'rxjs';
import { TimeoutError } from './errors';
import type { Request } from './request';
import type { Scheduler } from './scheduler';

/** A timer that is so many milliseconds late tells that the phone has slept. */
const LONGEST_DELAY = 5000;

/** Asks for one thing. `ended` takes the result; what is known already needs no request. */
export type Ask<Item, Result> = (item: Item, ended: (result: Result) => void) => Request | undefined;

/**
 * Asks for all when subscribed and answers once, in their order. Fails when so many milliseconds have brought no answer, which
 * count from the first try: on a slow link much may have to wait for its turn. While the phone sleeps they count for what is
 * written, since that may be wrong by the time it wakes up. Whoever stops listening takes back what is still open.
 */
export function askAll<Item, Result>(
  scheduler: Scheduler,
  items: readonly Item[],
  ask: Ask<Item, Result>,
  longestSilence: number,
): Observable<Result[]> {
  return new Observable((subscriber) => {
    const results: Result[] = [];
    const open = new Set<Request>();
    let missing = items.length;
    let heard = Date.now();
    let due = Infinity;
    let timer: ReturnType<typeof setTimeout> | undefined;

    const finish = () => {
      subscriber.next(results);
      subscriber.complete();
    };
    const watch = () => {
      clearTimeout(timer);
      const now = Date.now();
      const isStillWanted = [...open].every(({ write }) => !write);
      if (isStillWanted && now - due > LONGEST_DELAY) heard = now;
      const tries = Array.from(open, ({ triedAt }) => triedAt ?? scheduler.heardAt);
      due = Math.max(heard, ...tries) + longestSilence;
      if (due <= now) subscriber.error(new TimeoutError());
      else if (due < Infinity) timer = setTimeout(watch, due - now);
    };
    const take = (item: Item, i: number) => {
      const request = ask(item, (result) => {
        if (request) open.delete(request);
        results[i] = result;
        heard = Date.now();
        if (!--missing) finish();
      });
      if (!request) return;
      request.looked = watch;
      open.add(request);
      scheduler.add(request);
    };

    if (!missing) return finish();
    items.forEach(take);
    watch();
    return () => {
      clearTimeout(timer);
      for (const request of open) scheduler.takeBack(request);
    };
  });
}
