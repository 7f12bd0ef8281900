/*
 * Shows the installed firmware version beside the newest known one, and offers ways to install
 * that. `target` says whether it is about the device or its Wi-Fi module, and `isOfModule` passes
 * this on to the versions, the instructions and the link. A button hands over to a wizard through
 * `goTo`; the instructions appear where the target has no wizard. `device` and `record` are taken
 * once, at creation, so `goTo` still has the record after the connection has ended.
 */
import { Component, computed, inject, input, type InputSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { DevicesPage } from '@app/devices/pages';
import { RowGroup, ValueRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { Navigation } from '@app/navigation/navigation';
import type { Page } from '@app/navigation/page';
import { CURRENT_DEVICE } from '@app/services/current-device';
import { FirmwareCollection } from '@app/services/firmware-collection';
import { MarkupText } from '@app/widgets/markup-text';
import { ModalFrame } from '@app/widgets/modal-frame';
import {
  firmwareText,
  isNetworkModuleFirmwareUpdateInAppAvailable,
  isQuarvDeviceFirmwareUpdateAvailable,
} from '@core/model/firmware-updates';
import { ManagedDevice } from '@core/model/managed-device';
import { InAppBrowser } from '@platform/in-app-browser';
import { NetworkModuleUpdateInAppModal, QuarvDeviceFirmwareUpdateModal } from '../pages';

/** Whose firmware it is about: that of the device, or of its Wi-Fi module. */
export enum FirmwareTarget {
  QUARVDEVICE = 'Firmware',
  NETWORK_MODULE = 'WiFi-Firmware',
}

/** Tells of newer firmware, and leads to where it is installed: by a wizard of the app, or by other means. */
@Component({
  selector: 'app-firmware-update-modal',
  imports: [IonButton, MarkupText, ModalFrame, RowGroup, TranslatePipe, ValueRow],
  template: `
    <app-modal-frame action="" [heading]="'APP.MODAL_FIRMWARE_UPDATE.TITLE' | translate">
      <div class="page">
        <app-row-group>
          @if (currentFirmware(); as version) {
            <app-value-row label="APP.MODAL_FIRMWARE_UPDATE.VERSIONCHECK.CURRENT_VERSION" [value]="version" />
          }
          <app-value-row label="APP.MODAL_FIRMWARE_UPDATE.VERSIONCHECK.AVAILABLE_VERSION" [value]="newFirmware()" />
        </app-row-group>
        @if (updatesDevice) {
          <ion-button expand="block" (click)="goTo(pages.device)">
            {{ 'APP.MODAL_FIRMWARE_UPDATE.BTN_GOTO_QUARVDEVICEFIRMWAREUPDATE_PAGE' | translate }}
          </ion-button>
        }
        @if (updatesModule()) {
          <ion-button expand="block" (click)="goTo(pages.module)">
            {{ 'APP.MODAL_FIRMWARE_UPDATE.BTN_GOTO_NETWORKMODULEUPDATEINAPP_PAGE' | translate }}
          </ion-button>
        }
        @if (showInstructions()) {
          <p
            [markup]="
              isOfModule()
                ? 'APP.MODAL_FIRMWARE_UPDATE.WIFI_MODULE.INSTRUCTION'
                : 'APP.MODAL_FIRMWARE_UPDATE.DEVICE.INSTRUCTION'
            "
          ></p>
          <ion-button expand="block" fill="outline" (click)="openURL()">
            {{ 'APP.MODAL_FIRMWARE_UPDATE.BTN_INSTRUCTION' | translate }}
          </ion-button>
        }
      </div>
    </app-modal-frame>
  `,
  styles: `
    ion-button {
      margin-top: var(--app-pad);
    }
    p {
      line-height: 1.5;
    }
  `,
})
export class FirmwareUpdateModalPage {
  /**
   * The template type accepts the plain strings "Firmware" and "WiFi-Firmware" as well as the
   * enum's members, so a caller needn't import the enum.
   */
  readonly target = input<`${FirmwareTarget}`>(FirmwareTarget.QUARVDEVICE);
  /** That of the Wi-Fi module, as far as it is known. */
  readonly wifiFirmware = input<number>();

  private readonly modals = inject(Modals);
  private readonly navigation = inject(Navigation);
  private readonly browser = inject(InAppBrowser);
  private readonly translate = inject(TranslateService);
  private readonly collection = inject(FirmwareCollection);
  private readonly currentDevice = inject(CURRENT_DEVICE);
  /**
   * The modal has to be opened while a device is current: the versions are read from this field
   * without a check for null.
   */
  private readonly device = this.currentDevice.get()!;
  /**
   * An empty record takes the place of a missing one, so that the checks for the wizards and
   * `goTo` have an object to work with.
   */
  private readonly record = this.currentDevice.managedDevice ?? new ManagedDevice();

  protected readonly pages = { device: QuarvDeviceFirmwareUpdateModal, module: NetworkModuleUpdateInAppModal };
  protected readonly isOfModule = computed(() => this.target() === FirmwareTarget.NETWORK_MODULE);
  /**
   * Undefined while the module's version isn't known; the template then leaves out the row.
   */
  protected readonly currentFirmware = computed(() =>
    this.isOfModule() ? this.wifiFirmware()?.toString() : firmwareText(this.device.firmwareVersion),
  );
  /**
   * The newest version for the module is looked up by its chip model, whereas the device brings
   * its own.
   */
  protected readonly newFirmware = computed(() =>
    this.isOfModule()
      ? `${this.collection.ofModule(this.device.espChipModel).Version}`
      : firmwareText(this.device.latestFirmwareVersion),
  );
  // Each wizard is offered where it works.
  protected readonly updatesDevice = isQuarvDeviceFirmwareUpdateAvailable(this.record, this.device);
  /**
   * This has to be computed, because inputs aren't set yet when the fields are initialized.
   * `updatesDevice` can be a plain value, as it depends on no input.
   */
  protected readonly updatesModule = computed(
    () => this.isOfModule() && isNetworkModuleFirmwareUpdateInAppAvailable(this.record),
  );
  /**
   * For the module, an available wizard hides the instructions, and a missing one shows them. For
   * the device `updatesDevice` decides in the same way.
   */
  protected readonly showInstructions = computed(() =>
    this.isOfModule() ? !this.updatesModule() : !this.updatesDevice,
  );

  /** The wizards speak with the Wi-Fi module alone: the list of devices ends the connection. */
  protected async goTo(page: Page<{ quarvDeviceConnection: InputSignal<ManagedDevice> }>): Promise<void> {
    // The order matters: this modal closes first, then the list of devices becomes the root, and
    // only then the wizard opens above it. Without the awaits it could open while the old page is
    // still being left.
    await this.modals.close();
    await this.navigation.root(DevicesPage);
    await this.modals.open(page, { quarvDeviceConnection: this.record });
  }

  protected openURL(): void {
    // The addresses are translations themselves, so each language can lead to its own page. The
    // module and the device have separate ones.
    const key = this.isOfModule() ? 'URLS.DOWNLOADS.ESP_UPDATE' : 'URLS.DOWNLOADS.KMT';
    void this.browser.open(this.translate.instant(key));
  }
}
