/*
 * Shows the bus devices of the connected device and leads to the modals that update, configure and
 * assign them, or resets them all after a question. One signal holds the list: readPage fills it
 * in up to two steps, and it is refreshed after an update or a visit to the configuration. A reset
 * ends in a reconnection, which is given the system page and this page. While the signal is
 * undefined neither the list nor the text for an empty bus is shown.
 */
import { Component, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { gitNetworkOutline } from 'ionicons/icons';
import { catchError, concat, defer, EMPTY, map } from 'rxjs';
import { Reconnection } from '@app/devices/reconnection';
import { DeviceTasks } from '@app/feature/device-tasks';
import { RowGroup, WritePermissionRequired } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { DEVICE } from '@app/services/current-device';
import { FirmwareCollection } from '@app/services/firmware-collection';
import { SettingsProvider } from '@app/services/settings';
import { PageHeader } from '@app/widgets/page-header';
import { resetMXBDevices } from '@core/model/found-bus-devices';
import { MXBDeviceInfo } from '@core/model/mxb-device-info';
import { newestFirmware, QuarvDeviceProviderMXBFirmware } from '@features/firmware/mxb-firmware.provider';
import { MXBFirmwareUpdateWizardModal } from '@features/firmware/pages';
import { SystemPage } from '@features/system/pages';
import { BusDeviceLabel } from '../bus-device-label';
import { MedrixValbusAssignModal, MedrixValbusPage as ThisPage, MXBConfigModal } from '../pages';

// The camel-case key also answers to git-network-outline, the name by which the template asks for
// the icon.
addIcons({ gitNetworkOutline });

/** A page that had to wait for so many milliseconds has seen the end of the search. */
const JUST_NOW = 1000;

/** The devices on the bus that work with this one. */
@Component({
  selector: 'app-medrix-valbus',
  imports: [
    BusDeviceLabel,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonItem,
    IonToolbar,
    PageHeader,
    RowGroup,
    TranslatePipe,
    WritePermissionRequired,
  ],
  template: `
    <ion-header [heading]="'SYSTEM.MXB.TITLE' | translate" />
    <ion-content>
      @if (devices()?.length) {
        <div class="page">
          <app-row-group heading="SYSTEM.MXB.LIST_HEADING">
            @for (device of devices(); track device.deviceIndex) {
              <div class="device">
                @let canConfigure = isConfigurable(device);
                <ion-item
                  [button]="canConfigure"
                  [detail]="canConfigure"
                  (click)="canConfigure && configureMXBDevice(device)"
                >
                  <app-bus-device-label [device]="device" />
                </ion-item>
                @if (isFirmwareUpdateAvailable(device)) {
                  <ion-button
                    fill="outline"
                    [attr.aria-label]="('SHARED.BUTTONS.UPDATE' | translate) + ': ' + device.deviceName"
                    (click)="updateMXBDevice(device)"
                  >
                    {{ 'SHARED.BUTTONS.UPDATE' | translate }}
                  </ion-button>
                }
              </div>
            }
          </app-row-group>
        </div>
      } @else if (devices()) {
        <div class="nothing">
          <ion-icon name="git-network-outline" aria-hidden="true" />
          {{ 'SYSTEM.MXB.EMPTY' | translate }}
        </div>
      }
      @if (isExpertMode && support_FirmwareUpdate) {
        <ion-button expand="block" fill="clear" writePermissionRequired (click)="updateMXBDevice()">
          {{ 'SYSTEM.MXB.BTN_FIRMWAREUPDATE' | translate }}
        </ion-button>
      }
    </ion-content>
    <ion-footer>
      <ion-toolbar>
        <div class="buttons">
          <ion-button expand="block" fill="outline" writePermissionRequired (click)="resetMXB()">
            {{ 'SYSTEM.MXB.BTN_RESET' | translate }}
          </ion-button>
          <ion-button expand="block" writePermissionRequired (click)="assignMXB()">
            {{ 'SYSTEM.MXB.BTN_ASSIGN' | translate }}
          </ion-button>
        </div>
      </ion-toolbar>
    </ion-footer>
  `,
  styles: `
    .device {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: end;
    }
    .device ion-item {
      flex: 1 1 10rem;
      height: auto;
    }
    .device ion-button {
      margin: var(--app-gap) var(--app-pad) var(--app-gap) 0;
    }
  `,
})
export class MedrixValbusPage {
  private readonly device = inject(DEVICE);
  private readonly tasks = inject(DeviceTasks);
  private readonly modals = inject(Modals);
  private readonly alerts = inject(Alerts);
  private readonly reconnection = inject(Reconnection);
  private readonly left = inject(DestroyRef);
  private readonly firmware = inject(FirmwareCollection);
  protected readonly isExpertMode = inject(SettingsProvider).allSettings().ExpertMode;
  /**
   * Reads this.device, so it has to stay below that field: initializers run from top to bottom.
   */
  protected readonly support_FirmwareUpdate = QuarvDeviceProviderMXBFirmware.mxbFirmwareUpdateSupported(this.device);
  /**
   * Undefined means not read yet, while an empty list means that no device is there; the template
   * tells the two apart.
   */
  protected readonly devices = signal<readonly MXBDeviceInfo[] | undefined>(undefined);

  constructor() {
    this.readPage();
  }

  protected isConfigurable({ Type = -1, Firmwareversion = 0 }: MXBDeviceInfo): boolean {
    // A missing type becomes -1 and a missing version 0, so the check always gets numbers.
    return MXBDeviceInfo.isConfigurable(Type, Firmwareversion);
  }

  protected isFirmwareUpdateAvailable({ Type = -1, Firmwareversion = 0 }: MXBDeviceInfo): boolean {
    // With version 105 on the device and 110 as the newest for its type, the button appears. A
    // type without an entry in the catalogue counts as 0, and since no version is below that,
    // nothing is offered. A device without a version counts as 0 itself and is offered whatever is
    // newer.
    return (
      this.support_FirmwareUpdate && Firmwareversion < (newestFirmware(this.firmware.catalogue(), Type)?.Version ?? 0)
    );
  }

  /** Without a device people choose one of any type. */
  protected async updateMXBDevice(device?: MXBDeviceInfo): Promise<void> {
    // Reads the list again only if the wizard closes with a truthy result; a dismissed one leaves
    // the page as it is.
    if (await this.modals.open(MXBFirmwareUpdateWizardModal, { MXBDevice: device })) this.readPage();
  }

  protected async configureMXBDevice(device: MXBDeviceInfo): Promise<void> {
    // The list is taken over after the modal closes, whatever its result, and without another
    // message to the device.
    await this.modals.open(MXBConfigModal, { device });
    // Where another phone has changed the list, the modal has found it out.
    this.devices.set(this.device.busDevices);
  }

  protected assignMXB(): void {
    void this.modals.open(MedrixValbusAssignModal);
  }

  protected async resetMXB(): Promise<void> {
    // Anything but a yes ends here, before the first write.
    if (!(await this.alerts.ask('SYSTEM.MXB.CONFIRM_RESET.MESSAGE'))) return;
    resetMXBDevices(this.device)
      .pipe(this.tasks.saving())
      .subscribe(() => this.reconnection.start(SystemPage, ThisPage));
  }

  /** Shows those that are known at once: each takes a message or more, and on a slow link all of them a minute. */
  private readPage(): void {
    // What the search emits is ignored: the list is taken from the device at that moment. It runs
    // before the second read, so the page fills early with what is known.
    const known = this.device.findBusDevices().pipe(
      map(() => this.device.busDevices),
      this.tasks.reading(),
    );
    // Taken before the search is subscribed to, while defer compares it only once the search has
    // completed. After 3000 ms the second read is skipped, as the list is fresh; after 50 ms the
    // devices are read again. Exactly 1000 ms still reads.
    const begin = Date.now();
    // What a search has just read will do.
    const now = defer(() => (Date.now() - begin > JUST_NOW ? EMPTY : this.device.readBusDevices())).pipe(
      catchError(() => EMPTY),
    );
    // The order matters, as the second step measures how long the first took. A failed second read
    // is swallowed and leaves the shown list standing. The DestroyRef is passed in because this
    // also runs after the update modal, outside an injection context, where takeUntilDestroyed
    // could not find one itself.
    concat(known, now)
      .pipe(takeUntilDestroyed(this.left))
      .subscribe((devices) => this.devices.set(devices));
  }
}
