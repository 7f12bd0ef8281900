import { Component, computed, inject, input, signal } from '@angular/core';
import { form, min, required } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { NumberRow, RowGroup, SegmentRow, ToggleRow, ValueRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { ModalFrame } from '@app/widgets/modal-frame';
import { type Tube, volumeOf } from '../tube-volume';

const TEXTS = 'APP.MODAL_TUBE_VOLUME';

/** The length is kept in cm: another unit changes what is shown, and never the volume. */
const UNITS = [
  { text: `${TEXTS}.TUBE_LENGTH_UNIT_1`, decimals: 1 },
  { text: `${TEXTS}.TUBE_LENGTH_UNIT_2`, decimals: 1, factor: 1 / 2.54 },
];

/** Calculates what a tube holds, and ends with that in mL. */
@Component({
  selector: 'app-tube-volume-modal',
  imports: [ModalFrame, NumberRow, RowGroup, SegmentRow, ToggleRow, TranslatePipe, ValueRow],
  template: `
    <app-modal-frame
      typing
      [heading]="'APP.MODAL_TUBE_VOLUME.TITLE' | translate"
      [ready]="form().dirty() && form().valid()"
      (done)="save()"
    >
      <div class="page">
        <app-row-group>
          <app-number-row
            label="APP.MODAL_TUBE_VOLUME.TUBE_DIAMETER"
            unit="APP.MODAL_TUBE_VOLUME.DIAMETER_UNIT"
            [field]="form.diameter"
          />
          <app-number-row label="APP.MODAL_TUBE_VOLUME.TUBE_LENGTH" [unit]="unit()" [field]="form.length" />
          <app-segment-row label="APP.MODAL_TUBE_VOLUME.TUBE_LENGTH" [field]="lengthUnit.unit" [choices]="units" />
          <app-toggle-row label="APP.MODAL_TUBE_VOLUME.CALCULATE_FILTER" [field]="form.addFilter" />
          <app-value-row
            label="APP.MODAL_TUBE_VOLUME.CALCULATED_TUBE_VOLUME"
            unit="APP.MODAL_TUBE_VOLUME.VOLUME_UNIT"
            [value]="volume()"
          />
        </app-row-group>
      </div>
    </app-modal-frame>
  `,
})
export class TubeVolumeModalPage {
  declare readonly result?: number;
  /** Stands until another one is calculated. */
  readonly tubeVolume = input(0);
  readonly tubeVolumeMin = input(0);
  readonly tubeVolumeMax = input(255);

  private readonly modals = inject(Modals);
  private readonly tube = signal<Tube>({ diameter: 4, length: null, addFilter: false });
  protected readonly form = form(this.tube, (row) => {
    for (const size of [row.diameter, row.length]) {
      required(size);
      min(size, 0.1);
    }
  });
  protected readonly lengthUnit = form(signal({ unit: 0 }));
  protected readonly units = UNITS.map(({ text }, value) => ({ value, text }));
  protected readonly unit = computed(() => UNITS[this.lengthUnit.unit().value()]!);
  protected readonly volume = computed(() => {
    if (!this.form().valid()) return this.tubeVolume();
    return Math.min(Math.max(volumeOf(this.tube()), this.tubeVolumeMin()), this.tubeVolumeMax());
  });

  protected save(): void {
    if (this.form().dirty() && this.form().valid()) void this.modals.close(this.volume());
  }
}
