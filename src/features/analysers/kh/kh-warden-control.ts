import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { map } from 'rxjs';
import { readBeside } from '@app/feature/read-beside';
import {
  type Choice,
  NumberRow,
  RowGroup,
  SelectRow,
  SettingsForm,
  ValueRow,
  WritePermissionRequired,
} from '@app/forms';
import { isLargeController } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { SensorType } from '@core/model/sensor-type';
import { sensorsOf } from '@features/sensors/sensor.provider';
import { KH_UNIT, KHW_CONTROLMODE as MODE, NO_PUMP, steersPh, steersPumps } from './kh-warden-model';
import { KhWardenTabsProvider } from './kh-warden-tabs.provider';

const TEXTS = 'WARDEN.KH_WARDEN';

/** What the measured hardness steers: dosing pumps, or a pH controller. */
@Component({
  selector: 'app-kh-warden-control',
  imports: [IonButton, NumberRow, RowGroup, SelectRow, SettingsForm, TranslatePipe, ValueRow, WritePermissionRequired],
  templateUrl: './kh-warden-control.html',
  styles: `
    :host {
      display: contents;
    }
    .group-head + p {
      margin-top: 0;
    }
  `,
})
export class KhWardenControlPage {
  protected readonly tabs = inject(KhWardenTabsProvider);
  protected readonly KH_UNIT = KH_UNIT;
  private readonly translate = inject(TranslateService);
  private readonly device = this.tabs.device;
  protected readonly form = this.tabs.control;
  private readonly mode = computed(() => this.tabs.copy().controlMode);
  protected readonly steersPh = computed(() => steersPh(this.mode()));

  /** The channels that the mode uses. */
  protected readonly shown = computed(() => {
    if (this.steersPh()) return [0];
    return steersPumps(this.mode()) ? this.tabs.copy().controlChannels.map((_, index) => index) : [];
  });

  /** What the device has is shown even where it is no longer offered. */
  protected readonly modes = computed((): Choice<MODE>[] => {
    const { maySteerPumps } = this.tabs;
    const present = this.tabs.stored.controlMode;
    return [
      { value: MODE.NONE, text: `${TEXTS}.CONTROL_MODES.NONE` },
      { value: MODE.ADDON, text: `${TEXTS}.CONTROL_MODES.ADD_ON`, disabled: !maySteerPumps },
      { value: MODE.ADAPTIVE, text: `${TEXTS}.CONTROL_MODES.ADAPTIVE`, disabled: !maySteerPumps },
      { value: MODE.REACTOR, text: `${TEXTS}.CONTROL_MODES.CALCIUM_REACTOR`, offered: isLargeController(this.device) },
      {
        value: MODE.KALKWASSER,
        text: `${TEXTS}.CONTROL_MODES.KALKWASSER`,
        offered: supports(this.device, 'khWarden', 'modeKalkwasserMinFirmware'),
      },
    ].filter(({ value, offered = true }) => offered || value === present);
  });

  /** The pH sensors by the numbers in their names, less one. */
  private readonly phSensors = readBeside(
    sensorsOf(this.device)
      .installed()
      .pipe(
        map((sensors) =>
          sensors
            .filter(({ sensorType }) => sensorType === SensorType.PH)
            .map(({ name }, value): Choice<number> => ({ value, text: name })),
        ),
      ),
    [],
  );
  protected readonly targets = computed(() =>
    this.steersPh()
      ? this.phSensors()
      : [{ value: NO_PUMP, text: `${TEXTS}.CONTROL_NONE` }, ...this.tabs.dosingPumps()],
  );

  protected readonly obsolete = `${TEXTS}.CONTROL_OBSOLETE_INFO${this.tabs.mayTransfer ? '' : '_ZUZUD3'}`;
  protected readonly firmware = (this.tabs.pumpsSince / 100).toFixed(2);
  protected readonly instructions = computed(
    () => `${TEXTS}.CONTROL_INSTRUCTIONS1${this.steersPh() ? '_REACTOR' : ''}`,
  );

  protected heading(index: number): string {
    return this.steersPh() ? '' : `${this.translate.instant(`${TEXTS}.TABLE_CONTROL.INDEX`)} ${index + 1}`;
  }
}
