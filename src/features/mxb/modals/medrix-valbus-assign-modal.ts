/*
 * Lists what a search of the bus finds as checkboxes and writes the ticks back as assignments. The
 * constructor starts the search and fills the one signal that everything else works on: ticking
 * replaces an entry in it, and saving compares it with the bus devices already known before it
 * asks and writes. The frame is ready only once at least one device is found and write access is
 * granted. After a write the modal closes first, and only then does the reconnection start.
 */
import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonItem } from '@ionic/angular/ion-item';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { defaultIfEmpty } from 'rxjs';
import { Reconnection } from '@app/devices/reconnection';
import { DeviceTasks } from '@app/feature/device-tasks';
import { RowGroup, WriteAccess } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { DEVICE } from '@app/services/current-device';
import { ModalFrame } from '@app/widgets/modal-frame';
import {
  canBeAssigned,
  getParasOfAllAttachedMXBDevices,
  setAssignmentOfAllMXBDevices,
} from '@core/model/found-bus-devices';
import type { MXBDeviceInfo } from '@core/model/mxb-device-info';
import { SystemPage } from '@features/system/pages';
import { BusDeviceLabel } from '../bus-device-label';
import { MedrixValbusPage } from '../pages';

/** Looks for all devices on the bus, and takes those into use that people tick. */
@Component({
  selector: 'app-medrix-valbus-assign-modal',
  imports: [BusDeviceLabel, IonCheckbox, IonItem, ModalFrame, RowGroup, TranslatePipe],
  template: `
    <app-modal-frame
      action="SHARED.BUTTONS.SAVE"
      [heading]="'SYSTEM.MXB.ASSIGN.TITLE' | translate"
      [ready]="!!found()?.length && access.granted()"
      (done)="saveConfirm()"
    >
      <div class="page">
        @if (found()?.length === 0) {
          <p class="nothing">{{ 'SYSTEM.MXB.ASSIGN.EMPTY' | translate }}</p>
        }
        <app-row-group [heading]="found()?.length ? 'SYSTEM.MXB.ASSIGN.LIST_HEADING' : ''">
          @for (device of found(); track $index) {
            <div>
              <ion-item>
                <ion-checkbox
                  labelPlacement="end"
                  justify="start"
                  [disabled]="!canBeAssigned(device)"
                  [checked]="!!device.isAssigned"
                  (ionChange)="tick($index, $event.detail.checked)"
                >
                  <app-bus-device-label [device]="device" />
                </ion-checkbox>
              </ion-item>
            </div>
          }
        </app-row-group>
      </div>
    </app-modal-frame>
  `,
  styles: 'app-bus-device-label { padding-block: 0; }',
})
export class MedrixValbusAssignModalPage {
  private readonly device = inject(DEVICE);
  private readonly tasks = inject(DeviceTasks);
  private readonly modals = inject(Modals);
  private readonly alerts = inject(Alerts);
  private readonly translate = inject(TranslateService);
  private readonly reconnection = inject(Reconnection);
  protected readonly access = inject(WriteAccess);
  protected readonly canBeAssigned = canBeAssigned;
  protected readonly found = signal<readonly MXBDeviceInfo[] | undefined>(undefined);

  constructor() {
    // A search that completes without a value is turned into undefined, which closes the modal
    // instead of leaving it blank. An empty list is truthy, so it stays and brings up the text for
    // nothing found.
    getParasOfAllAttachedMXBDevices(this.device)
      .pipe(this.tasks.reading(), defaultIfEmpty(undefined), takeUntilDestroyed())
      .subscribe((found) => {
        if (found) this.found.set(found);
        else void this.modals.close();
      });
  }

  protected tick(place: number, isAssigned: boolean): void {
    // The place is the row's index in the rendered list; one outside the list would make with
    // throw a RangeError. Both the array and the entry are made anew, so the signal notices the
    // change and the objects that were found stay as they were.
    this.found.update((found = []) => found.with(place, { ...found[place], isAssigned }));
  }

  protected async saveConfirm(): Promise<void> {
    const { TITLE: header, MESSAGE, NOT_FOUND } = this.translate.instant('SYSTEM.MXB.CONFIRM_SAVE');
    const unknown = this.translate.instant('SYSTEM.MXB.UNKNOWN');
    // Names known devices that the search has missed. One without a name and with serial number 7
    // gives NOT_FOUND, the unknown text with (7), a blank line and MESSAGE; with none missing,
    // MESSAGE stands alone.
    const missing = this.device.busDevices.filter((one) => !this.isFound(one));
    const names = missing.map(({ deviceName, Serialnumber }) => `${deviceName || unknown} (${Serialnumber})`);
    const message = names.length ? [NOT_FOUND, ...names, '', MESSAGE].join('\n') : MESSAGE;
    const { role } = await this.alerts.question({ header, message }).answer;
    if (role === 'yes') this.writePage();
  }

  private isFound({ Serialnumber }: MXBDeviceInfo): boolean {
    return !!this.found()?.some((one) => one.Serialnumber === Serialnumber);
  }

  private writePage(): void {
    // Hands over the whole list, unticked devices included, and not just the changes.
    setAssignmentOfAllMXBDevices(this.device, this.found() ?? [])
      .pipe(this.tasks.saving())
      .subscribe(async () => {
        await this.modals.close();
        await this.reconnection.start(SystemPage, MedrixValbusPage);
      });
  }
}
