import { Component, inject, signal } from '@angular/core';
import { IonButton, IonContent, IonFooter, IonIcon, IonItem, IonToggle, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { EMPTY, from, mergeMap } from 'rxjs';
import { paged } from '@app/feature/paging';
import { RecordList } from '@app/feature/record-list';
import { WritePermissionRequired } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { Navigation } from '@app/navigation/navigation';
import { CURRENT_DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { type Segment, SegmentBar } from '@app/widgets/segment-bar';
import { ProgramDigitalPowerbarWizardModal, SwitchChannelsPage } from '../pages';
import { knowsSockets } from '../switch-codes';
import type { SwitchchannelPara } from '../switch-model';
import { switchProvider } from '../switch-providers';
import { SwitchRow } from '../switch-row';

const PAGE_SIZE = 16;

/** The switch channels of a controller, and a manual mode to switch them by hand. */
@Component({
  selector: 'app-switches',
  imports: [
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonItem,
    IonToggle,
    IonToolbar,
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
  protected readonly segments = signal<readonly Segment[]>([]);
  /** The first channel of the page shown. */
  protected readonly limit = signal('0');

  protected readonly list = new RecordList<SwitchchannelPara>({
    read: () =>
      this.provider?.getInstalledResources().pipe(
        mergeMap((channels) => {
          this.segments.set(paged(channels.length, PAGE_SIZE));
          const first = Number(this.limit());
          return from(channels.slice(first, first + PAGE_SIZE));
        }),
        mergeMap((index) => this.provider!.getParasViewConnector(index, true)),
      ) ?? EMPTY,
    live: (_, channel) => this.provider?.connectActivityStates(channel, 100, true) ?? EMPTY,
  });

  constructor() {
    this.list.ReadPage();
  }

  /** Also when a channel's own page is opened. */
  ionViewWillLeave(): void {
    this.mode?.enable(false);
  }

  protected changeLimit(first: string): void {
    this.limit.set(first);
    this.list.ReadPage();
  }

  protected goToSwitchDetailsPage(switchIndex: number): void {
    void this.navigation.push(SwitchChannelsPage, { switchIndex, callback: (_, channel) => this.list.place(channel) });
  }

  protected programDPB(): void {
    void this.modals.open(ProgramDigitalPowerbarWizardModal);
  }
}
