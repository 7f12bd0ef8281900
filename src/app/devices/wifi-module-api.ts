import { Injectable, inject } from '@angular/core';
import { CONSTANTS } from '@core/model/constants';
import { IsValidHostname, IsValidIp } from '@core/model/validation-predicates';
import { getApiWiFiStatus, type Status } from '@core/model/wifi-module-status';
import { Http } from '@platform/http';

/** Asks the Wi-Fi modules of devices. */
@Injectable({ providedIn: 'root' })
export class WifiModuleApi {
  private readonly http = inject(Http);

  /** None when the module doesn't answer twice in a row: many are reached all the same. */
  async checkDeviceConnectionAndGetStatus(host?: string): Promise<Status | undefined> {
    return this.status(host)
      .catch(() => this.status(host))
      .catch(() => undefined);
  }

  async status(host = ''): Promise<Status> {
    if (!IsValidIp(host) && !IsValidHostname(host)) throw new Error('no valid host');
    const url = `http://${host}/api_wifi/v1/status`;
    const reply = await this.http.send({ url, limit: CONSTANTS.CONNECTION_LOST_DELAY });
    const answer = await reply.text();
    if (!reply.ok || !answer) throw new Error(`${url}: status ${reply.status}`);
    return getApiWiFiStatus(answer);
  }
}
