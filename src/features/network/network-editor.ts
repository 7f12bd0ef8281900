import { inject, Injectable } from '@angular/core';
import { required } from '@angular/forms/signals';
import { DevicesPage } from '@app/devices/pages';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { addressRules } from '@app/feature/network-interface';
import { deviceText, editableIf, hostAddress, limitsOf, wholeNumber, within } from '@app/forms';
import { Navigation } from '@app/navigation/navigation';
import { OverlaysProvider } from '@app/services/overlays';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { NETWORK_KINDS } from './network-codes';
import { type NetworkPagePara, withoutIdleAddresses } from './network-model';
import { mayKnowPasswords, networkOf } from './network.provider';

const { WIFI_MODULE, OLDER_WIFI_MODULE } = NETWORK_KINDS;

@Injectable()
export class NetworkEditor extends DeviceRecordEditor<NetworkPagePara> {
  private readonly overlays = inject(OverlaysProvider);
  private readonly navigation = inject(Navigation);
  readonly kind = networkOf(this.device).kind;
  /** Of the newer Wi-Fi module each interface has its own addresses, in its modal. */
  readonly hasOneAddress = this.kind !== WIFI_MODULE;
  private isAsking = false;

  readonly form = this.formOfTold((row) => {
    const { network: limits } = getValidationParas(this.device);
    if (this.hasOneAddress) {
      // A device without Wi-Fi has nothing else.
      const isClient = ({ sta_active }: { sta_active: boolean | null }) => sta_active !== false;
      editableIf(row, isClient, [row.sta_dhcp]);
      addressRules(row, (record) => isClient(record) && !record.sta_dhcp, [
        ...[row.sta_ipa_addr, row.sta_ipa_subnet, row.sta_ipa_gw, row.sta_ipa_dns],
      ]);
    }
    // As long as the device uses its cable.
    editableIf(row, ({ wifiEnabled }) => wifiEnabled !== 0, [row.sta_active, row.ap_active]);

    deviceText(row.ntpHost, () => limits.ntpHostMaxLength);
    hostAddress(row.ntpHost);
    within(row.ntp_interval, () => limitsOf(limits, 'ntpInterval'));
    within(row.WebinterfacePort, () => limitsOf(limits, 'port'));
    for (const number of [row.ntp_interval, row.WebinterfacePort]) wholeNumber(number);
    deviceText(row.WebinterfaceWebcamAddress, () => limits.webcamMaxLength);
    deviceText(row.external_web_address, () => limits.externalWebaddressMaxLength);
    const passwords = [row.WebinterfaceAdminPW, row.WebinterfaceGuestPW];
    for (const password of passwords) {
      required(password);
      deviceText(password, () => limits.webinterfacePasswordMaxLength);
    }
    editableIf(row, () => mayKnowPasswords(this.device), passwords);
  });

  constructor() {
    super(networkOf);
  }

  /** The older Wi-Fi module is either a client or an access point. */
  override editFields(changes: Partial<NetworkPagePara>): void {
    const { sta_active = !changes.ap_active, ap_active = !sta_active } = changes;
    const isSwitched = 'sta_active' in changes || 'ap_active' in changes;
    super.editFields(this.kind === OLDER_WIFI_MODULE && isSwitched ? { ...changes, sta_active, ap_active } : changes);
  }

  /** Asks first, since the device leaves its network. */
  override writePage(): void {
    if (!this.savable() || this.isAsking) return;
    this.copy.update((edited) => withoutIdleAddresses(edited, this.stored));
    if (!this.rows().some((row) => Object.keys(row.changes()).length)) return super.writePage();
    this.isAsking = true;
    void this.overlays
      .networkSaveWarning(this.isUnreachable())
      .then((isWanted) => isWanted && super.writePage())
      .finally(() => (this.isAsking = false));
  }

  protected override saved(): void {
    void this.navigation.root(DevicesPage, { alertName: 'DEVICES.ALERT_NETWORK_SETTINGS_SAVED' });
  }

  /** With none of its interfaces on, nobody reaches the device any more. */
  private isUnreachable(): boolean {
    const { sta_active, ap_active, eth_mode } = this.copy();
    return sta_active === false && !ap_active && !eth_mode;
  }
}
