import { NotSavedError, PerhapsTakenError } from '@core/link/errors';
import { identity, Observable, Subject } from 'rxjs';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { Countdowns, type TimedActivity, type Told } from './countdowns';

beforeEach(() => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
});

const seconds = (count: number) => vi.advanceTimersByTime(count * 1000);

/** Countdowns whose device is played by the test: it answers each command, and tells what runs. */
function countdowns(activity: Partial<TimedActivity> = {}) {
  const told = new Subject<readonly [number, Told]>();
  const answers: Subject<true>[] = [];
  const command = () =>
    new Observable<true>((subscriber) => answers[answers.push(new Subject()) - 1]!.subscribe(subscriber));
  const device = { untilDestroyed: () => identity };
  const kind = { name: 'feedpause', unit: 'seconds', texts: { start: {}, stop: {} } } as const;
  const all = new Countdowns(device, { ...kind, start: command, stop: command, follow: () => told, ...activity });
  all.live.subscribe();
  return {
    all,
    tap: (what: 'start' | 'stop', minutes?: number) => all[what](0, minutes).subscribe({ error: () => undefined }),
    /** To the last command: that it is done, or why it isn't. */
    answer: (error?: Error) => (error ? answers.at(-1)!.error(error) : answers.at(-1)!.next(true)),
    tell: (active?: boolean, remainingTime?: number | null) => told.next([0, { active, remainingTime }]),
    get shown() {
      const left = all.timeLeft(0);
      return all.isActive(0) ? (left === undefined ? 'runs' : left / 1000) : 'idle';
    },
    /** The last command is still being sent. */
    get isAsked() {
      return answers.at(-1)!.observed;
    },
    get commands() {
      return answers.length;
    },
  };
}

it('shows a choice at once, and until the device tells the same', () => {
  const pause = countdowns();
  pause.tap('start', 10);
  pause.tap('start', 10);
  pause.tell(false);
  expect([pause.shown, pause.commands]).toEqual([600, 1]);
  seconds(5);
  pause.answer();
  expect(pause.shown).toBe(600);
  seconds(2);
  pause.tell(false);
  expect(pause.shown).toBe(598);
  pause.tell(true);
  pause.tell(false);
  expect(pause.shown).toBe('idle');
});

it('knows nothing of what the device has not told yet', () => {
  const pause = countdowns();
  expect(pause.all.isKnown(0)).toBe(false);
  // Firmware that tells of none.
  pause.tell();
  expect([pause.all.isKnown(0), pause.shown]).toEqual([true, 'idle']);
  const running = countdowns();
  running.tell(true, 5);
  expect([running.all.isKnown(0), running.shown]).toEqual([true, 300]);
});

it('gives up a choice that the device does not report', () => {
  const pause = countdowns();
  pause.tap('start', 10);
  pause.answer();
  seconds(3);
  pause.tell(false);
  expect(pause.shown).toBe('idle');
});

it('leaves a refused choice as it was, and a way to stop what has perhaps started', () => {
  const pause = countdowns();
  pause.tap('start', 10);
  pause.answer(new NotSavedError());
  expect(pause.shown).toBe('idle');

  pause.tap('start', 10);
  pause.answer(new PerhapsTakenError(0));
  seconds(60);
  expect(pause.shown).toBe(540);

  pause.tap('stop');
  expect(pause.shown).toBe('idle');
  pause.answer(new NotSavedError());
  expect(pause.shown).toBe(540);
});

it('sends no start again when somebody else may have stopped it by now', () => {
  const pause = countdowns();
  pause.tap('start', 10);
  expect(pause.isAsked).toBe(true);
  seconds(10);
  // It can be stopped until the device tells that it doesn't run.
  expect([pause.isAsked, pause.shown]).toEqual([false, 600]);
});

it('lets only the device end what it tells of', () => {
  const pause = countdowns();
  pause.tap('start', 1);
  pause.answer();
  pause.tell(true);
  seconds(90);
  expect(pause.shown).toBe(0);
  pause.tell();
  expect(pause.shown).toBe(0);
  // Another phone has made it longer.
  pause.tell(true);
  expect(pause.shown).toBe('runs');
  pause.tell(false);
  expect(pause.shown).toBe('idle');
});

it('ends by itself what the device does not tell of', () => {
  const feeding = countdowns({ follow: undefined, stop: undefined });
  feeding.tap('start', 0.5);
  // No second portion, however late the answer is.
  seconds(40);
  feeding.tap('start', 0.5);
  feeding.answer();
  seconds(29);
  expect([feeding.shown, feeding.commands]).toEqual([1, 1]);
  seconds(1);
  expect(feeding.shown).toBe('idle');
});

it('takes the minutes that the device tells, but not their rounding', () => {
  const maintenance = countdowns();
  maintenance.tell(true);
  expect(maintenance.shown).toBe('runs');
  maintenance.tell(true, 30);
  expect(maintenance.shown).toBe(1800);
  seconds(10);
  maintenance.tell(true, 29);
  expect(maintenance.shown).toBe(1790);
  // Another phone has made it longer.
  maintenance.tell(true, 1500);
  expect(maintenance.shown).toBe(90_000);
  // Now only a hand ends it, or the end of a power cut.
  maintenance.tell(true, null);
  expect(maintenance.shown).toBe('runs');
});
