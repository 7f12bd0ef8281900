import { Component, computed, ElementRef, inject, input, linkedSignal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { CONVERSIONS } from '@app/feature/conversions';
import { DateRow, limitsOf, minutesOf, NumberRow, RowGroup, TimeRow, timeText, within, withinDates } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { ModalFrame } from '@app/widgets/modal-frame';
import { scaleValue, unscaleValue } from '@core/link/scale-value';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { SensorType } from '@core/model/sensor-type';
import { type DynamicNominalValueFileRecord, LAST_DATE } from '../file-records';
import { valueUnit } from '../value-type';

const NOON = 12 * 60;
const { read: dateText, write: daysOf } = CONVERSIONS.date;
const DATES = { min: dateText(0).slice(0, 10), max: dateText(LAST_DATE).slice(0, 10) };

/** Adds a record to a channel's file, or edits or deletes one. Ends with what takes its place: nothing for a deleted one. */
@Component({
  selector: 'app-file-record-modal',
  imports: [DateRow, IonButton, ModalFrame, NumberRow, RowGroup, TimeRow, TranslatePipe],
  template: `
    <app-modal-frame
      [action]="record() ? 'SHARED.BUTTONS.APPLY' : 'SHARED.BUTTONS.ADD'"
      [heading]="
        (record()
          ? 'DYNAMIC_NOMINAL_VALUE.TABLE_FILE_RECORDS.ADD_EDIT.TITLE.EDIT'
          : 'DYNAMIC_NOMINAL_VALUE.TABLE_FILE_RECORDS.ADD_EDIT.TITLE.ADD'
        ) | translate
      "
      [ready]="form().dirty() && form().valid()"
      (done)="modals.close([edited()])"
    >
      @if (record()) {
        <ion-button footer expand="block" fill="outline" color="danger" (click)="modals.close([])">
          {{ 'SHARED.BUTTONS.DELETE' | translate }}
        </ion-button>
      }
      <div class="page">
        <app-row-group>
          <app-date-row label="DYNAMIC_NOMINAL_VALUE.TABLE_FILE_RECORDS.THEAD.DATE" [field]="form.date" />
          <app-time-row label="DYNAMIC_NOMINAL_VALUE.TABLE_FILE_RECORDS.THEAD.TIME" [field]="form.time" />
          <app-number-row
            label="DYNAMIC_NOMINAL_VALUE.TABLE_FILE_RECORDS.THEAD.NOMINALVALUE"
            [field]="form.value"
            [unit]="unit()"
          />
        </app-row-group>
      </div>
    </app-modal-frame>
  `,
  host: { class: 'sheet' },
})
export class DynamicNominalValueFileRecordsAddEditModal {
  declare readonly result?: readonly DynamicNominalValueFileRecord[];
  /** Absent for a new one. */
  readonly record = input<DynamicNominalValueFileRecord>();
  /** Whose nominal value it is. */
  readonly sensorType = input(SensorType.TEMP);

  protected readonly modals = inject(Modals);
  private readonly sensorLimits = getValidationParas(inject(DEVICE)).sensor;
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly unit = computed(() => valueUnit(this.sensorType()));

  private readonly edit = linkedSignal(() => {
    const record = this.record();
    return {
      date: record ? dateText(record.DateValue) : '',
      time: timeText(record?.TimeValue ?? NOON),
      value: record ? unscaleValue(record.NominalValue, this.unit().decimals) : null,
    };
  });
  protected readonly form = form(this.edit, (row) => {
    withinDates(row.date, () => DATES);
    required(row.time);
    within(row.value, () => limitsOf(this.sensorLimits[this.sensorType()]!, 'desired'));
  });

  ionViewDidEnter(): void {
    if (!this.record()) this.host.querySelector<HTMLElement>('app-date-row button')?.focus();
  }

  protected edited(): DynamicNominalValueFileRecord {
    const { date, time, value } = this.edit();
    return {
      DateValue: daysOf(date),
      TimeValue: minutesOf(time),
      NominalValue: scaleValue(value ?? 0, this.unit().decimals),
    };
  }
}
