/*
 * Draws a section for each feeder it is given, with heading, state and a button to feed, and
 * exports the entry that offers this view as a tile. The view loads nothing itself: it shows what
 * arrives in `records`, while the entry's source names `feedersOf` for the resources. The resource
 * index keys the loop, ties section to heading and goes to the feed button; a feeder without a
 * description gets it plus one as its number, so index 0 reads as 1.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Tile } from '@app/feature/tile-kind';
import { FeedButton } from '../feed-button';
import type { FeederPara } from '../feeder-codes';
import { FeederState, hasLightBarrier } from '../feeder-state';
import { feedersOf } from '../feeder.provider';

/** How full the feeders are, each with a button to feed. */
@Component({
  selector: 'app-feeders-tile',
  imports: [FeedButton, FeederState, TranslatePipe],
  template: `
    @for (feeder of records(); track feeder.resourceIndex) {
      <section [attr.aria-labelledby]="'feeder-' + feeder.resourceIndex">
        <h3 [id]="'feeder-' + feeder.resourceIndex">
          {{ feeder.description || ('FEEDING.FEEDER.FEEDER' | translate) + ' ' + (feeder.resourceIndex + 1) }}
        </h3>
        <app-feeder-state [feeder]="feeder" />
        <app-feed-button [index]="feeder.resourceIndex" />
      </section>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(9rem, 100%), 1fr));
      gap: 4px var(--app-pad);
      padding: 0 var(--app-pad) 4px;
    }
    /* One alone has room for its button beside it. */
    section:only-child {
      display: grid;
      grid-column: 1 / -1;
      grid-template-columns: inherit;
      align-items: end;
      column-gap: inherit;
    }
    h3 {
      grid-column: 1 / -1;
      margin: 0;
      font-size: var(--app-text-m);
      font-weight: 600;
      overflow-wrap: anywhere;
    }
  `,
})
export class FeedersTile {
  readonly records = input<readonly FeederPara[]>([]);
}

export const feedersTile: Tile<FeederPara> = {
  view: FeedersTile,
  source: {
    group: 2,
    resources: feedersOf,
    noun: 'FEEDING.FEEDER.FEEDER',
    // The barrier's alarm counts only on a device that has a light barrier: without one,
    // `IsIRBarrierAlarm` alone gives false. `IsAlarm` counts on each device. The `!!` makes a
    // missing field a plain false.
    isInAlarm: ({ IsAlarm, IsIRBarrierAlarm }, device) => !!IsAlarm || (!!IsIRBarrierAlarm && hasLightBarrier(device)),
    item: ({ description }) => ({ subName: description, visible: true }),
  },
};
