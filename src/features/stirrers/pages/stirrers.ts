import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { syncOutline } from 'ionicons/icons';
import { ListPagesBar } from '@app/feature/list-pages-bar';
import { ManualModeToggle } from '@app/feature/manual-mode-toggle';
import { RecordList } from '@app/feature/record-list';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { manualModeOf } from '../manual-mode';
import { StirrerDetailsPage } from '../pages';
import { StirrerRow } from '../stirrer-row';
import { stirrersOf } from '../stirrer.provider';
import { areSwitchable } from '../switchable';

addIcons({ syncOutline });

/** The magnetic stirrers of a device, and a manual mode to switch them by hand. */
@Component({
  selector: 'app-stirrers',
  imports: [IonContent, IonIcon, IonToolbar, ListPagesBar, ManualModeToggle, PageHeader, StirrerRow, TranslatePipe],
  template: `
    <ion-header [heading]="'STIRRERS.TITLE' | translate">
      <app-list-pages [of]="list" />
      @if (areSwitchable && !list.isEmpty()) {
        <ion-toolbar>
          <app-manual-mode-toggle [mode]="mode" />
        </ion-toolbar>
      }
    </ion-header>
    <ion-content>
      @if (list.isEmpty()) {
        <div class="nothing">
          <ion-icon name="sync-outline" aria-hidden="true" />
          {{ 'STIRRERS.NONE_INSTALLED' | translate }}
        </div>
      } @else {
        <div class="page">
          <div class="group">
            @for (stirrer of list.records(); track stirrer.resourceIndex) {
              <app-stirrer-row chevron [stirrer]="stirrer" [disabled]="mode.enabled()" (details)="list.open(stirrer)" />
            }
            @for (place of list.awaited(); track place.resourceIndex) {
              <div class="place"></div>
            }
          </div>
        </div>
      }
    </ion-content>
  `,
  styles: 'app-stirrer-row { --row-inset: var(--app-pad); }',
})
export class StirrersPage {
  private readonly device = inject(DEVICE);
  protected readonly areSwitchable = areSwitchable(this.device);
  protected readonly mode = manualModeOf(this.device);
  protected readonly list = new RecordList(stirrersOf(this.device), { details: StirrerDetailsPage, pageSize: 8 });

  /** Also when a stirrer's own page is opened. */
  ionViewWillLeave(): void {
    this.mode.enable(false);
  }
}
