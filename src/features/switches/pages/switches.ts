import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { ListContent } from '@app/feature/list-content';
import { ListPagesBar } from '@app/feature/list-pages-bar';
import { ManualModeToggle } from '@app/feature/manual-mode-toggle';
import { RecordList } from '@app/feature/record-list';
import { WritePermissionRequired } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { ProgramDigitalPowerbarWizardModal, SwitchChannelsPage } from '../pages';
import { manualModeOf } from '../manual-mode';
import { knowsSockets } from '../switch-codes';
import { switchChannelsOf } from '../switch.provider';
import { SwitchRow } from '../switch-row';

/** The switch channels of a controller, and a manual mode to switch them by hand. */
@Component({
  selector: 'app-switches',
  imports: [
    IonButton,
    IonFooter,
    IonToolbar,
    ListContent,
    ListPagesBar,
    ManualModeToggle,
    PageHeader,
    SwitchRow,
    TranslatePipe,
    WritePermissionRequired,
  ],
  templateUrl: './switches.html',
  styleUrl: './switches.css',
})
export class SwitchesPage {
  private readonly device = inject(DEVICE);
  private readonly modals = inject(Modals);
  /** The controller takes digital power bars, whose sockets are its channels. */
  protected readonly supportDPB = knowsSockets(this.device);
  protected readonly mode = manualModeOf(this.device);
  protected readonly list = new RecordList(switchChannelsOf, {
    details: SwitchChannelsPage,
    pageSize: 16,
  });

  /** Also when a channel's own page is opened. */
  ionViewWillLeave(): void {
    this.mode.enable(false);
  }

  protected programDPB(): void {
    void this.modals.open(ProgramDigitalPowerbarWizardModal);
  }
}
