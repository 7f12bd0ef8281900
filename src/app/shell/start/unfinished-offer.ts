import { inject, Injectable } from '@angular/core';
import { type UnfinishedBusUpdate, UnfinishedWork } from '@app/devices/unfinished-work';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { CURRENT_DEVICE } from '@app/services/current-device';
import { FirmwareCollection } from '@app/services/firmware-collection';
import { LoggingProvider } from '@app/services/logging';
import { isMyQuarvConnectionType } from '@core/link/connection-types';
import { MXBDeviceInfo } from '@core/model/mxb-device-info';
import type { QuarvDevice } from '@core/model/quarv-device';
import { BackupAndRestoreWizardModal } from '@features/backup/pages';
import { MXBFirmwareUpdateWizardModal } from '@features/firmware/pages';

/** Offers to finish what was broken off in a device, once that is connected again. */
@Injectable({ providedIn: 'root' })
export class UnfinishedOffer {
  private readonly unfinished = inject(UnfinishedWork);
  private readonly modals = inject(Modals);
  private readonly alerts = inject(Alerts);
  private readonly collection = inject(FirmwareCollection);
  private readonly logging = inject(LoggingProvider);
  private readonly currentDevice = inject(CURRENT_DEVICE);

  /** Never fails: the device is connected, whatever comes of it. */
  async make(device: QuarvDevice): Promise<void> {
    try {
      if (device.isWritable()) await this.offer(device);
    } catch (error) {
      this.logging.log('appEvents', `unfinished work: ${error}`);
    }
  }

  private async offer(device: QuarvDevice): Promise<void> {
    // The cloud passes on no firmware: that waits until people are at home.
    const isFar = isMyQuarvConnectionType(device.socket.getConnectionType());
    for (const update of isFar ? [] : await this.unfinished.busUpdates(device)) await this.offerUpdate(device, update);
    // Last, since it ends with a new connection.
    const isBrokenOff = !!(await this.unfinished.load('restore', device));
    if (isBrokenOff && this.isHere(device)) await this.modals.open(BackupAndRestoreWizardModal, { Mode: 'FINISH' });
  }

  private async offerUpdate(device: QuarvDevice, update: UnfinishedBusUpdate): Promise<void> {
    if (!this.isHere(device)) return;
    const { type, serialNumber } = update;
    const name = MXBDeviceInfo.getDeviceName(type);
    const isWanted = await this.alerts.ask('APP.UNFINISHED_BUS_UPDATE.MESSAGE', { device: name });
    if (!this.isHere(device)) return;
    // Another phone may have finished it: the controller lists a device without firmware as before.
    if (!isWanted) return this.unfinished.forgetBusUpdate(device, update);
    // Where there is none to download, people have the file.
    const isInCatalogue = this.collection
      .catalogue()
      .QuarvDevice.some(({ MxbDeviceType, DownloadUrl }) => MxbDeviceType.includes(type) && DownloadUrl.length);
    const MXBDevice = { Type: type, Serialnumber: serialNumber, deviceName: name };
    await this.modals.open(MXBFirmwareUpdateWizardModal, isInCatalogue ? { MXBDevice } : {});
  }

  /** While people were asked, they may have gone to another device, for which the wizards would work. */
  private isHere(device: QuarvDevice): boolean {
    return this.currentDevice.get() === device;
  }
}
