import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { type UnfinishedBusUpdate, UnfinishedWork } from '@app/devices/unfinished-work';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { FirmwareCollection } from '@app/services/firmware-collection';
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
  private readonly translate = inject(TranslateService);

  async make(device: QuarvDevice): Promise<void> {
    if (!device.isWritable()) return;
    if (await this.unfinished.load('restore', device)) await this.modals.open(BackupAndRestoreWizardModal, { Mode: 2 });
    const update = await this.unfinished.load<UnfinishedBusUpdate>('busUpdate', device);
    if (update) await this.offerUpdate(device, update);
  }

  private async offerUpdate(device: QuarvDevice, { type, serialNumber }: UnfinishedBusUpdate): Promise<void> {
    const name = MXBDeviceInfo.getDeviceName(type);
    const { TITLE, MESSAGE } = this.translate.instant('APP.UNFINISHED_BUS_UPDATE', { device: name });
    // Another phone may have finished it: the controller lists a device without firmware as before.
    if (!(await this.alerts.ask(TITLE, MESSAGE))) return this.unfinished.forget('busUpdate', device);
    // Where there is none to download, people have the file.
    const isInCatalogue = this.collection
      .catalogue()
      .QuarvDevice.some(({ MxbDeviceType, DownloadUrl }) => MxbDeviceType.includes(type) && DownloadUrl.length);
    const MXBDevice = { Type: type, Serialnumber: serialNumber, deviceName: name };
    await this.modals.open(MXBFirmwareUpdateWizardModal, isInCatalogue ? { MXBDevice } : {});
  }
}
