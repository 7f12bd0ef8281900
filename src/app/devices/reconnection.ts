import { inject, Injectable } from '@angular/core';
import { Navigation, Visit } from '@app/navigation/navigation';
import type { Page } from '@app/navigation/page';
import { CURRENT_DEVICE } from '@app/services/current-device';
import { DevicesPage } from './pages';

/** For a change after which the device has to be got to know anew, as when others hang on its bus. */
@Injectable({ providedIn: 'root' })
export class Reconnection {
  private readonly navigation = inject(Navigation);
  private readonly currentDevice = inject(CURRENT_DEVICE);

  /** Connects to the same device again, and then opens these pages, the last one on top. */
  async start(...pages: Page[]): Promise<void> {
    const reconnectToDevice = this.currentDevice.managedDevice?.ID;
    const reconnectToPages = pages.map((page) => new Visit(page));
    await this.navigation.root(DevicesPage, { reconnectToDevice, reconnectToPages });
  }
}
