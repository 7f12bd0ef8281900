import { Injectable, inject } from '@angular/core';
import { CONSTANTS } from '@core/model/constants';
import { isValidHostname, isValidIp } from '@core/model/validation-predicates';
import { ApiAuth, type auth_mode } from '@core/model/wifi-module';
import { getApiWiFiStatus, type Status } from '@core/model/wifi-module-status';
import { Http, type HttpRequest } from '@platform/http';
import type { HeardNetwork } from '@platform/phone-wifi';

/** A wireless network as a module hears it. A hidden one has no name. */
export interface WifiNetwork extends HeardNetwork {
  readonly encryptionType: auth_mode;
}

/** How a module is to join a network. Without an address it asks the network for one. */
export interface WifiSettings {
  readonly ssid: string;
  readonly passphrase: string;
  readonly fixed?: { readonly ipa_addr: string; readonly ipa_gw: string; readonly ipa_subnet: string };
}

/** Where a module takes files for itself. */
export type ModulePath = 'update' | 'uploadwebcontent';

/** The module has answered that it doesn't do what it was asked for. */
export class ModuleRefusal extends Error {
  constructor(
    path: string,
    readonly status: number,
  ) {
    super(`${path}: status ${status}`);
  }

  get isOfLogin(): boolean {
    return this.status === 401;
  }
}

/** What each takes at most, in milliseconds. A module answers a test or a new firmware only once it is done with it. */
const LIMITS = { test: 70_000, upload: 240_000 };

/** Speaks with the Wi-Fi modules of devices. Each call fails when there is no answer, or another one than it asks for. */
@Injectable({ providedIn: 'root' })
export class WifiModuleApi {
  private readonly http = inject(Http);

  /** None when the module doesn't answer twice in a row: many are reached all the same. */
  async checkDeviceConnectionAndGetStatus(host?: string): Promise<Status | undefined> {
    return this.status(host)
      .catch(() => this.status(host))
      .catch(() => undefined);
  }

  async status(host?: string): Promise<Status> {
    const answer = await (await this.ask(host, 'api_wifi/v1/status')).text();
    if (!answer) throw new Error('empty status');
    return getApiWiFiStatus(answer);
  }

  /** The networks around the device. */
  async scan(host?: string): Promise<WifiNetwork[]> {
    return (await this.ask(host, 'api_wifi/v1/wifi_scan')).json();
  }

  /** Lets the module join a network for a moment. Tells the address that it has there. */
  async test(host: string | undefined, { ssid, passphrase, fixed }: WifiSettings): Promise<string> {
    const body = new URLSearchParams({ sta_ssid: ssid, sta_passphrase: passphrase, dhcp: fixed ? '0' : '1' });
    if (fixed) {
      body.set('sta_ipa_addr', fixed.ipa_addr);
      body.set('sta_ipa_gw', fixed.ipa_gw);
      body.set('sta_ipa_subnet', fixed.ipa_subnet);
    }
    const request = { method: 'POST', headers: headersFor(new ApiAuth()), body, limit: LIMITS.test };
    const { sta_ipa_addr } = await (await this.ask(host, 'api_wifi/v1/wifi_config_test', request)).json();
    if (!isValidIp(sta_ipa_addr ?? '')) throw new Error('no address in that network');
    return sta_ipa_addr;
  }

  /** Whether the module takes this login. Fails when it can't be updated now. */
  async login(host: string | undefined, auth: ApiAuth): Promise<boolean> {
    const { ok, status } = await this.send(host, 'update', { headers: headersFor(auth) });
    if (!ok && status !== 401 && status !== 404) throw new ModuleRefusal('login', status);
    return status !== 401;
  }

  /** Gives the module a new firmware. It restarts then, which may cost its answer. */
  async upload(host: string | undefined, image: Uint8Array<ArrayBuffer>): Promise<void> {
    const reply = await this.sendFile(host, 'update', firmwareImage(image), new ApiAuth(), LIMITS.upload);
    if (!reply.ok) throw new ModuleRefusal('update', reply.status);
  }

  /** Gives the module a file for itself, whose name tells what it is. The reply, whatever its status. */
  sendFile(host: string | undefined, path: ModulePath, file: File, auth: ApiAuth, limit: number): Promise<Response> {
    return this.send(host, path, { method: 'POST', headers: headersFor(auth), body: formWith('', file), limit });
  }

  /** Gives the module a firmware for its device: a file, or the link at which it fetches one by itself. */
  async transfer(host: string | undefined, firmware: File | string, auth: ApiAuth): Promise<void> {
    const request = { method: 'POST', headers: headersFor(auth) };
    if (typeof firmware === 'string')
      await this.ask(host, 'api_wifi/v1/hfu/download.mhx', { ...request, body: formWith('Url', firmware) });
    else
      await this.ask(host, 'api_wifi/v1/hfu/firmware.mhx', {
        ...request,
        body: formWith('', firmware),
        limit: LIMITS.upload,
      });
  }

  /** Lets the module write the firmware that it has into its device, or give up what it is doing with it. */
  async install(host: string | undefined, step: 'begin' | 'end', auth: ApiAuth): Promise<void> {
    await this.ask(host, `api_wifi/v1/hfu/${step}`, { headers: headersFor(auth) });
  }

  private async ask(host: string | undefined, path: string, request?: Partial<HttpRequest>): Promise<Response> {
    const reply = await this.send(host, path, request);
    if (!reply.ok) throw new ModuleRefusal(path, reply.status);
    return reply;
  }

  private async send(host = '', path: string, request?: Partial<HttpRequest>): Promise<Response> {
    if (!isValidIp(host) && !isValidHostname(host)) throw new Error('no valid host');
    return this.http.send({ limit: CONSTANTS.CONNECTION_LOST_DELAY, ...request, url: `http://${host}/${path}` });
  }
}

export const firmwareImage = (content: Uint8Array<ArrayBuffer> | File): File =>
  new File([content], 'firmware.bin', { type: 'application/octet-stream' });

function formWith(name: string, content: string | File): FormData {
  const form = new FormData();
  form.append(name, content);
  return form;
}

const headersFor = ({ authUserName, authPassphrase }: ApiAuth) => ({
  authorization: `Basic ${btoa(`${authUserName}:${authPassphrase}`)}`,
  'cache-control': 'no-cache',
});
