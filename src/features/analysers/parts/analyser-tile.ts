import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import type { AnalyserPara, AnalyserValue, Status } from '../analyser-model';
import { AnalyserGauge } from './analyser-gauge';
import { AnalyserStatus } from './analyser-status';

/** An analyser on the board: how it is, and a gauge for each value. */
@Component({
  selector: 'app-analyser-tile',
  imports: [AnalyserGauge, AnalyserStatus, LocaleDateFormatPipe, TranslatePipe],
  template: `
    <dl>
      <div>
        <dt>{{ 'WARDEN.GENERAL.STATUS' | translate }}</dt>
        <dd><app-analyser-status [status]="status()" /></dd>
      </div>
      <div>
        <dt>{{ 'WARDEN.GENERAL.LAST_MEASUREMENT' | translate }}</dt>
        <dd>
          @if (analyser().lastMeasTime; as time) {
            {{ time | localeDateFormat: 'L' }} {{ time | localeDateFormat: 'LT' }}
          } @else {
            ---
          }
        </dd>
      </div>
    </dl>
    @for (value of values(); track value.name) {
      <button type="button" (click)="open.emit()">
        <span class="spoken">{{ value.name | translate }}</span>
        <app-analyser-gauge [measured]="value" [label]="value.name" />
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      flex: 1 0 auto;
      grid-template-columns: repeat(2, minmax(0, 1fr));
      align-content: space-evenly;
      align-items: center;
      justify-items: center;
      row-gap: var(--app-gap);
      --gauge-room: 50cqi;
    }
    dl {
      grid-column: 1 / -1;
      justify-self: stretch;
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: 4px var(--app-gap);
      margin: 0;
      padding: 0 var(--app-pad);
      font-size: var(--app-text-m);
      line-height: 1.2;
      hyphens: auto;
    }
    /* Beside a single gauge. */
    :host(.beside) dl {
      grid-column: auto;
      grid-template-columns: none;
    }
    /* All in one row, unless a phone leaves only two of the tile's four columns. */
    @container (width >= 600px) {
      :host(.wide) {
        grid-template-columns: repeat(6, 1fr);
        --gauge-room: 16cqi;
      }
      :host(.wide) dl {
        grid-column: auto;
        grid-template-columns: none;
      }
    }
    dt {
      color: var(--app-soft);
      font-size: var(--app-text-s);
    }
    dd {
      margin: 0;
      overflow-wrap: anywhere;
    }
    button {
      position: relative;
      padding: 0;
      background: none;
      color: inherit;
    }
  `,
  host: { '[class.beside]': 'values().length === 1', '[class.wide]': 'columns() > 2' },
})
export class AnalyserTile {
  readonly analyser = input.required<AnalyserPara>();
  readonly status = input.required<Status | undefined>();
  readonly values = input.required<readonly AnalyserValue[]>();
  readonly columns = input(2);
  readonly open = output();
}
