import { Component, inject, input, linkedSignal } from '@angular/core';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonSegment } from '@ionic/angular/ion-segment';
import { TranslatePipe } from '@ngx-translate/core';
import { Modals } from '@app/navigation/modals';
import { SheetBar } from '@app/widgets/sheet-bar';
import type { TileSize } from './dashboard-tile';

const COLUMNS = [1, 2, 4];
const ROWS = [1, 2, 3, 4, 6, 8];

/** Asks how many columns and rows of the board a tile takes. */
@Component({
  selector: 'app-set-tile-size-modal',
  imports: [IonSegment, IonSegmentButton, SheetBar, TranslatePipe],
  template: `
    <app-sheet-bar
      [heading]="'DASHBOARD.MODAL_SET_TILE_SIZE.TITLE' | translate"
      action="SHARED.BUTTONS.APPLY"
      (done)="setTileSize()"
    />
    @for (side of sides; track side.text) {
      <h2>{{ side.text | translate }}</h2>
      <ion-segment
        mode="ios"
        [attr.aria-label]="side.text | translate"
        [value]="side.span()"
        (ionChange)="side.span.set(+$event.detail.value!)"
      >
        @for (span of side.spans; track span) {
          <ion-segment-button [value]="span" [disabled]="!side.allowed().includes(span)">{{ span }}</ion-segment-button>
        }
      </ion-segment>
    }
  `,
  styles: `
    h2 {
      margin: var(--app-gap) var(--app-pad);
      font-size: var(--app-text-m);
      font-weight: 600;
    }
    ion-segment {
      width: auto;
      margin: 0 var(--app-pad) var(--app-pad);
      background: var(--app-inset);
    }
    ion-segment-button {
      --color-checked: var(--app-on-accent);
      --indicator-color: var(--app-accent);
      min-width: 0;
      min-height: var(--app-touch);
      font-variant-numeric: tabular-nums;
    }
  `,
  host: { class: 'sheet' },
})
export class SetTileSizeModalPage {
  declare readonly result?: TileSize;
  readonly colSpan = input(2);
  readonly rowSpan = input(1);
  readonly allowedColSpans = input<readonly number[]>(COLUMNS);
  readonly allowedRowSpans = input<readonly number[]>(ROWS);

  protected readonly modals = inject(Modals);
  private readonly columns = linkedSignal(this.colSpan);
  private readonly rows = linkedSignal(this.rowSpan);
  protected readonly sides = [
    {
      text: 'DASHBOARD.MODAL_SET_TILE_SIZE.COLSPAN',
      spans: COLUMNS,
      span: this.columns,
      allowed: this.allowedColSpans,
    },
    { text: 'DASHBOARD.MODAL_SET_TILE_SIZE.ROWSPAN', spans: ROWS, span: this.rows, allowed: this.allowedRowSpans },
  ];

  protected setTileSize(): void {
    void this.modals.close([this.columns(), this.rows()]);
  }
}
