import { computed, inject, Injectable } from '@angular/core';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import { supports } from '@core/model/limits/supports';
import { AnalyserTabsProvider } from '../analyser-tabs.provider';
import { IonWardenSensorDetailsModal } from '../pages';
import type { IonWardenPara } from './ion-warden-model';
import { controlRules, hasPrecisionSwitch, settingsRules } from './ion-warden-rules';
import { ionWardensOf } from './ion-warden.provider';
import { sensorInUse } from './pel-sensor';

const NO_SENSOR = 'WARDEN.ION_WARDEN.ALERT_ACTIVATE_SENSOR.MESSAGE';

/** The analyser that the settings tab and the control tab edit. */
@Injectable()
export class IonWardenTabsProvider extends AnalyserTabsProvider<IonWardenPara> {
  private readonly modals = inject(Modals);
  private readonly alerts = inject(Alerts);
  protected readonly command = DEVICE_DEFS.SF_IONWSTARTACTION;
  protected readonly actsWith = ['pumpChannelReferenceA', 'pumpChannelReferenceB', 'highPrecisionMode'] as const;
  readonly settings = this.formFor(settingsRules(this.device));
  readonly control = this.formFor(controlRules(this.device, this.copy));

  readonly knowsItsSensors = supports(this.device, 'ionWarden', 'sensorDetailsMinFirmware');
  readonly sensor = computed(() => sensorInUse(this.stored.pelSensorData));

  constructor() {
    super(ionWardensOf);
  }

  /** Without a sensor the analyser stays off, and people are led to where they activate one. */
  readonly mayEnable = async (on: boolean): Promise<boolean> => {
    if (!on || !this.knowsItsSensors || this.sensor()) return true;
    if (await this.alerts.ask(NO_SENSOR)) this.showSensors();
    return false;
  };

  showSensors(): void {
    void this.modals.open(IonWardenSensorDetailsModal, { activated: () => this.refresh() });
  }

  /** Firmware without the switch may still have it off. */
  override writePage(): void {
    if (this.savable() && !hasPrecisionSwitch(this.device) && !this.copy().highPrecisionMode)
      this.editFields({ highPrecisionMode: true });
    super.writePage();
  }
}
