import { Component, computed, inject, Injectable } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { DeviceResources } from '@app/feature/device-resources';
import { ModalRecordEditor } from '@app/feature/modal-record-editor';
import { RowGroup } from '@app/forms';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { ModalFrame } from '@app/widgets/modal-frame';
import { performanceTable } from './ion-warden-codes';
import { conditionOf, type IonWardenPara, nameOf, usedSlots } from './ion-warden-model';
import { SensorPerformance } from './sensor-performance';

@Injectable()
class PerformanceReader extends ModalRecordEditor<IonWardenPara> {
  constructor() {
    super((device) => new DeviceResources(device, performanceTable(device)));
  }
}

/** How well the analyser's sensor still measures, and the voltages that tell it. */
@Component({
  selector: 'app-ion-warden-sensor-performance-modal',
  imports: [IonIcon, LocaleNumberPipe, ModalFrame, RowGroup, SensorPerformance, TranslatePipe],
  providers: [PerformanceReader],
  template: `
    <app-modal-frame action="" [heading]="'WARDEN.ION_WARDEN.SENSORPERFORMANCE.TITLE' | translate">
      @if (reader.known()) {
        <div class="page">
          <app-sensor-performance [analyser]="analyser()" />
          @if (condition(); as condition) {
            <p>{{ 'WARDEN.ION_WARDEN.SENSORPERFORMANCE.CONDITION.' + condition | translate }}</p>
          }
          <app-row-group heading="WARDEN.ION_WARDEN.SENSORPERFORMANCE.DETAILS.TITLE">
            <div class="row">
              <span class="name quiet">{{ 'WARDEN.ION_WARDEN.SENSORPERFORMANCE.DETAILS.HEADING_1' | translate }}</span>
              <span class="figure quiet">{{
                'WARDEN.ION_WARDEN.SENSORPERFORMANCE.DETAILS.HEADING_2' | translate
              }}</span>
            </div>
            @for (ion of ions(); track ion.name) {
              <div class="row" [class.bad]="ion.isBad">
                <span class="name">{{ ion.name | translate }}</span>
                @if (ion.isBad) {
                  <ion-icon
                    name="warning"
                    role="img"
                    [attr.aria-label]="'WARDEN.ION_WARDEN.SENSORPERFORMANCE.DETAILS.BAD' | translate"
                  />
                }
                <span class="figure">{{ (ion.delta | localeNumber: 2) || '---' }}</span>
                <span class="unit">mV</span>
              </div>
            }
          </app-row-group>
          <p class="note">
            <ion-icon name="information-circle" aria-hidden="true" />
            {{ 'WARDEN.ION_WARDEN.SENSORPERFORMANCE.DETAILS.HINT_VALUES' | translate }}
          </p>
        </div>
      }
    </app-modal-frame>
  `,
  styles: `
    .row ion-icon {
      flex: none;
      margin-inline-end: var(--app-gap);
      font-size: 20px;
    }
    .bad :is(ion-icon, .figure) {
      color: var(--app-alarm);
    }
  `,
})
export class IonWardenSensorPerformanceModalPage {
  protected readonly reader = inject(PerformanceReader);
  protected readonly analyser = computed(() => this.reader.stored);
  protected readonly condition = computed(() => conditionOf(this.analyser()));
  protected readonly ions = computed(() =>
    usedSlots(this.analyser()).map((slot) => ({
      name: nameOf(this.analyser()[`sensorType${slot}`]),
      delta: this.analyser()[`sensorPerformanceDelta${slot}`],
      isBad: this.analyser().badSensors.includes(slot),
    })),
  );

  constructor() {
    this.reader.open();
  }
}
