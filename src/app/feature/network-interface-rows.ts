import { Component, computed, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { RowGroup, SelectRow, TextRow, ToggleRow, type Told } from '@app/forms';
import {
  authenticationsFor,
  channelsFor,
  encryptionTypesFor,
  type NetworkInterfaceParas,
  OLDER_MODES,
} from './network-interface';

type Form = FieldTree<Told<NetworkInterfaceParas>>;

/** What an interface needs to join a wireless network, or to be one. */
@Component({
  selector: 'app-wireless-rows',
  imports: [RowGroup, SelectRow, TextRow, ToggleRow],
  template: `
    <app-row-group>
      <app-text-row label="NETWORK.VIEWS.SSID" [field]="form().ssid" />
      <app-toggle-row label="NETWORK.VIEWS.HIDE_SSID" [field]="form().ssid_hidden" />
      <app-select-row
        label="NETWORK.VIEWS.ENCRYPTION"
        [field]="form().encryption"
        [choices]="authentications()"
        (ionChange)="authenticationPicked()"
      />
      <app-select-row
        label="NETWORK.VIEWS.ENCRYPTIONTYPE"
        [field]="form().encryptiontype"
        [choices]="encryptionTypes()"
      />
      <app-text-row type="password" label="NETWORK.VIEWS.PASSWORD" [field]="form().passphrase" />
      <app-select-row label="NETWORK.80211" [field]="form().phy_mode" [choices]="modes" />
      <app-select-row label="NETWORK.VIEWS.WIRELESS_CHANNEL" [field]="form().phy_channel" [choices]="channels()" />
    </app-row-group>
  `,
})
export class WirelessRows {
  readonly form = input.required<Form>();

  private readonly values = computed((): NetworkInterfaceParas => this.form()().value());
  protected readonly authentications = computed(() => authenticationsFor(this.values()));
  protected readonly encryptionTypes = computed(() => encryptionTypesFor(this.values()));
  protected readonly channels = computed(() => channelsFor(this.values()));
  protected readonly modes = OLDER_MODES;

  /** Only then: the device may hold another type than the first one. */
  protected authenticationPicked(): void {
    const [first] = this.encryptionTypes();
    if (this.values().encryptiontype !== null && first) this.form().encryptiontype().controlValue.set(first.value);
  }
}

/** The addresses of an interface. */
@Component({
  selector: 'app-address-rows',
  imports: [RowGroup, TextRow, ToggleRow],
  template: `
    <app-row-group heading="NETWORK.VIEWS.GROUPS.IP">
      <app-toggle-row label="NETWORK.VIEWS.DHCP" [field]="form().dhcp" />
      <app-text-row type="url" label="NETWORK.VIEWS.IP" [field]="form().ipa_addr" />
      <app-text-row type="url" label="NETWORK.VIEWS.SUBNET" [field]="form().ipa_subnet" />
      <app-text-row type="url" label="NETWORK.VIEWS.GATEWAY" [field]="form().ipa_gw" />
      <app-text-row type="url" label="NETWORK.VIEWS.DNS" [field]="form().ipa_dns" />
      <app-text-row type="url" label="NETWORK.VIEWS.DNS2" [field]="form().ipa_dns2" />
    </app-row-group>
  `,
})
export class AddressRows {
  readonly form = input.required<Pick<Form, 'dhcp' | 'ipa_addr' | 'ipa_subnet' | 'ipa_gw' | 'ipa_dns' | 'ipa_dns2'>>();
}
