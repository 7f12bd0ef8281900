import { Component, inject, Injectable } from '@angular/core';
import { schema } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { RowGroup, SelectRow, SettingsForm } from '@app/forms';
import { PageHeader } from '@app/widgets/page-header';
import { type VariableIlluminationPara, variableIlluminationsOf } from '../variable-illumination';

const CHANNELS = 16;

const DAYS = [
  { field: 'monday', label: 'SHARED.WEEKDAYS._0_MONDAY' },
  { field: 'tuesday', label: 'SHARED.WEEKDAYS._1_TUESDAY' },
  { field: 'wednesday', label: 'SHARED.WEEKDAYS._2_WEDNESDAY' },
  { field: 'thursday', label: 'SHARED.WEEKDAYS._3_THURSDAY' },
  { field: 'friday', label: 'SHARED.WEEKDAYS._4_FRIDAY' },
  { field: 'saturday', label: 'SHARED.WEEKDAYS._5_SATURDAY' },
  { field: 'sunday', label: 'SHARED.WEEKDAYS._6_SUNDAY' },
] as const;

@Injectable()
class VariableIlluminationEditor extends DeviceRecordEditor<VariableIlluminationPara> {
  readonly form = this.formFor(schema(() => undefined));
  constructor() {
    super(variableIlluminationsOf);
  }
}

/** Which illumination channel runs on each day of the week. */
@Component({
  selector: 'app-variable-illumination-details',
  imports: [PageHeader, RowGroup, SelectRow, SettingsForm, TranslatePipe],
  providers: [VariableIlluminationEditor],
  template: `
    <ion-header [heading]="('VARIABLE_ILLUMINATION.VARIABLE_ILLUMINATION' | translate) + ' ' + (index() + 1)" />
    <app-settings-form [known]="editor.known()" [savable]="editor.savable()" (save)="editor.writePage()">
      <p>{{ 'VARIABLE_ILLUMINATION.DESCRIPTION' | translate }}</p>
      <app-row-group>
        @for (day of days; track day.field) {
          <app-select-row [label]="day.label" [field]="editor.form[day.field]" [choices]="channels" />
        }
      </app-row-group>
    </app-settings-form>
  `,
})
export class VariableIlluminationDetailsPage extends DetailsPage<VariableIlluminationPara> {
  protected readonly editor = inject(VariableIlluminationEditor);
  protected readonly days = DAYS;
  protected readonly channels = Array.from({ length: CHANNELS }, (_, value) => ({ value, text: `${value + 1}` }));
}
