import { TestBed } from '@angular/core/testing';
import { NEVER, type Observable, of, Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { type SlideDirection, type SlideStep, SlidesProvider } from './slides.provider';

type Step = SlideStep<number>;

/** Steps 0 to 4, each followed by the next one unless told otherwise. Notes which are entered, and which way. */
function wizard(changes: Partial<Record<number, Partial<Step>>> = {}) {
  const entered: [ID: number, direction: SlideDirection][] = [];
  const steps = [0, 1, 2, 3, 4].map((ID) => ({
    ID,
    NextStepID: ID + 1,
    ...changes[ID],
    onEnter: (direction: SlideDirection) => {
      entered.push([ID, direction]);
      return changes[ID]?.onEnter?.(direction);
    },
  }));
  const [first, ...others] = steps;
  const slides = TestBed.runInInjectionContext(() => new SlidesProvider<number>([first!, ...others]));
  const walk = (...path: ('next' | 'back')[]) => {
    for (const way of path)
      if (way === 'next') slides.nextStep();
      else slides.previousStep();
    return slides.currentStep().ID;
  };
  return { slides, entered, walk };
}

it.each<[what: string, changes: Parameters<typeof wizard>[0], back: number[]]>([
  ['one by one', {}, [2, 1, 0, 0]],
  ['over a step that only worked', { 3: { goBackSkipCount: () => 1 } }, [1, 0, 0]],
  ['no further than to the first one', { 3: { goBackSkipCount: () => 9 } }, [0, 0]],
  ['to the step that is named, also the first one', { 3: { goBackStepId: () => 0 } }, [0, 0]],
  ['not at all to a step behind or unknown', { 3: { goBackStepId: () => 4 }, 2: { goBackStepId: () => 7 } }, [3, 3]],
  ['not at all when it is not allowed', { 3: { canGoBack: () => false } }, [3]],
])('goes back %s', (_, changes, back) => {
  const { walk } = wizard(changes);
  expect(walk('next', 'next', 'next')).toBe(3);
  expect(back.map(() => walk('back'))).toEqual(back);
});

it('goes back to a step that was passed over, and from there to those before it', () => {
  const { slides, entered, walk } = wizard({ 0: { NextStepID: 3 } });
  walk('next');
  slides.slideTo(2);
  expect(entered).toEqual([
    [3, 0],
    [2, 1],
  ]);
  expect(walk('back')).toBe(0);
});

it('moves once for two taps, and not at all when people have gone on meanwhile', () => {
  const answers: Subject<number>[] = [];
  const onNext = vi.fn((): Observable<number> => {
    const answer = new Subject<number>();
    answers.push(answer);
    return answer;
  });
  const { entered, walk } = wizard({ 1: { onNext } });
  walk('next', 'next', 'next');
  expect(onNext).toHaveBeenCalledTimes(1);
  walk('back', 'next', 'next');
  answers[0]!.next(2);
  expect(entered.map(([ID]) => ID)).toEqual([1, 0, 1]);
  answers[1]!.next(2);
  answers[1]!.next(3);
  expect(entered.map(([ID]) => ID)).toEqual([1, 0, 1, 2]);
});

it('ends what a step does when it is left, by its own entry too, and with the wizard', async () => {
  const ended: number[] = [];
  const work = (ID: number) => ({ onEnter: () => () => void ended.push(ID) });
  const { slides, walk } = wizard({
    0: work(0),
    1: {
      onEnter: () => {
        slides.slideTo(2);
        return () => void ended.push(1);
      },
    },
    2: work(2),
  });
  await Promise.resolve();
  expect(walk('next')).toBe(2);
  expect(ended).toEqual([0, 1]);
  TestBed.resetTestingModule();
  expect(ended).toEqual([0, 1, 2]);
});

it('stays where a step is invalid, has no successor or names none of the steps', () => {
  expect(wizard({ 0: { isValid: () => false } }).walk('next')).toBe(0);
  expect(wizard({ 0: { NextStepID: -1 } }).walk('next')).toBe(0);
  expect(wizard({ 0: { onNext: () => of(-1) } }).walk('next')).toBe(0);
  expect(wizard({ 0: { onNext: () => NEVER } }).walk('next')).toBe(0);
});
