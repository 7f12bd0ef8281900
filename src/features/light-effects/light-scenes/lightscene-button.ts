import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CountdownRow } from '@app/feature/countdown-row';
import { DEVICE } from '@app/services/current-device';
import type { LightscenePara } from './lightscene-codes';
import { runningSceneOf } from './lightscene.provider';

/** Starts and stops a light scene, and tells how long it still runs. */
@Component({
  selector: 'app-lightscene-button',
  imports: [CountdownRow, TranslatePipe],
  template: `
    <app-countdown-row
      [of]="running"
      [index]="index()"
      [name]="name()"
      [minutes]="minutes()"
      [detail]="fade()"
      [startable]="startable()"
      [text]="name() && ('SHARED.BUTTONS.STOP' | translate)"
    />
  `,
  styles: ':host { display: grid; }',
})
export class LightsceneButton {
  /** As the device has it: with unsaved edits its time would be wrong. */
  readonly scene = input.required<LightscenePara>();
  readonly name = input<string>();
  /** Until the light has got there. */
  readonly fade = input<number | null>(0);
  readonly startable = input(true);

  protected readonly running = runningSceneOf(inject(DEVICE));
  protected readonly index = computed(() => this.scene().resourceIndex);
  /** While it runs, only the device knows how long: it may have been started with another time. */
  protected readonly minutes = computed(() =>
    this.running.isActive(this.index()) ? null : this.scene().duration || null,
  );
}
