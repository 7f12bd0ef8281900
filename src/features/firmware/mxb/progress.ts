import { Observable } from 'rxjs';

/** How far a part of something longer has come, in percent. */
export interface Progress {
  readonly state: string;
  readonly progress: number;
}

/** Runs a task that tells of its progress. Whoever stops listening hears nothing more of it. */
export const withProgress = (
  task: (told: (state: string, progress: number) => void) => Promise<unknown>,
): Observable<Progress> =>
  new Observable((subscriber) => {
    task((state, progress) => subscriber.next({ state, progress })).then(
      () => subscriber.complete(),
      (error) => subscriber.error(error),
    );
  });
