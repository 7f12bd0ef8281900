import { Component, inject, input, linkedSignal } from '@angular/core';
import { IonSegment, IonSegmentButton } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { Modals } from '@app/navigation/modals';
import { ModalFrame } from '@app/widgets/modal-frame';
import type { TileSize } from './dashboard-tile';

const COLUMNS = [1, 2, 4];
const ROWS = [1, 2, 3, 4, 6, 8];

/** Asks how many columns and rows of the board a tile takes. */
@Component({
  selector: 'app-set-tile-size-modal',
  imports: [IonSegment, IonSegmentButton, ModalFrame, TranslatePipe],
  template: `
    <app-modal-frame [heading]="'DASHBOARD.MODAL_SET_TILE_SIZE.TITLE' | translate" (done)="setTileSize()">
      <div class="page">
        @for (side of sides; track side.text) {
          <div class="group-head">
            <h2>{{ side.text | translate }}</h2>
          </div>
          <ion-segment
            [attr.aria-label]="side.text | translate"
            [value]="side.span()"
            (ionChange)="side.span.set(+$event.detail.value!)"
          >
            @for (span of side.spans; track span) {
              <ion-segment-button [value]="span" [disabled]="!side.allowed().includes(span)">{{
                span
              }}</ion-segment-button>
            }
          </ion-segment>
        }
      </div>
    </app-modal-frame>
  `,
  styles: ':host { display: contents; }',
})
export class SetTileSizeModalPage {
  declare readonly result?: TileSize;
  readonly colSpan = input(2);
  readonly rowSpan = input(1);
  readonly allowedColSpans = input<readonly number[]>(COLUMNS);
  readonly allowedRowSpans = input<readonly number[]>(ROWS);

  private readonly modals = inject(Modals);
  protected readonly sides = [
    {
      text: 'DASHBOARD.MODAL_SET_TILE_SIZE.COLSPAN',
      spans: COLUMNS,
      span: linkedSignal(this.colSpan),
      allowed: this.allowedColSpans,
    },
    {
      text: 'DASHBOARD.MODAL_SET_TILE_SIZE.ROWSPAN',
      spans: ROWS,
      span: linkedSignal(this.rowSpan),
      allowed: this.allowedRowSpans,
    },
  ] as const;

  protected setTileSize(): void {
    void this.modals.close(this.sides.map(({ span }) => span()));
  }
}
