import { Directive, ElementRef, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer, exhaustMap, filter, finalize, fromEvent, map, merge, type Observable, takeUntil } from 'rxjs';
import { DeviceTasks } from './device-tasks';
import type { HeldCommand } from './held-command';

/**
 * For a button that runs a command while it is pressed: `<ion-button writePermissionRequired [held]="dose">`. However the hand
 * leaves it, the device stops. What it runs is asked at the press, so that a row which shows another pump by then stops the
 * right one.
 */
@Directive({
  selector: '[held]',
  host: {
    '[class.runs]': 'runs()',
    // Otherwise a long press selects or scrolls, and the phone takes the finger away.
    '(touchstart)': '$event.preventDefault()',
    '(contextmenu)': '$event.preventDefault()',
  },
})
export class HeldButton {
  readonly held = input.required<() => HeldCommand>();
  protected readonly runs = signal(false);

  constructor() {
    const button = inject<ElementRef<HTMLElement & { disabled?: boolean }>>(ElementRef).nativeElement;
    const tasks = inject(DeviceTasks);
    const run = defer(() => {
      this.runs.set(true);
      return tasks.holding(this.held()());
    }).pipe(finalize(() => this.runs.set(false)));
    merge(fingers(button), keys(button))
      .pipe(
        filter(() => !button.disabled),
        exhaustMap((released) => run.pipe(takeUntil(released))),
        takeUntilDestroyed(),
      )
      .subscribe();
  }
}

/** Each press of a button, as what ends it. */
type Presses = Observable<Observable<unknown>>;

/** The finger may leave the button and even the window; the browser may take it away for a gesture of its own. */
const fingers = (button: HTMLElement): Presses =>
  fromEvent<PointerEvent>(button, 'pointerdown').pipe(
    filter((press) => press.button === 0),
    map(({ pointerId }) => {
      button.setPointerCapture(pointerId);
      const ends = ['pointerup', 'pointercancel', 'lostpointercapture'];
      const isSame = (event: PointerEvent) => event.pointerId === pointerId;
      return merge(...ends.map((end) => fromEvent<PointerEvent>(window, end, { capture: true }))).pipe(filter(isSame));
    }),
  );

/** A key that is let go in another window tells nobody. */
const keys = (button: HTMLElement): Presses =>
  fromEvent<KeyboardEvent>(button, 'keydown').pipe(
    filter(({ key, repeat }) => !repeat && (key === ' ' || key === 'Enter')),
    map(({ key }) => {
      const isSame = (event: KeyboardEvent) => event.key === key;
      return merge(
        fromEvent<KeyboardEvent>(window, 'keyup', { capture: true }).pipe(filter(isSame)),
        fromEvent(button, 'blur'),
        fromEvent(window, 'blur'),
      );
    }),
  );
