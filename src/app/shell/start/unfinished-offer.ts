import { inject, Injectable } from '@angular/core';
import { UnfinishedWork } from '@app/devices/unfinished-work';
import { Modals } from '@app/navigation/modals';
import type { QuarvDevice } from '@core/model/quarv-device';
import { BackupAndRestoreWizardModal } from '@features/backup/pages';

/** Offers to finish what was broken off in a device, once that is connected again. */
@Injectable({ providedIn: 'root' })
export class UnfinishedOffer {
  private readonly unfinished = inject(UnfinishedWork);
  private readonly modals = inject(Modals);

  async make(device: QuarvDevice): Promise<void> {
    if (!device.isWritable()) return;
    if (await this.unfinished.load('restore', device)) await this.modals.open(BackupAndRestoreWizardModal, { Mode: 2 });
  }
}
