import { inject, Injectable, type OnDestroy, signal } from '@angular/core';
import { catchError, defer, from, map, type Observable, switchMap, throwError, timeout } from 'rxjs';
import { CloudCopies } from '@app/cloud/sync/cloud-copies';
import type { NetworkInterfaceParas } from '@app/feature/network-interface';
import { FirmwareCollection } from '@app/services/firmware-collection';
import { FirmwareFile } from '@app/services/firmware-file';
import { CONSTANTS } from '@core/model/constants';
import { type DeviceModel, getModel } from '@core/model/device-models';
import type { QuarvDevice } from '@core/model/quarv-device';
import { readParameters } from '@core/model/read-parameters';
import { ApiAuth, ESPChipModel } from '@core/model/wifi-module';
import { updateQuarvDeviceWithApiWiFiStatus } from '@core/model/wifi-module-status';
import { type HeardNetwork, PhoneWifi } from '@platform/phone-wifi';
import { DeviceConnection } from '../device-connection';
import { QuarvManagedDevicesProvider } from '../managed-devices.provider';
import { newDevice } from '../new-device';
import { WifiModuleApi, type WifiNetwork } from '../wifi-module-api';
import { calmList } from './calm-list';

/** Why the new device can't be set up. Whatever else goes wrong counts as the first one. */
export enum AddDeviceWizardFailure {
  CONNECTION_FAILED = 'CONNECTION_FAILED',
  /** It is of another model than the user has chosen. */
  WRONG_DEVICE = 'WRONG_DEVICE',
  /** The firmware of its Wi-Fi module is too old to be updated by the app. */
  MANUAL_FIRMWARE_UPDATE_REQUIRED = 'MANUAL_FIRMWARE_UPDATE_REQUIRED',
}

const { CONNECTION_FAILED, WRONG_DEVICE, MANUAL_FIRMWARE_UPDATE_REQUIRED } = AddDeviceWizardFailure;

type Chip = 'ESP8266' | 'ESP32';

/** The first firmware of a Wi-Fi module that takes another one from the app. */
const FIRST_UPDATABLE = 7130;
/** What the own Wi-Fi of a new device is called. */
const ACCESS_POINT = /^DUZUDORU-([0-9A-F]{6}|[0-9A-F]{8})$/;
const MORE_SCANS = 3;

/** A device that comes out of its box: reached in its own Wi-Fi, and led from there into the home network. */
@Injectable()
export class AddDeviceWizardProvider implements OnDestroy {
  private readonly modules = inject(WifiModuleApi);
  private readonly firmware = inject(FirmwareCollection);
  private readonly files = inject(FirmwareFile);
  private readonly phone = inject(PhoneWifi);
  private readonly connection = inject(DeviceConnection);
  private readonly devices = inject(QuarvManagedDevicesProvider);

  private readonly endSetUp = inject(CloudCopies).beginSetUp();

  private record = newDevice();
  private chip: Chip = 'ESP8266';
  private readonly images: Partial<Record<Chip, Uint8Array<ArrayBuffer>>> = {};
  /** The device's own Wi-Fi, once it is known. */
  private accessPoint?: string;
  private joining?: Promise<void>;
  /** Where the device was in the home network when it tried that. */
  private address = '';

  readonly foundAPs = signal<readonly HeardNetwork[]>([]);
  readonly wifiNetworks = signal<readonly WifiNetwork[]>([]);

  ngOnDestroy(): void {
    void this.leave().then(this.endSetUp);
  }

  begin(model: DeviceModel): void {
    this.record = newDevice(model);
  }

  /** Loads what the Wi-Fi module may need: in its network the phone has no internet. */
  async downloadLatestWiFiModuleFirmware(): Promise<void> {
    await this.firmware.renew().catch(() => undefined);
    const { Firmware } = this.firmware.catalogue().EspModule;
    const load = async (chip: Chip) => {
      this.images[chip] ??= await this.files.download(Firmware[chip]).catch(() => undefined);
    };
    await Promise.all([load('ESP8266'), load('ESP32')]);
  }

  get modelName(): string {
    return getModel(this.record.DeviceModel)?.Name ?? '';
  }

  get hasFirmware(): boolean {
    return !!this.images[this.chip];
  }

  async uploadWiFiModuleFirmware(): Promise<void> {
    const image = this.images[this.chip];
    if (!image) throw new Error('no firmware');
    await this.modules.upload(this.record.Host, image);
  }

  /** Looks for the Wi-Fi of new devices. Fails where the phone can't. */
  async accessPointScan(): Promise<void> {
    const heard = await this.phone.scan();
    this.foundAPs.update((before) =>
      calmList(
        before,
        heard.filter(({ ssid }) => ACCESS_POINT.test(ssid)),
      ),
    );
  }

  async connectToAccessPoint(ssid = this.accessPoint): Promise<void> {
    if (!ssid) throw new Error('no access point');
    this.accessPoint = ssid;
    this.joining = this.phone.join(ssid, new ApiAuth().authPassphrase);
    await this.joining;
  }

  /** Also leaves a network that the phone is only about to join. */
  async leave(): Promise<void> {
    const { accessPoint, joining } = this;
    this.accessPoint = undefined;
    await joining?.catch(() => undefined);
    if (accessPoint && this.phone.canJoin) await this.phone.leave(accessPoint).catch(() => undefined);
  }

  /** Whether the firmware of the Wi-Fi module is new enough. Fails with an `AddDeviceWizardFailure`. */
  checkDeviceWiFiModuleVersionUpToDate(): Observable<boolean> {
    return this.connected((device) =>
      readParameters(device, { version: 'WIFI_FIRMWAREVERSION', cloudId: 'MYQUARV_ID' }).pipe(
        timeout(CONSTANTS.CONNECT_TIMEOUT_DELAY),
        map(({ version, cloudId }) => {
          const number = ((cloudId?.dataUnsigned ?? 0) & 0xffffff).toString(16).toUpperCase().padStart(6, '0');
          if (cloudId) this.accessPoint ??= `DUZUDORU-${number}`;
          this.chip = device.espChipModel === ESPChipModel.CHIP_ESP32 ? 'ESP32' : 'ESP8266';
          const { dataUnsigned: current = 0 } = version ?? {};
          if (current < FIRST_UPDATABLE) throw MANUAL_FIRMWARE_UPDATE_REQUIRED;
          return current >= this.firmware.catalogue().EspModule.Firmware[this.chip].Version;
        }),
      ),
    );
  }

  async wiFiScan(): Promise<void> {
    let heard: WifiNetwork[] | undefined;
    for (let tries = 0; !heard; tries++) {
      heard = await this.modules.scan(this.record.Host).catch((error) => {
        if (tries < MORE_SCANS) return undefined;
        throw error;
      });
    }
    this.wifiNetworks.update((before) => calmList(before, heard));
  }

  /** Lets the device try the home network. */
  async testConfiguration(home: NetworkInterfaceParas): Promise<void> {
    const { ssid, passphrase, dhcp, ipa_addr, ipa_gw, ipa_subnet } = home;
    this.address = await this.modules.test(this.record.Host, {
      ssid: ssid ?? '',
      passphrase: passphrase ?? '',
      fixed: dhcp ? undefined : { ipa_addr: ipa_addr ?? '', ipa_gw: ipa_gw ?? '', ipa_subnet: ipa_subnet ?? '' },
    });
  }

  /** Sends the device into the home network. Its own one goes, unless it is to stay with other settings. */
  applyConfiguration(home: NetworkInterfaceParas, accessPoint?: NetworkInterfaceParas): Observable<true> {
    const addresses = {
      sta_ipa_addr: home.ipa_addr,
      sta_ipa_subnet: home.ipa_subnet,
      sta_ipa_gw: home.ipa_gw,
      sta_ipa_dns: home.ipa_dns,
    };
    const changes = {
      sta_active: true,
      sta_ssid: home.ssid,
      sta_encryption: home.encryption,
      sta_passphrase: home.passphrase,
      sta_dhcp: home.dhcp,
      ...(!home.dhcp && addresses),
      ap_active: !!accessPoint,
      ...(accessPoint && { ap_ssid: accessPoint.ssid, ap_passphrase: accessPoint.passphrase }),
    };
    return this.connected((device) =>
      from(import('@features/network/network.provider')).pipe(
        map(({ wifiModuleOf }) => wifiModuleOf(device)),
        switchMap((settings) => settings.write(settings.kind.empty, changes)),
      ),
    ).pipe(timeout(CONSTANTS.TIMEOUT_DELAY));
  }

  /** Adds the device to the user's list: as it is reached at home, and in its own Wi-Fi where that stays. */
  saveNewConnections(name: string, nameInAccessPoint?: string): void {
    this.devices.addDevice({ ...this.record, DisplayName: name, Host: this.address });
    if (nameInAccessPoint) this.devices.addDevice({ ...this.record, DisplayName: nameInAccessPoint });
  }

  /** Runs a task on the device, if it is the one that the user has chosen. */
  private connected<T>(task: (device: QuarvDevice) => Observable<T>): Observable<T> {
    const { record } = this;
    return defer(() => this.modules.checkDeviceConnectionAndGetStatus(record.Host)).pipe(
      switchMap((status) => {
        if (status) record.Port = String(status.NetworkServices.mDNS.ws);
        return this.connection.beside(record, (device) => {
          if (status) updateQuarvDeviceWithApiWiFiStatus(device, status);
          else if (record.Port === CONSTANTS.ESP32_WS_SERVER_PORT) device.espChipModel = ESPChipModel.CHIP_ESP32;
          return device.identify().pipe(
            timeout(CONSTANTS.CONNECTION_LOST_DELAY),
            switchMap((isKnown) => {
              if (!isKnown) throw CONNECTION_FAILED;
              record.ProductID = device.productId;
              if (!getModel(record.DeviceModel)?.ProductIds.includes(device.productId!)) throw WRONG_DEVICE;
              return task(device);
            }),
          );
        });
      }),
      catchError((error) => throwError(() => (error in AddDeviceWizardFailure ? error : CONNECTION_FAILED))),
    );
  }
}
