import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import type { Tile } from '@app/feature/tile-kind';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { type Clock, clockOf } from '../general.provider';

/** The device's clock. */
@Component({
  selector: 'app-datetime-tile',
  imports: [IonIcon, LocaleDateFormatPipe],
  template: `
    @for (general of records(); track $index) {
      <p>
        <ion-icon name="calendar-outline" aria-hidden="true" />
        <span class="date">{{ (general.date | localeDateFormat: 'L') || '---' }}</span>
      </p>
      <p>
        <ion-icon name="time-outline" aria-hidden="true" />
        <time class="figure">{{ (general.time | localeDateFormat: 'LT') || '---' }}</time>
      </p>
    }
  `,
  styles: `
    :host {
      display: grid;
      flex: 1 0 auto;
      align-content: center;
      padding: 0 var(--app-pad) var(--app-gap);
    }
    p {
      display: flex;
      align-items: center;
      gap: var(--app-gap);
      margin: 0;
      white-space: nowrap;
    }
    ion-icon {
      flex: none;
      color: var(--app-soft);
      font-size: 1.125rem;
    }
    .date {
      font-size: var(--app-text-l);
      font-variant-numeric: tabular-nums;
    }
    time {
      /* As large as a narrow tile allows, also with AM or PM. */
      font-size: min(var(--app-figure-l), 15cqi);
      line-height: 1.15;
    }
  `,
})
export class DatetimeTile {
  readonly records = input<readonly Clock[]>([]);
}

export const datetimeTile: Tile = { view: DatetimeTile, source: { group: 2, resources: clockOf } };
