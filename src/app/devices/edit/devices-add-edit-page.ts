import { Component, inject, input, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { exhaustMap, timer } from 'rxjs';
import { LinkRow, type PageLink } from '@app/feature/link-row';
import { NO_DEVICE_NEEDED, RowGroup, SettingsForm, TextRow } from '@app/forms';
import { askBeforeLeaving, Navigation } from '@app/navigation/navigation';
import { Alerts } from '@app/services/alerts';
import { LoggingProvider } from '@app/services/logging';
import { PageHeader } from '@app/widgets/page-header';
import {
  isNetworkModuleFirmwareUpdateInAppAvailable,
  isQuarvDeviceFirmwareUpdateOfferable,
} from '@core/model/firmware-updates';
import { NetworkModuleUpdateInAppModal, QuarvDeviceFirmwareUpdateModal } from '@features/firmware/pages';
import { ConnectionRows } from './connection-rows';
import { DeviceEditor } from './device-editor';

/** How a device of the list is called and reached. */
@Component({
  selector: 'app-devices-add-edit',
  imports: [ConnectionRows, IonButton, LinkRow, PageHeader, RowGroup, SettingsForm, TextRow, TranslatePipe],
  providers: [DeviceEditor, NO_DEVICE_NEEDED],
  templateUrl: './devices-add-edit-page.html',
  styles: `
    app-row-group {
      margin-top: var(--app-pad);
    }
  `,
})
export class DevicesAddEditPage implements OnInit {
  readonly deviceIndex = input<number>();

  protected readonly editor = inject(DeviceEditor);
  private readonly inputs = () => ({ quarvDeviceConnection: this.editor.edited() });
  protected readonly updates: readonly PageLink[] = [
    {
      page: QuarvDeviceFirmwareUpdateModal.name,
      text: 'APP.MODAL_FIRMWARE_UPDATE.BTN_GOTO_QUARVDEVICEFIRMWAREUPDATE_PAGE',
      isModal: true,
      when: () => isQuarvDeviceFirmwareUpdateOfferable(this.editor.edited(), this.editor.isEsp32Module().value()),
      inputs: this.inputs,
    },
    {
      page: NetworkModuleUpdateInAppModal.name,
      text: 'APP.MODAL_FIRMWARE_UPDATE.BTN_GOTO_NETWORKMODULEUPDATEINAPP_PAGE',
      isModal: true,
      when: () => isNetworkModuleFirmwareUpdateInAppAvailable(this.editor.edited()),
      inputs: this.inputs,
    },
  ];
  private readonly navigation = inject(Navigation);
  private readonly alerts = inject(Alerts);
  private readonly logging = inject(LoggingProvider);

  constructor() {
    askBeforeLeaving(() => this.editor.changed());
    timer(500, 2000)
      .pipe(
        exhaustMap(() => this.editor.detect()),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  ngOnInit(): void {
    this.editor.open(this.deviceIndex());
  }

  protected save(): void {
    this.logging.log('userActions', 'devices-add-edit update device');
    this.editor.save();
    void this.navigation.back();
  }

  protected async showConfirm(): Promise<void> {
    if (!(await this.alerts.ask('DEVICES.VIEW_ADD_EDIT.CONFIRM_REMOVE.MESSAGE'))) return;
    this.editor.remove();
    await this.navigation.back();
  }
}
