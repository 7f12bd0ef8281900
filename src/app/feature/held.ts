import { Directive, ElementRef, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { defer, exhaustMap, filter, finalize, fromEvent, map, merge, type Observable, takeUntil } from 'rxjs';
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
    const presses = isToggle ? switchings(control) : merge(fingers(control), keys(control));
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

/** The finger may leave the button and even the window; the browser may take it away for a gesture of its own. */
function fingers(button: Control): Presses {
  // Otherwise a long press selects or scrolls, and the phone takes the finger away.
  for (const gesture of ['touchstart', 'contextmenu']) {
    button.addEventListener(gesture, (event) => event.preventDefault(), { passive: false });
  }
  return fromEvent<PointerEvent>(button, 'pointerdown').pipe(
    filter((press) => press.button === 0),
    map(({ pointerId }) => {
      button.setPointerCapture(pointerId);
      const ends = ['pointerup', 'pointercancel', 'lostpointercapture'];
      const isSame = (event: PointerEvent) => event.pointerId === pointerId;
      return merge(...ends.map((end) => fromEvent<PointerEvent>(window, end, { capture: true }))).pipe(filter(isSame));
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
