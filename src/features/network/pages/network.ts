import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { LinkRow, type PageLink } from '@app/feature/link-row';
import { wifiModes } from '@app/feature/network-interface';
import { AddressRows } from '@app/feature/network-interface-rows';
import { type Choice, NumberRow, RowGroup, SegmentRow, SelectRow, SettingsForm, TextRow, ValueRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { FirmwareCollection } from '@app/services/firmware-collection';
import { PageHeader } from '@app/widgets/page-header';
import { isMyQuarvConnectionType } from '@core/link/connection-types';
import { DODEV_DEFS, MEDRIX4_DEFS } from '@core/model/codes/device-defs';
import { CONSTANTS } from '@core/model/constants';
import { Family } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { InterfaceRow } from '../interface-row';
import { NetworkEditor } from '../network-editor';
import { INTERFACE_NAMES, type InterfaceKind, type NetworkPagePara } from '../network-model';
import { InterfaceConfigurationModal } from '../pages';

/** How the device joins networks, and what it offers there. */
@Component({
  selector: 'app-network',
  imports: [
    AddressRows,
    InterfaceRow,
    LinkRow,
    NumberRow,
    PageHeader,
    RowGroup,
    SegmentRow,
    SelectRow,
    SettingsForm,
    TextRow,
    TranslatePipe,
    ValueRow,
  ],
  providers: [NetworkEditor],
  templateUrl: './network.html',
})
export class NetworkPage extends DetailsPage<NetworkPagePara> {
  private readonly device = inject(DEVICE);
  private readonly modals = inject(Modals);
  private readonly firmware = inject(FirmwareCollection);
  protected readonly editor = inject(NetworkEditor);
  protected readonly form = this.editor.form;
  protected readonly settings = this.editor.copy;
  protected readonly names = INTERFACE_NAMES;

  protected readonly addresses = {
    dhcp: this.form.sta_dhcp,
    ipa_addr: this.form.sta_ipa_addr,
    ipa_subnet: this.form.sta_ipa_subnet,
    ipa_gw: this.form.sta_ipa_gw,
    ipa_dns: this.form.sta_ipa_dns,
    ipa_dns2: this.form.sta_ipa_dns2,
  };
  protected readonly modes: Choice<number>[] = [
    { value: 1, text: 'NETWORK.WIFI' },
    { value: 0, text: 'NETWORK.LAN' },
  ];
  protected readonly wifiModes = wifiModesOf(this.device.family);
  protected readonly timezones: Choice<number>[] = Array.from({ length: 27 }, (_, i) => ({
    value: i - 13,
    text: `UTC ${i < 13 ? '' : '+'}${i - 13}`,
  }));

  protected readonly update: PageLink = {
    page: 'firmware-update-modal',
    text: 'SHARED.BUTTONS.UPDATE',
    isModal: true,
    isHarmless: true,
    when: ({ espChipModel }) =>
      (this.settings().wifiFirmwareVersion ?? Infinity) < this.firmware.ofModule(espChipModel).Version,
    inputs: () => ({ target: 'WiFi-Firmware', wifiFirmware: this.settings().wifiFirmwareVersion }),
  };
  protected readonly fileTransfer: PageLink = {
    page: 'file-upload-modal',
    text: 'NETWORK.WIZARD_FILE_TRANSFER.TITLE',
    isModal: true,
    // It needs a direct way to the device, and the password that this one tells.
    when: ({ socket }) =>
      this.editor.kind.tellsPasswords &&
      !CONSTANTS.RUNNING_AS_WEBINTERFACE_MYQUARV &&
      !isMyQuarvConnectionType(socket.getConnectionType()),
    inputs: () => ({
      authUser: this.editor.kind.adminUser,
      authPassword: this.editor.stored.WebinterfaceAdminPW,
    }),
  };
  protected readonly notifications: PageLink = {
    page: 'notifications',
    text: 'NETWORK.NOTIFICATIONS',
    when: (device) => supports(device, 'pushNotificationsValidation', 'minFirmware'),
  };

  protected async edit(kind: InterfaceKind): Promise<void> {
    const changes = await this.modals.open(InterfaceConfigurationModal, { kind, settings: this.settings() });
    if (changes) this.editor.editFields(changes);
  }
}

/** The Roder2 numbers them otherwise. */
function wifiModesOf(family: Family): Choice<number>[] {
  const { HF_WMOD_11B: B, HF_WMOD_11BG: BG, HF_WMOD_11BGN: BGN } = family === Family.Roder2 ? DODEV_DEFS : MEDRIX4_DEFS;
  return wifiModes({ B, BG, BGN });
}
