import { Component, computed, effect, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { DeviceTasks } from '@app/feature/device-tasks';
import { RecordList } from '@app/feature/record-list';
import { RowGroup, ValueRow, WritePermissionRequired } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { GuidedTour } from '@app/widgets/guided-tour';
import { ListRow } from '@app/widgets/list-row';
import { PageHeader } from '@app/widgets/page-header';
import {
  EMPTY_PUMP,
  formatFirmware,
  getDeviceStatus,
  VORTECH_PUMPCOUNT,
  type VTControllerPump,
} from '../external-pump-model';
import { EXTERNAL_PUMP_TOUR } from '../external-pump-tour';
import { controllerInfosOf, externalPumpsOf, pumpControllerOf } from '../external-pumps.provider';
import { VtControllerDetailsPage } from '../pages';
import { pumpTexts } from '../pump-texts';

/** Shown during the tour where there is no pump yet. */
const EXAMPLE: VTControllerPump = {
  ...EMPTY_PUMP,
  ...{ resourceIndex: 100, isAssigned: true, DeviceType: 42, Firmwareversion: '0.00', Status: 48 },
};

const SIGNS: Readonly<Record<string, string | undefined>> = { NONE: '', BATTERYMODE: 'warning' };

/** A controller for pumps of another maker: what it runs with, and the pumps that it has. */
@Component({
  selector: 'app-vortech-controller',
  imports: [
    IonButton,
    IonButtons,
    IonContent,
    IonFooter,
    IonIcon,
    IonToolbar,
    ListRow,
    PageHeader,
    RowGroup,
    TranslatePipe,
    ValueRow,
    WritePermissionRequired,
  ],
  templateUrl: './vortech-controller.html',
  styleUrl: './vortech-controller.css',
})
export class VortechControllerPage {
  private readonly device = inject(DEVICE);
  private readonly tasks = inject(DeviceTasks);
  private readonly guide = inject(GuidedTour);
  protected readonly texts = pumpTexts();
  protected readonly controller = pumpControllerOf(this.device);
  protected readonly firmware = formatFirmware(this.controller?.Firmwareversion);

  private readonly resources = externalPumpsOf(this.device);
  private readonly infos = this.controller && new RecordList(controllerInfosOf);
  private readonly list = this.controller && new RecordList(() => this.resources, { details: VtControllerDetailsPage });
  private readonly showsExample = signal(false);

  protected readonly info = computed(() => this.infos?.records()[0]);
  protected readonly isRead = computed(() => this.list?.records().length === VORTECH_PUMPCOUNT);
  /** Some places haven't told yet whether they have a pump. */
  protected readonly isOpen = computed(
    () => !this.isRead() || this.list!.records().some(({ isAssigned }) => isAssigned === null),
  );
  private readonly assigned = computed(() => this.list?.records().filter(({ isAssigned }) => isAssigned) ?? []);
  protected readonly pumps = computed(() =>
    this.showsExample() && !this.isOpen() && !this.assigned().length ? [EXAMPLE] : this.assigned(),
  );

  constructor() {
    const firstRead = effect(() => {
      if (!this.isRead()) return;
      firstRead.destroy();
      if (this.guide.isFirstVisit('VorTechController')) void this.startTour();
    });
  }

  /** How bad its state is. */
  protected signOf({ Status }: VTControllerPump): string {
    return Status === null ? '' : (SIGNS[getDeviceStatus(Status)] ?? 'alarm');
  }

  protected goToVortechPumpDetailsPage(pump: VTControllerPump): void {
    if (!this.showsExample()) this.list?.open(pump);
  }

  protected saveAssignments(): void {
    this.resources
      .saveAssignments()
      .pipe(this.tasks.acting({ loading: 'VORTECH_CONTROLLER.ASSIGNMENTS_SAVE' }))
      .subscribe(() => this.list?.readPage());
  }

  protected deleteAssignments(): void {
    const [question, loading] = ['VORTECH_CONTROLLER.CONFIRM_DELETE.MESSAGE', 'VORTECH_CONTROLLER.ASSIGNMENTS_DELETE'];
    this.resources
      .deleteAssignments()
      .pipe(this.tasks.acting({ question, loading }, () => !this.assigned().length))
      .subscribe();
  }

  protected async startTour(): Promise<void> {
    this.showsExample.set(true);
    await this.guide.start(EXTERNAL_PUMP_TOUR);
    this.showsExample.set(false);
  }
}
