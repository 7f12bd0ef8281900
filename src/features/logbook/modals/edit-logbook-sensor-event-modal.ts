import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form, maxLength, schema } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { CommentRow, limitsOf, NumberRow, RowGroup, shownIf, ValueRow, within } from '@app/forms';
import { tidy } from '@app/forms/unit';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { ModalFrame } from '@app/widgets/modal-frame';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { DOSING_PUMP } from '../category-types';
import { type LogbookCategory, type LogbookEvent, NEW_CATEGORY, NEW_EVENT } from '../logbook-model';

interface Edit {
  /** Of a dose the second one is how far it was adjusted. */
  value1: number | null;
  value2: number | null;
  value3: number | null;
  comment: string;
}

/** Corrects or deletes what the device has recorded. */
@Component({
  selector: 'app-edit-logbook-sensor-event-modal',
  imports: [CommentRow, LocaleDateFormatPipe, ModalFrame, NumberRow, RowGroup, TranslatePipe, ValueRow],
  template: `
    <app-modal-frame
      [heading]="'LOGBOOK.MODAL_ADD_EDIT_EVENT.TITLE_SENSOR' | translate"
      [ready]="form().dirty() && form().valid()"
      (done)="save()"
      [deletion]="question"
      (deleted)="modals.close('deleted')"
    >
      <div class="page">
        <app-row-group>
          <app-value-row label="LOGBOOK.CATEGORY" [value]="category().SourceName" />
          @for (row of rows(); track row.label) {
            <app-number-row [label]="row.label" [unit]="row.unit" [field]="row.field" />
          }
          <app-comment-row label="LOGBOOK.COMMENT" [field]="form.comment" />
          <app-value-row label="LOGBOOK.DATE" [value]="event().time_ISO8601 | localeDateFormat: 'L'" />
          <app-value-row label="LOGBOOK.TIME" [value]="event().time_ISO8601 | localeDateFormat: 'LT'" />
        </app-row-group>
      </div>
    </app-modal-frame>
  `,
})
export class EditLogbookSensorEventModalPage {
  declare readonly result?: LogbookEvent | 'deleted';
  readonly event = input<LogbookEvent>(NEW_EVENT);
  readonly category = input<LogbookCategory>(NEW_CATEGORY);

  protected readonly modals = inject(Modals);
  protected readonly question = {
    title: 'LOGBOOK.MODAL_ADD_EDIT_EVENT.CONFIRM_DELETE.TITLE',
    message: 'LOGBOOK.MODAL_ADD_EDIT_EVENT.CONFIRM_DELETE.MESSAGE',
  };
  private readonly limits = getValidationParas(inject(DEVICE));
  private readonly isDose = computed(() => this.category().SensorType === DOSING_PUMP);

  private readonly edit = linkedSignal<Edit>(() => {
    const { floatValue1: value1, floatValue2, floatValue3: value3, extendedPara } = this.event();
    const adjustment = tidy((value1 ?? 0) - (floatValue2 ?? 0));
    return { value1, value2: this.isDose() ? adjustment : floatValue2, value3, comment: extendedPara.Comment ?? '' };
  });

  protected readonly form = form(
    this.edit,
    schema((row) => {
      shownIf(row, () => !!this.category().Unit2, [row.value2]);
      shownIf(row, () => !!this.category().Unit3, [row.value3]);
      within(row.value1, () => this.firstLimits());
      within(row.value2, () => this.storable(this.category().Precision2));
      within(row.value3, () =>
        this.isDose() ? { min: 0, max: this.limits.logbook.eventValueMax } : this.storable(this.category().Precision3),
      );
      maxLength(row.comment, this.limits.logbook.eventCommentMaxLength);
    }),
  );

  protected readonly rows = computed(() => {
    const { Unit1, Unit2, Unit3, Precision1, Precision2, Precision3 } = this.category();
    const names = this.isDose()
      ? ['LOGBOOK.VALUE', 'GRAPH.ADJUSTMENT', 'GRAPH.DURATION']
      : ['LOGBOOK.VALUE_1', 'LOGBOOK.VALUE_2', 'LOGBOOK.VALUE_3'];
    return [
      { label: names[0]!, field: this.form.value1, unit: { text: Unit1, decimals: Precision1 } },
      { label: names[1]!, field: this.form.value2, unit: { text: Unit2, decimals: Precision2 } },
      { label: names[2]!, field: this.form.value3, unit: { text: Unit3, decimals: Precision3 } },
    ];
  });

  protected save(): void {
    if (!this.form().dirty() || !this.form().valid()) return;
    const { value1, value2, value3, comment } = this.edit();
    const before = this.event();
    // What was dosed without the adjustment stays as it is, unless that was edited.
    const isAdjusted = this.isDose() && this.form.value2().dirty();
    const floatValue2 = isAdjusted ? tidy(value1! - value2!) : this.isDose() ? before.floatValue2 : value2;
    void this.modals.close({
      ...before,
      floatValue1: value1,
      floatValue2,
      floatValue3: value3,
      extendedPara: { ...before.extendedPara, Comment: comment },
    });
  }

  /** What the device can measure or dose, where that is known. */
  private firstLimits() {
    if (this.isDose()) return limitsOf(this.limits.dosingPump, 'ratePerDosing');
    const { Details = 0 } = this.event();
    const sensor = this.limits.sensor[Details];
    return sensor ? limitsOf(sensor, 'measureRange') : this.storable(this.category().Precision1);
  }

  private storable(precision: number) {
    const step = 10 ** -precision;
    return { min: this.limits.logbook.eventValueMin * step, max: this.limits.logbook.eventValueMax * step, step };
  }
}
