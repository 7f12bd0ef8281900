import { Component, computed, inject, Injectable } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { above, below, NumberRow, RowGroup, SelectRow, SettingsForm, type Unit, within } from '@app/forms';
import { PageHeader } from '@app/widgets/page-header';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { lightReductionOf, type TempDepLightRedPara } from './temp-dep-light-red.provider';

const KELVIN = 10;
/** Of a controller without a choice; its first one measures the pH value. */
const ONLY_SENSOR = 1;

/** In which the sensor shows its temperature: a difference has no offset. */
const CELSIUS: Unit = { text: '°C', factor: 1 / KELVIN, decimals: 1, whole: true };
const FAHRENHEIT: Unit = { text: '°F', factor: 1.8 / KELVIN, decimals: 1, whole: true };

@Injectable()
export class TempDepLightRedEditor extends DeviceRecordEditor<TempDepLightRedPara> {
  readonly form = this.formOfTold((row) => {
    const { deltaMin, deltaMax } = getValidationParas(this.device).tempDepLightRed;
    const limits = { min: deltaMin * KELVIN, max: deltaMax * KELVIN };
    for (const difference of [row.dMin, row.dMax, row.dShutOff]) within(difference, () => limits);
    below(row.dMin, row.dMax, KELVIN);
    above(row.dMax, row.dMin, KELVIN);
  });

  constructor() {
    super(lightReductionOf);
  }
}

/** Less light while the water is too warm. */
@Component({
  selector: 'app-temp-dep-light-red',
  imports: [NumberRow, PageHeader, RowGroup, SelectRow, SettingsForm, TranslatePipe],
  providers: [TempDepLightRedEditor],
  template: `
    <ion-header [heading]="'TEMPDEPLIGHTRED.TITLE' | translate" />
    <app-settings-form [known]="editor.known()" [savable]="editor.savable()" (save)="editor.writePage()">
      <app-row-group>
        <app-select-row label="TEMPDEPLIGHTRED.SENSOR" [field]="form.sensorIndex" [choices]="sensors()" />
      </app-row-group>
      <app-row-group heading="TEMPDEPLIGHTRED.GROUPS.DIMMABLE">
        <app-number-row label="TEMPDEPLIGHTRED.DELTA_MIN" [unit]="unit()" [field]="form.dMin" />
        <app-number-row label="TEMPDEPLIGHTRED.DELTA_MAX" [unit]="unit()" [field]="form.dMax" />
      </app-row-group>
      <app-row-group heading="TEMPDEPLIGHTRED.GROUPS.NOT_DIMMABLE">
        <app-number-row label="TEMPDEPLIGHTRED.DELTA_SHUT_OFF" [unit]="unit()" [field]="form.dShutOff" />
      </app-row-group>
    </app-settings-form>
  `,
})
export class TempDepLightRedPage extends DetailsPage<TempDepLightRedPara> {
  protected readonly editor = inject(TempDepLightRedEditor);
  protected readonly form = this.editor.form;
  protected readonly sensors = computed(() =>
    this.editor.copy().Temp_Sensors.map(({ resourceIndex: value, name: text }) => ({ value, text })),
  );
  protected readonly unit = computed(() => {
    const { sensorIndex, Temp_Sensors } = this.editor.copy();
    const chosen = Temp_Sensors.find(({ resourceIndex }) => resourceIndex === (sensorIndex ?? ONLY_SENSOR));
    return chosen?.isFahrenheit ? FAHRENHEIT : CELSIUS;
  });
}
