/*
 * Draws a countdown row for each feed pause, and exports the entry that offers this view as a
 * tile. The records bring name and duration, while what is running comes from `runningPausesOf`,
 * and a row finds its own by the resource index.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CountdownRow } from '@app/feature/countdown-row';
import type { Tile } from '@app/feature/tile-kind';
import { DEVICE } from '@app/services/current-device';
import type { FeedpausePara } from '../feedpause-codes';
import { feedPausesOf, runningPausesOf } from '../feedpause.provider';

/** The feed pauses, each a button. */
@Component({
  selector: 'app-feedpauses-tile',
  imports: [CountdownRow, TranslatePipe],
  template: `
    @for (pause of records(); track pause.resourceIndex) {
      <app-countdown-row
        [of]="running"
        [index]="pause.resourceIndex"
        [name]="
          pause.description || ('FEEDING.FEEDPAUSE.BTN_DESCRIPTION' | translate) + ' ' + (pause.resourceIndex + 1)
        "
        [minutes]="pause.duration"
      />
    }
  `,
  host: { class: 'tile-buttons' },
})
export class FeedPausesTile {
  readonly records = input<readonly FeedpausePara[]>([]);
  /**
   * One object serves all rows. `inject` works here because field initializers run while Angular
   * creates the component.
   */
  protected readonly running = runningPausesOf(inject(DEVICE));
}

export const feedPausesTile: Tile<FeedpausePara> = {
  view: FeedPausesTile,
  source: {
    group: 2,
    resources: feedPausesOf,
    noun: 'FEEDING.FEEDPAUSE.BTN_DESCRIPTION',
    // A pause with a duration of 0, or none, is hidden; one of 10 is visible.
    item: ({ description, duration }) => ({ subName: description, visible: !!duration }),
  },
};
