import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { EMPTY } from 'rxjs';
import { ManualModeToggle } from '@app/feature/manual-mode-toggle';
import { RecordList } from '@app/feature/record-list';
import { WritePermissionRequired } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { Navigation } from '@app/navigation/navigation';
import { CURRENT_DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { SegmentBar } from '@app/widgets/segment-bar';
import { ProgramDigitalPowerbarWizardModal, SwitchChannelsPage } from '../pages';
import { knowsSockets } from '../switch-codes';
import { switchProvider } from '../switch.provider';
import { SwitchRow } from '../switch-row';

/** The switch channels of a controller, and a manual mode to switch them by hand. */
@Component({
  selector: 'app-switches',
  imports: [
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonToolbar,
    ManualModeToggle,
    PageHeader,
    SegmentBar,
    SwitchRow,
    TranslatePipe,
    WritePermissionRequired,
  ],
  templateUrl: './switches.html',
  styleUrl: './switches.css',
})
export class SwitchesPage {
  private readonly device = inject(CURRENT_DEVICE).get();
  private readonly provider = switchProvider(this.device);
  private readonly navigation = inject(Navigation);
  private readonly modals = inject(Modals);
  /** The controller takes digital power bars, whose sockets are its channels. */
  protected readonly supportDPB = !!this.device && knowsSockets(this.device);
  protected readonly mode = this.provider?.manualMode;

  protected readonly list = new RecordList({
    pageSize: 16,
    installed: () => this.provider?.getInstalledResources() ?? EMPTY,
    read: (index) => this.provider!.getParasViewConnector(index, true),
    live: (_, channel) => this.provider!.connectActivityStates(channel, 100, true),
  });

  constructor() {
    this.list.ReadPage();
  }

  /** Also when a channel's own page is opened. */
  ionViewWillLeave(): void {
    this.mode?.enable(false);
  }

  protected goToSwitchDetailsPage(switchIndex: number): void {
    void this.navigation.push(SwitchChannelsPage, { switchIndex, callback: (_, channel) => this.list.place(channel) });
  }

  protected programDPB(): void {
    void this.modals.open(ProgramDigitalPowerbarWizardModal);
  }
}
