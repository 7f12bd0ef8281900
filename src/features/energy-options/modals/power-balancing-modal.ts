import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { type FieldTree, schema } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { limitsOf, RecordEditor, RowGroup, SliderRow, within } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { AccordionListComponent } from '@app/widgets/accordion-list';
import { ModalFrame } from '@app/widgets/modal-frame';
import { getColorNameForChannel } from '@core/model/light-colors';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { ENERGY_OPTIONS, type LirraKQEnergyOptionsPara } from '../energy-codes';

const DEFAULT = 100;

/** How bright each colour of a luminaire is compared with the others. Ends with what was changed, which the page then saves. */
@Component({
  selector: 'app-power-balancing-modal',
  imports: [AccordionListComponent, IonButton, ModalFrame, RowGroup, SliderRow, TranslatePipe],
  template: `
    <app-modal-frame
      [heading]="'ENERGY_OPTIONS.MODAL_POWER_BALANCING.TITLE' | translate"
      [ready]="editor.savable()"
      (done)="save()"
    >
      <div class="page">
        <accordion-list [title]="'ENERGY_OPTIONS.MODAL_POWER_BALANCING.INFO_TITLE' | translate">
          <p>{{ 'ENERGY_OPTIONS.MODAL_POWER_BALANCING.INFO_MESSAGE' | translate }}</p>
        </accordion-list>
        <app-row-group>
          @for (channel of channels(); track $index) {
            <app-slider-row unit="%" [label]="channel.name" [field]="channel.factor" />
          }
        </app-row-group>
      </div>
      <ion-button footer expand="block" fill="outline" (click)="loadDefaults()">
        {{ 'ENERGY_OPTIONS.MODAL_POWER_BALANCING.DEFAULT_SETTINGS' | translate }}
      </ion-button>
    </app-modal-frame>
  `,
  styles: `
    app-row-group {
      margin-top: var(--app-pad);
    }
    p {
      margin: 0;
      padding: 0 var(--app-pad) var(--app-pad);
    }
  `,
})
export class PowerBalancingModalPage implements OnInit {
  declare readonly result?: Partial<LirraKQEnergyOptionsPara>;
  readonly options = input<LirraKQEnergyOptionsPara>(ENERGY_OPTIONS.empty);

  private readonly modals = inject(Modals);
  private readonly device = inject(DEVICE);
  protected readonly editor = new RecordEditor(ENERGY_OPTIONS.empty);
  private form?: FieldTree<LirraKQEnergyOptionsPara>;

  private readonly fields = computed(() =>
    Array.from({ length: this.device.illuminationCount }, (_, i): `factor${number}` => `factor${i}`).filter(
      (field) => field in this.options(),
    ),
  );
  protected readonly channels = computed(() =>
    this.fields().map((field, index) => ({
      name: getColorNameForChannel(this.device, index),
      factor: this.form![field]!,
    })),
  );

  ngOnInit(): void {
    const limits = limitsOf(getValidationParas(this.device).energyOptions, 'pbFactor');
    this.form = this.editor.formFor(
      schema<LirraKQEnergyOptionsPara>((row) => {
        for (const field of this.fields()) within(row[field]!, () => limits);
      }),
    );
    this.editor.load(this.options());
  }

  protected loadDefaults(): void {
    this.editor.editFields(Object.fromEntries(this.fields().map((field) => [field, DEFAULT])));
  }

  protected save(): void {
    if (this.editor.savable()) void this.modals.close(this.editor.changes());
  }
}
