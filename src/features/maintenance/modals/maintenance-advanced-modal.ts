/*
 * Lets the user choose what a maintenance does to one group of outputs, such as sockets or light
 * channels. outputsOf tells which outputs there are and in which fields of the record they lie;
 * from this ngOnInit builds the form and its rules, and the template shows a row for each output.
 * Nothing is written to the device here: save closes the modal with the changed fields alone.
 */
import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { type FieldTree, schema, type SchemaPath } from '@angular/forms/signals';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import {
  editableIf,
  limitsOf,
  NumberRow,
  RecordEditor,
  RowGroup,
  ToggleRow,
  UsedRow,
  wholeNumber,
  within,
} from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { ModalFrame } from '@app/widgets/modal-frame';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { MAINTENANCES } from '../maintenance-codes';
import type { MaintenancePara } from '../maintenance-model';
import { type OutputGroup, outputsOf } from '../outputs';

/**
 * As a Record it has to name each group, so a new OutputGroup without texts doesn't compile.
 */
const TEXTS: Record<OutputGroup, { title: string; advice: string }> = {
  switches: { title: 'MAINTENANCE.SWITCHES', advice: 'MAINTENANCE.SWITCHES_TABLE.ADVICE' },
  oneToTen: { title: 'MAINTENANCE.ONE_TO_TEN_V', advice: 'MAINTENANCE.ONE_TO_TEN_TABLE.ADVICE' },
  lightbar: { title: 'MAINTENANCE.LIGHTBAR', advice: 'MAINTENANCE.LIGHTBAR_TABLE.ADVICE' },
  channels: { title: 'MAINTENANCE.LIRRA_CHANNELS', advice: 'MAINTENANCE.LIGHTBAR_TABLE.ADVICE' },
};

/** What a maintenance does to the outputs of a group. Ends with what was changed, which the page then saves. */
@Component({
  selector: 'app-maintenance-advanced-modal',
  imports: [ModalFrame, NumberRow, RowGroup, ToggleRow, TranslatePipe, UsedRow],
  template: `
    <app-modal-frame [heading]="texts().title | translate" [ready]="editor.savable()" (done)="save()">
      <div class="page">
        <p>{{ texts().advice | translate }}</p>
        <app-row-group>
          @for (output of outputs(); track output.label) {
            <app-used-row
              unused="MAINTENANCE.INACTIVE"
              [label]="output.label"
              [used]="output.used().value()"
              (usedChange)="output.used().controlValue.set($event)"
            >
              @if (!output.used().value()) {
              } @else if (output.socket) {
                <app-toggle-row
                  [label]="output.label + ' – ' + (stateOf(output.socket().value()) | translate)"
                  [field]="output.socket"
                />
              } @else if (output.percent) {
                <app-number-row unit="%" [label]="output.label" [field]="output.percent" />
              }
            </app-used-row>
          }
        </app-row-group>
      </div>
    </app-modal-frame>
  `,
})
export class MaintenanceAdvancedModalPage implements OnInit {
  /**
   * With declare this is a type only: no field is made at runtime.
   */
  declare readonly result?: Partial<MaintenancePara>;
  readonly group = input<OutputGroup>('switches');
  readonly maintenance = input<MaintenancePara>(MAINTENANCES.empty);

  private readonly modals = inject(Modals);
  private readonly device = inject(DEVICE);
  private readonly translate = inject(TranslateService);
  /**
   * Holds the empty record until ngOnInit loads the real one.
   */
  protected readonly editor = new RecordEditor(MAINTENANCES.empty);
  protected readonly texts = computed(() => TEXTS[this.group()]);
  /**
   * Names fields instead of holding values; outputs and the rules of the form both look their
   * fields up through it.
   */
  private readonly known = computed(() => outputsOf(this.device, this.group(), this.maintenance()));
  /**
   * Missing until ngOnInit, since its rules depend on inputs that aren't set yet when the class is
   * constructed.
   */
  private form?: FieldTree<MaintenancePara>;

  /**
   * Reads form without a check, so it may be evaluated only after ngOnInit; the template does so
   * later. An empty name leaves the suffix alone as the label. Socket or percent stays empty where
   * the output has none, and the template picks the row by that.
   */
  protected readonly outputs = computed(() =>
    this.known().map(({ name, suffix, used, socket, percent }) => ({
      label: (name && this.translate.instant(name)) + suffix,
      used: this.form![used]!,
      socket: socket && this.form![socket],
      percent: percent && this.form![percent],
    })),
  );

  ngOnInit(): void {
    const { maintenance } = getValidationParas(this.device);
    // Channels share the limits of the lightbar. For switches these are chosen too but never used,
    // as outputs without a percent are skipped below.
    const limits = limitsOf(maintenance, this.group() === 'oneToTen' ? 'oneToTen' : 'lightbar');
    this.form = this.editor.formFor(
      schema<MaintenancePara>((record) => {
        for (const { used, percent } of this.known()) {
          if (!percent) continue;
          const row = record[percent] as SchemaPath<number | null>;
          within(row, () => limits);
          wholeNumber(row);
          // An output of which the device has told nothing counts as unused, so its percent is
          // locked.
          editableIf(record, (record) => !!record[used], [row]);
        }
      }),
    );
    this.editor.load(this.maintenance());
  }

  /**
   * Gives a key, which the template still has to translate.
   */
  protected stateOf = (isOn: boolean): string => `SHARED.SWITCH_STATE.${isOn ? 'ON' : 'OFF'}`;

  protected save(): void {
    // When the form can't be saved, this does nothing and the modal stays open.
    if (this.editor.savable()) void this.modals.close(this.editor.changes());
  }
}
