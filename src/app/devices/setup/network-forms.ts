import { Injectable, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { EMPTY_INTERFACE, interfaceRules, type NetworkInterfaceParas } from '@app/feature/network-interface';
import { editableIf, RecordEditor, shownIf, withinBytes } from '@app/forms';
import { DODEV_DEFS } from '@core/model/codes/device-defs';
import { auth_mode } from '@core/model/wifi-module';
import { deviceName } from '../device-name';
import type { WifiNetwork } from '../wifi-module-api';

const { HF_WSKEY_AUTH_OPEN, HF_WSKEY_AUTH_WPAPSKWPA2PSK } = DODEV_DEFS;

const OWN: NetworkInterfaceParas = { ...EMPTY_INTERFACE, isActive: true, ssid: '', passphrase: '' };
const HOME: NetworkInterfaceParas = {
  ...OWN,
  encryption: HF_WSKEY_AUTH_WPAPSKWPA2PSK,
  dhcp: true,
  ipa_addr: '',
  ipa_subnet: '255.255.255.0',
  ipa_gw: '192.168.1.1',
  ipa_dns: '8.8.8.8',
};

/** A Wi-Fi module tries no longer keys, though it keeps them. */
function networkRules(row: Parameters<typeof interfaceRules>[0]): void {
  withinBytes(row, row.passphrase, () => ({ min: 8, max: 63 }));
  interfaceRules(row);
}

/** What people tell a new device of their home network, and of its own. */
@Injectable()
export class NetworkForms {
  /** The name of the home network is typed, since the device doesn't hear it. */
  readonly enterManualSSID = signal(false);
  /** The device gets addresses of the user's choice. */
  readonly isFixed = form(signal(false));
  private readonly homeEditor = new RecordEditor(HOME);
  readonly home = this.homeEditor.formOfTold((row) => {
    networkRules(row);
    editableIf(row, () => this.enterManualSSID(), [row.ssid]);
    shownIf(row, () => this.enterManualSSID(), [row.encryption]);
    // `isFixed` stands in its place.
    shownIf(row, () => false, [row.dhcp]);
  });

  readonly keepsHotspot = form(signal(false));
  private readonly hotspotEditor = new RecordEditor(OWN);
  readonly hotspot = this.hotspotEditor.formOfTold(networkRules);
  /** What the device is called in the list where it is reached in its own network. */
  readonly hotspotName = form(signal(''), deviceName);

  /** Takes a network that the device hears, or begins with an empty name. Tells whether the network is open to everybody. */
  select({ ssid, encryptionType }: Partial<WifiNetwork>): boolean {
    const isOpen = encryptionType === auth_mode.ENC_TYPE_NONE;
    const encryption = isOpen ? HF_WSKEY_AUTH_OPEN : HF_WSKEY_AUTH_WPAPSKWPA2PSK;
    this.enterManualSSID.set(ssid === undefined);
    this.homeEditor.editFields({ ssid: ssid ?? '', encryption, passphrase: '' });
    return isOpen;
  }

  useAddresses(): void {
    this.homeEditor.editFields({ dhcp: !this.isFixed().value() });
  }

  callHotspot(ssid: string, name: string): void {
    this.hotspotEditor.editFields({ ssid });
    this.hotspotName().value.set(name);
  }

  get homeNetwork(): NetworkInterfaceParas {
    return this.homeEditor.copy();
  }

  /** Nothing unless it is to stay. */
  get ownNetwork(): NetworkInterfaceParas | undefined {
    return this.keepsHotspot().value() ? this.hotspotEditor.copy() : undefined;
  }
}
