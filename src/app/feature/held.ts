import { Directive, ElementRef, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import {
  debounceTime,
  defer,
  distinctUntilChanged,
  exhaustMap,
  filter,
  finalize,
  fromEvent,
  map,
  merge,
  mergeMap,
  type Observable,
  of,
  startWith,
  take,
  takeUntil,
} from 'rxjs';
import { SHOWN } from '@app/navigation/shown';
import { DeviceTasks } from './device-tasks';
import type { HeldCommand } from './held-command';

type Control = HTMLElement & { disabled?: boolean; checked?: boolean };

/** The presses of a control, each as what ends it. */
type Presses = Observable<Observable<unknown>>;

/**
 * Runs a command while its button is pressed, or its toggle on: `<ion-button writePermissionRequired [held]="dose">`. However the
 * hand leaves it, the device stops; so it does when another page or tab covers the control.
 */
@Directive({ selector: '[held]', exportAs: 'held', host: { '[class.runs]': 'runs()' } })
export class Held {
  /** Asked at each press: a row may show another pump by the time of the release. */
  readonly held = input.required<() => HeldCommand>();
  /** Once this no longer holds, the control lets go by itself. */
  readonly heldWhile = input(true);
  /** Milliseconds for which a finger has to rest on the button first: in a list it may be about to scroll. */
  readonly heldAfter = input(0);
  readonly runs = signal(false);

  constructor() {
    const control = inject<ElementRef<Control>>(ElementRef).nativeElement;
    const isToggle = control.localName === 'ion-toggle';
    const tasks = inject(DeviceTasks);
    const covered = toObservable(inject(SHOWN)).pipe(filter((isShown) => !isShown));
    const forbidden = toObservable(this.heldWhile).pipe(filter((mayRun) => !mayRun));
    const run = defer(() => {
      this.runs.set(true);
      return tasks.holding(this.held()());
    });
    const ended = () => {
      this.runs.set(false);
      if (isToggle) control.checked = false;
    };
    const presses = isToggle ? switchings(control) : merge(fingers(control, this.heldAfter, this.runs), keys(control));
    presses
      .pipe(
        filter(() => !control.disabled),
        exhaustMap((released) => run.pipe(takeUntil(merge(released, covered, forbidden)), finalize(ended))),
        takeUntilDestroyed(),
      )
      .subscribe();
  }
}

function switchings(toggle: Control): Presses {
  const changes = fromEvent(toggle, 'ionChange');
  return changes.pipe(
    filter(() => !!toggle.checked),
    map(() => changes),
  );
}

/** Pixels by which a finger moves that rests. */
const TREMBLING = 8;

/** The finger may leave the button and even the window; the browser may take it away for a gesture of its own. */
function fingers(button: Control, rest: () => number, runs: () => boolean): Presses {
  // Otherwise a long press selects or scrolls, and the phone takes the finger away.
  const isOurs: Record<string, () => boolean> = {
    touchstart: () => !rest(),
    touchmove: runs,
    contextmenu: () => true,
  };
  for (const [gesture, isPrevented] of Object.entries(isOurs)) {
    button.addEventListener(gesture, (event) => isPrevented() && event.preventDefault(), { passive: false });
  }
  return fromEvent<PointerEvent>(button, 'pointerdown').pipe(
    filter((press) => press.button === 0),
    mergeMap((press) => {
      button.setPointerCapture(press.pointerId);
      const heard = (...events: string[]) =>
        merge(...events.map((event) => fromEvent<PointerEvent>(window, event, { capture: true }))).pipe(
          filter(({ pointerId }) => pointerId === press.pointerId),
        );
      const released = heard('pointerup', 'pointercancel', 'lostpointercapture');
      if (!rest() || press.pointerType === 'mouse') return of(released);
      return heard('pointermove').pipe(
        startWith(press),
        distinctUntilChanged(
          (from, to) => Math.hypot(to.clientX - from.clientX, to.clientY - from.clientY) < TREMBLING,
        ),
        debounceTime(rest()),
        take(1),
        map(() => released),
        takeUntil(released),
      );
    }),
  );
}

/** A key that is let go in another window tells nobody. */
const keys = (button: Control): Presses =>
  fromEvent<KeyboardEvent>(button, 'keydown').pipe(
    filter(({ key, repeat }) => !repeat && (key === ' ' || key === 'Enter')),
    map(({ key }) => {
      const isSame = (event: KeyboardEvent) => event.key === key;
      const released = fromEvent<KeyboardEvent>(window, 'keyup', { capture: true }).pipe(filter(isSame));
      return merge(released, fromEvent(button, 'blur'), fromEvent(window, 'blur'));
    }),
  );
