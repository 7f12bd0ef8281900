import { booleanAttribute, Component, computed, input, output, type Signal } from '@angular/core';
import type { SegmentCustomEvent } from '@ionic/angular';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonSegment } from '@ionic/angular/ion-segment';
import { TranslatePipe } from '@ngx-translate/core';
import type { TileManuMode } from './tile-kind';

/** A manual mode in which each thing has a control of its own, a moment after it has begun. */
export interface SwitchingMode extends TileManuMode {
  /** The controls take choices. */
  readonly switchesActivated: Signal<boolean>;
}

let rows = 0;

/**
 * Something that runs or rests, in a list or on the board: what it does, and in manual mode the means to change that. Further
 * lines on it stand inside. `--row-inset` keeps it off the edges of its group.
 */
@Component({
  selector: 'app-state-row',
  imports: [IonIcon, IonSegment, IonSegmentButton, TranslatePipe],
  templateUrl: './state-row.html',
  styleUrl: './state-row.css',
})
export class StateRow<Choice extends 'on' | 'auto' | 'off'> {
  readonly name = input.required<string>();
  readonly description = input('');
  readonly mode = input.required<SwitchingMode>();
  readonly choices = input.required<readonly Choice[]>();
  /** What the control shows; nothing while that isn't known. */
  readonly state = input.required<Choice | undefined>();
  readonly isRunning = input.required<boolean | null>();
  /** The device has yet to take the choice. */
  readonly isWaiting = input(false);
  /** Shows that a tap opens a page of its own. */
  readonly chevron = input(false, { transform: booleanAttribute });
  readonly disabled = input(false);
  readonly details = output();
  /** The control has moved by itself: a choice that doesn't count has to be put back. */
  readonly chosen = output<SegmentCustomEvent>();

  /** The button of the row is described by its state, which stands beside it. */
  protected readonly stateId = `state-${rows++}`;
  /** The control takes no choice yet; a tap meant for it must not open the page instead, which ends the mode. */
  protected readonly isStarting = computed(() => this.mode().enabled() && !this.mode().switchesActivated());
  protected readonly running = computed(() => {
    const isRunning = this.isRunning();
    return isRunning === null ? '---' : `SHARED.SWITCH_STATE.${isRunning ? 'ON' : 'OFF'}`;
  });
  protected readonly textOf = (choice: Choice): string => `SHARED.SWITCH_STATE.${choice.toUpperCase()}`;
}
