import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { ERROR_DEVICE } from '@app/devices/selected-device';
import { Alerts } from '@app/services/alerts';
import { QUARVDEVICE_CONNECTIONTYPE_WS_MYQUARVRELAY } from '@core/link/connection-types';
import { CONSTANTS } from '@core/model/constants';
import { getModel, getModelOfProduct } from '@core/model/device-models';
import { firmwareText } from '@core/model/firmware-updates';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { ManagedDevice } from '@core/model/managed-device';

/** Tells people why a device could not be connected, and what they can do. */
@Injectable({ providedIn: 'root' })
export class SelectionAlerts {
  private readonly alerts = inject(Alerts);
  private readonly translate = inject(TranslateService);

  tell(error: unknown, record: ManagedDevice): void {
    const { TITLE: header, MESSAGE: message } = this.texts(error, record);
    this.alerts.open({ header, message });
  }

  private texts(error: unknown, record: ManagedDevice): { TITLE: string; MESSAGE: string } {
    const model = getModel(record.DeviceModel)?.Name ?? record.DisplayName ?? '';
    if (error === ERROR_DEVICE.DEVICE_WRONG) {
      const { TITLE, MESSAGE, ADVICE, ADVICE_MODEL } = this.translate.instant('APP.ALERT_WRONG_DEVICE');
      const answered = getModelOfProduct(record.ProductID);
      const advice = answered ? withModel(ADVICE_MODEL, answered.Name) : ADVICE;
      return { TITLE, MESSAGE: `${withModel(MESSAGE, model)}\n\n${advice}` };
    }
    if (error === ERROR_DEVICE.APP_NEEDED) {
      const { TITLE, MESSAGE } = this.translate.instant('DEVICES.ALERT_APP_NEEDED');
      return { TITLE, MESSAGE: withModel(MESSAGE, model) };
    }
    if (error === ERROR_DEVICE.DEVICE_SYSTEM_REQUIREMENTS_ERROR) {
      const { TITLE, MESSAGE } = this.translate.instant('APP.ALERT_SYSTEM_REQUIREMENTS_ERROR');
      return { TITLE, MESSAGE: MESSAGE.replace('#', () => this.requirements(record.DeviceModel)) };
    }
    if (error === ERROR_DEVICE.BEING_UPDATED) return this.translate.instant('DEVICES.ALERT_WITHOUT_FIRMWARE');
    const { TITLE, MESSAGE, ADVICE, ADVICE_CLOUD } = this.translate.instant('DEVICES.ALERT_CONNECTION_FAILED');
    // The page that a device serves has no list, and says itself what to do.
    if (CONSTANTS.RUNNING_AS_WEBINTERFACE) return { TITLE, MESSAGE };
    const isFar = record.ConnectionType === QUARVDEVICE_CONNECTIONTYPE_WS_MYQUARVRELAY;
    return { TITLE, MESSAGE: `${MESSAGE}\n\n${isFar ? ADVICE_CLOUD : ADVICE}` };
  }

  private requirements(model: number): string {
    const { minFirmware, minWifiFirmware_support_myQuarvRelay_com: minWifiFirmware } =
      getValidationParas(model).systemRequirements;
    const { FIRMWARE, WIFI_FIRMWARE } = this.translate.instant('APP.ALERT_SYSTEM_REQUIREMENTS_ERROR');
    const lines = [
      minFirmware && `${FIRMWARE}: ${firmwareText(minFirmware)}`,
      minWifiFirmware && `${WIFI_FIRMWARE}: ${minWifiFirmware}`,
    ];
    return lines.filter(Boolean).join('\n');
  }
}

const withModel = (text: string, model: string): string => text.replace('#deviceModel', () => model);
