import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { Alerts } from '@app/services/alerts';
import { OverlaysProvider } from '@app/services/overlays';
import { NotSavedError, PerhapsTakenError } from '@core/link/errors';
import { of, Subject, throwError } from 'rxjs';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { type ActionTexts, DeviceTasks } from './device-tasks';

const TEXTS: ActionTexts = { question: 'ASK.MESSAGE', loading: 'ACTING', done: 'DONE', failed: 'FAILED.MESSAGE' };

/** What people see, in order. */
let seen: string[];
let tasks: DeviceTasks;
let says: 'yes' | 'no';

beforeEach(() => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  [seen, says] = [[], 'yes'];
  const show = (text: string) => void seen.push(text);
  const present = ({ text = '' } = {}) => {
    show(text);
    return () => show('over');
  };
  const alerts = {
    ask: async (text: string) => (show(text), says === 'yes'),
    open: ({ text }: { text: string }) => {
      show(text);
      return { answer: new Promise(() => undefined), close: () => show('closed') };
    },
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: Alerts, useValue: alerts },
      { provide: OverlaysProvider, useValue: { loadingMessage: { present }, toast: show, errorToast: show } },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
    ],
  });
  tasks = TestBed.inject(DeviceTasks);
});

const wait = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

it('asks before an action, which goes on to its end when its page is left, and is over when its effect shows', async () => {
  const answer = new Subject<void>();
  let isSeen = false;
  const page = answer.pipe(tasks.acting(TEXTS, () => isSeen)).subscribe();
  await wait(0);
  page.unsubscribe();
  answer.next();
  await wait(1);
  expect(seen).toEqual(['ASK.MESSAGE', 'ACTING']);
  isSeen = true;
  answer.complete();
  await wait(1);
  expect(seen.slice(2)).toEqual(['DONE', 'over']);

  says = 'no';
  answer.pipe(tasks.acting(TEXTS)).subscribe();
  await wait(1);
  expect(seen.slice(4)).toEqual(['ASK.MESSAGE']);
});

it.each([
  [new NotSavedError(), 'FAILED.MESSAGE'],
  [new PerhapsTakenError(1), 'SHARED.PERHAPS_STARTED.MESSAGE'],
])('tells a refusal from an answer that was lost: %s', (error, message) => {
  const { failed } = TEXTS;
  throwError(() => error)
    .pipe(tasks.acting({ failed }))
    .subscribe();
  expect(seen).toEqual(['', message, 'over']);
});

it('is in doubt of each action until the device has answered', () => {
  const overlays = TestBed.inject(OverlaysProvider);
  const [start, stop] = [new Subject<void>(), new Subject<void>()];
  start.pipe(tasks.acting({}, () => false)).subscribe();
  expect(overlays.doubt).toBe('SHARED.PERHAPS_STARTED.MESSAGE');
  stop.pipe(tasks.acting({ stops: true })).subscribe();
  start.next();
  expect(overlays.doubt).toBe('SHARED.PERHAPS_RUNNING.MESSAGE');
  stop.complete();
  expect(overlays.doubt).toBeUndefined();
});

it('tells of a pump that is not known to stand still, and when it does', async () => {
  const stop = new Subject<void>();
  const held = tasks.holding({ run: of(true), every: 500, stop }).subscribe();
  await wait(1);
  held.unsubscribe();
  await wait(2.9);
  expect(seen).toEqual([]);
  await wait(0.1);
  expect(seen).toEqual(['SHARED.PERHAPS_RUNNING.MESSAGE']);
  stop.next();
  expect(seen.slice(1)).toEqual(['closed', 'SHARED.STOPPED']);
});

it('leaves no doubt of what never began', () => {
  const refusal = throwError(() => new NotSavedError());
  tasks.holding({ run: refusal, every: 500, stop: refusal }).subscribe();
  vi.advanceTimersByTime(5000);
  expect(seen).toEqual(['SHARED.NOT_DONE.MESSAGE']);
});

it('makes way with the first record of a list', () => {
  const records = new Subject<number>();
  records.pipe(tasks.reading()).subscribe();
  records.next(1);
  expect(seen).toEqual(['', 'over']);
});
