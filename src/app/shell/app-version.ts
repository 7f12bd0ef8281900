import { Injectable, inject } from '@angular/core';
import { CONSTANTS } from '@core/model/constants';
import { DeviceInfo } from '@platform/device-info';

/** The version that people see: that of the installed app, or the one built in. */
@Injectable({ providedIn: 'root' })
export class AppVersion {
  readonly number = inject(DeviceInfo)
    .appVersion()
    .catch((): string => CONSTANTS.APP_VERSION_NUMBER_AS_STRING);
}
