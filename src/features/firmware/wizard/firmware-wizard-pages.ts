import { Component, inject, input } from '@angular/core';
import type { ManagedDevice } from '@core/model/managed-device';
import { DeviceFirmwareWizard } from './device-firmware-wizard';
import { FirmwareWizardFrame } from './firmware-wizard-frame';
import { ModuleFirmwareWizard } from './module-firmware-wizard';

/** Leads through the update of a device by its Wi-Fi module. */
@Component({
  selector: 'app-quarv-device-firmware-update',
  imports: [FirmwareWizardFrame],
  providers: [DeviceFirmwareWizard],
  template: '<app-firmware-wizard-frame [wizard]="wizard" [device]="wizard" />',
})
export class QuarvDeviceFirmwareUpdatePage {
  readonly quarvDeviceConnection = input.required<ManagedDevice>();
  /** The new firmware is installed. */
  declare readonly result?: boolean;
  protected readonly wizard = inject(DeviceFirmwareWizard);

  constructor() {
    this.wizard.record = this.quarvDeviceConnection;
  }
}

/** Leads through the update of a Wi-Fi module itself. */
@Component({
  selector: 'app-network-module-update-in-app',
  imports: [FirmwareWizardFrame],
  providers: [ModuleFirmwareWizard],
  template: '<app-firmware-wizard-frame [wizard]="wizard" />',
})
export class NetworkModuleUpdateInAppPage {
  readonly quarvDeviceConnection = input.required<ManagedDevice>();
  /** The new firmware is installed. */
  declare readonly result?: boolean;
  protected readonly wizard = inject(ModuleFirmwareWizard);

  constructor() {
    this.wizard.record = this.quarvDeviceConnection;
  }
}
