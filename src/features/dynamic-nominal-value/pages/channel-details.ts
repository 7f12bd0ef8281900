import { Component, effect, inject, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { type Choice, countedChoices, NumberRow, RowGroup, SelectRow, SettingsForm, ToggleRow } from '@app/forms';
import { Alerts } from '@app/services/alerts';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { supports } from '@core/model/limits/supports';
import { getSensorDescription } from '@core/model/sensor-descriptions';
import type { SensorType } from '@core/model/sensor-type';
import { DynamicNominalValueSourceType as SOURCE, type DynamicNominalValueParas } from '../channel-codes';
import { ChannelEditor } from '../channel-editor';
import { FileRecordsEditor } from '../file-records-editor';
import { DnvFileTransfer } from '../file-transfer';
import { SENSOR_TYPES, valueType } from '../value-type';
import { FileRecords } from './file-records';

const SENSORS = 32;

/** A channel of dynamic nominal values: where they come from, and for what kind of sensor. */
@Component({
  selector: 'app-dynamic-nominal-value',
  imports: [FileRecords, NumberRow, PageHeader, RowGroup, SelectRow, SettingsForm, ToggleRow, TranslatePipe],
  providers: [ChannelEditor, DnvFileTransfer, FileRecordsEditor],
  template: `
    <ion-header [heading]="('DYNAMIC_NOMINAL_VALUE.TITLE' | translate) + ' ' + (index() + 1)" />
    <app-settings-form [known]="editor.known()" [savable]="editor.savable()" (save)="editor.writePage()">
      <app-row-group heading="DYNAMIC_NOMINAL_VALUE.SOURCE.TITLE">
        <app-select-row label="DYNAMIC_NOMINAL_VALUE.SOURCE.FOLLOWS" [field]="form.SourceType" [choices]="sources" />
        <app-toggle-row label="DYNAMIC_NOMINAL_VALUE.SOURCE.TYPE.FILE.IGNOREYEAR" [field]="form.IgnoreYear" />
      </app-row-group>
      <app-row-group heading="DYNAMIC_NOMINAL_VALUE.SOURCESENSOR.TITLE">
        <app-select-row
          label="DYNAMIC_NOMINAL_VALUE.SOURCESENSOR.MXB_GROUP_SENSORINDEX"
          [field]="form.SensorIndex"
          [choices]="sensorNumbers"
        />
        <app-select-row
          label="DYNAMIC_NOMINAL_VALUE.SOURCESENSOR.MXB_GROUP_NUMBER"
          [field]="form.SensorInMXBGroup"
          [choices]="groups"
        />
      </app-row-group>
      <app-row-group heading="DYNAMIC_NOMINAL_VALUE.SENSOR.TITLE">
        <app-select-row
          label="DYNAMIC_NOMINAL_VALUE.SENSOR.TYPE"
          [field]="form.SensorType"
          [choices]="types"
          [mayChange]="mayChangeType"
        />
        <app-number-row label="DYNAMIC_NOMINAL_VALUE.SENSOR.OFFSET" [field]="form.Offset" [unit]="editor.unit()" />
      </app-row-group>
      @if (editor.followsFile()) {
        @defer {
          <app-file-records [channel]="index()" />
        }
      }
    </app-settings-form>
  `,
})
export class DynamicNominalValueChannelDetailsPage extends DetailsPage<DynamicNominalValueParas> {
  protected readonly editor = inject(ChannelEditor);
  protected readonly form = this.editor.form;
  private readonly file = inject(FileRecordsEditor);
  private readonly alerts = inject(Alerts);

  protected readonly sources: Choice<number | null>[] = [
    { value: SOURCE.DNV_SOURCETYPE_NONE, text: 'SHARED.NONE' },
    { value: SOURCE.DNV_SOURCETYPE_SENSORVALUE, text: 'DYNAMIC_NOMINAL_VALUE.SOURCE.TYPE.SENSORVALUE' },
    { value: SOURCE.DNV_SOURCETYPE_FILE, text: 'DYNAMIC_NOMINAL_VALUE.SOURCE.TYPE.FILE.NAME' },
  ];
  protected readonly types = SENSOR_TYPES.map((value): Choice<SensorType> => {
    const { pSensorDescriptionKey } = getSensorDescription(value)!;
    return { value, text: `SENSORS.SENSORDESCRIPTIONS.${pSensorDescriptionKey}.NAME` };
  });
  protected readonly sensorNumbers: Choice<number | null>[] = countedChoices([...Array(SENSORS).keys()]);
  protected readonly groups: Choice<number | null>[] = Array.from(
    { length: supports(inject(DEVICE), 'systemRequirements', 'minFirmware_MXBGroupsExtended') ? 15 : 3 },
    (_, i) => ({ value: i + 1, text: `${i + 1}` }),
  );

  constructor() {
    super();
    effect(() => {
      this.editor.type();
      if (this.editor.known() && this.editor.followsFile()) untracked(() => void this.openFile());
    });
  }

  /** Values of one type mean nothing to another: pH 8.20 would become 82 °C. */
  protected readonly mayChangeType = async (type: SensorType): Promise<boolean> =>
    !this.editor.followsFile() || this.fits(type) || this.mayEmpty();

  /** The device may hold a file that was made for another type. */
  private async openFile(): Promise<void> {
    await this.file.read(this.index());
    const isOther = this.file.records().length > 0 && !this.fits(this.editor.type());
    if (isOther && this.editor.followsFile() && !(await this.mayEmpty()))
      this.editor.editFields({ SensorType: this.file.sensorType() });
  }

  private fits(type: SensorType): boolean {
    return this.file.records().length > 0 && valueType(type) === this.file.sensorType();
  }

  private async mayEmpty(): Promise<boolean> {
    const isAgreed = await this.alerts.ask('DYNAMIC_NOMINAL_VALUE.SENSOR.TYPECHANGE.CONFIRM.MESSAGE');
    if (isAgreed) this.file.empty();
    return isAgreed;
  }
}
