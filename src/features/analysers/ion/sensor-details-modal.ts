import { Component, computed, effect, inject, Injectable, input, signal } from '@angular/core';
import { disabled, form, validate } from '@angular/forms/signals';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { commandTo } from '@app/feature/command-to';
import { CONVERSIONS } from '@app/feature/conversions';
import { DeviceResources } from '@app/feature/device-resources';
import { DeviceTasks } from '@app/feature/device-tasks';
import { ModalRecordEditor } from '@app/feature/modal-record-editor';
import { NumberRow, RowGroup, ToggleRow, within, WriteAccess } from '@app/forms';
import { Alerts } from '@app/services/alerts';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { ModalFrame } from '@app/widgets/modal-frame';
import { BinaryHelpers } from '@core/model/byte-helpers';
import { pelSensorTable } from './ion-warden-codes';
import type { IonWardenPara } from './ion-warden-model';
import { serialNumberText, isDataValid, NO_SERIALNUMBER, objectionTo } from './pel-sensor';

/** The first and the last one that a sensor can have. */
const SERIALNUMBERS = { min: 1_001_001_001, max: 4_012_999_999 };
const ALREADY = 'WARDEN.ION_WARDEN.ALERT_SENSOR_ALREADY_ACTIVATED';

/** The sensors that the analyser has had, and the next one. */
@Injectable()
class PelSensors extends ModalRecordEditor<IonWardenPara> {
  readonly all = computed(() => this.stored.pelSensorData);

  constructor() {
    super((device) => new DeviceResources(device, pelSensorTable(device)));
  }

  activate(serialNumber: number) {
    return commandTo(this.device, { code: 'IONW_ACTIVATEPELSENSOR' }, 0, serialNumber);
  }

  /** What was known before an activation may be wrong after it. */
  override refresh(): void {
    this.device.forgetValues();
    super.refresh();
  }
}

/** Shows which sensors the analyser has had, and activates a new one. */
@Component({
  selector: 'app-ion-warden-sensor-details-modal',
  imports: [IonIcon, LocaleDateFormatPipe, ModalFrame, NumberRow, RowGroup, ToggleRow, TranslatePipe],
  providers: [PelSensors],
  template: `
    <app-modal-frame
      action="WARDEN.ION_WARDEN.SENSORDATA.BTN_ACTIVATESN"
      [heading]="'WARDEN.ION_WARDEN.SENSORDATA.TITLE' | translate"
      [ready]="sensors.known() && form().valid() && access.granted()"
      (done)="activateSensor()"
    >
      @if (sensors.known()) {
        <div class="page">
          @if (history().length) {
            <app-row-group heading="WARDEN.ION_WARDEN.SENSORDATA.HISTORY.TITLE">
              <div class="row">
                <span class="name quiet">{{ 'WARDEN.ION_WARDEN.SENSORDATA.HISTORY.HEADING_1' | translate }}</span>
                <span class="figure quiet">{{ 'WARDEN.ION_WARDEN.SENSORDATA.HISTORY.HEADING_2' | translate }}</span>
              </div>
              @for (sensor of history(); track $index) {
                <div class="row">
                  <span class="name">{{ sensor.serialNumber }}</span>
                  <span class="figure quiet">{{ (sensor.date | localeDateFormat: 'L') || '---' }}</span>
                </div>
              }
            </app-row-group>
          }
          <app-row-group heading="WARDEN.ION_WARDEN.SENSORDATA.GROUP_ACTIVATESN">
            <app-number-row label="WARDEN.ION_WARDEN.SENSORDATA.SERIALNUMBER" [field]="form.newSerialnumber" />
            <app-toggle-row label="WARDEN.ION_WARDEN.SENSORDATA.NO_SERIALNUMBER" [field]="form.noSerialnumber" />
          </app-row-group>
          <p class="note">
            <ion-icon name="information-circle" aria-hidden="true" />
            {{ 'WARDEN.ION_WARDEN.SENSORDATA.NOTICE' | translate }}
          </p>
        </div>
      }
    </app-modal-frame>
  `,
})
export class IonWardenSensorDetailsModalPage {
  /** Hears that the analyser may have another sensor now. */
  readonly activated = input<() => void>();

  protected readonly sensors = inject(PelSensors);
  protected readonly access = inject(WriteAccess);
  private readonly tasks = inject(DeviceTasks);
  private readonly alerts = inject(Alerts);

  private readonly entry = signal({ newSerialnumber: null as number | null, noSerialnumber: false });
  protected readonly form = form(this.entry, (row) => {
    disabled(row.newSerialnumber, { when: ({ valueOf }) => valueOf(row.noSerialnumber) });
    within(row.newSerialnumber, () => SERIALNUMBERS);
    validate(row.newSerialnumber, ({ value }) =>
      BinaryHelpers.analyzeSerialnumber(value() ?? undefined) ? undefined : { kind: 'serialnumber' },
    );
  });

  protected readonly history = computed(() =>
    this.sensors
      .all()
      .filter(isDataValid)
      .map((sensor) => ({
        serialNumber: serialNumberText(sensor),
        date: sensor.InstallationDate ? CONVERSIONS.date.read(sensor.InstallationDate) : null,
      })),
  );

  constructor() {
    this.sensors.open();
    effect(() => {
      if (this.entry().noSerialnumber) this.form.newSerialnumber().reset(null);
    });
  }

  protected async activateSensor(): Promise<void> {
    const { newSerialnumber, noSerialnumber } = this.entry();
    const serialNumber = noSerialnumber ? NO_SERIALNUMBER : newSerialnumber;
    if (!this.form().valid() || !serialNumber || !(await this.mayActivate(serialNumber))) return;
    this.sensors
      .activate(serialNumber)
      .pipe(this.tasks.acting())
      .subscribe({
        complete: () => {
          this.sensors.refresh();
          this.activated()?.();
        },
      });
  }

  private async mayActivate(serialNumber: number): Promise<boolean> {
    const objection = objectionTo(serialNumber, this.sensors.all());
    if (!objection) return true;
    const text = `${ALREADY}.${objection}`;
    if (objection === 'MESSAGE_WAS_ACTIVE') return this.alerts.ask(text);
    await this.alerts.tell(text);
    return false;
  }
}
