/*
 * Lists the stirrers of the injected device in pages of eight, and opens the details page of the
 * one that is tapped. One mode object ties header and rows together: the toggle in the header
 * works on it, and while it is enabled the rows get disabled. The toggle takes a device that can
 * switch its stirrers and a list that isn't empty. Leaving the page ends the mode.
 */
import { Component, inject } from '@angular/core';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { syncOutline } from 'ionicons/icons';
import { ListContent } from '@app/feature/list-content';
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

// The template names this icon only by the text sync-outline, which ionicons can resolve only once
// it is registered.
addIcons({ syncOutline });

/** The magnetic stirrers of a device, and a manual mode to switch them by hand. */
@Component({
  selector: 'app-stirrers',
  imports: [IonToolbar, ListContent, ListPagesBar, ManualModeToggle, PageHeader, StirrerRow, TranslatePipe],
  template: `
    <ion-header [heading]="'STIRRERS.TITLE' | translate">
      <app-list-pages [of]="list" />
      @if (areSwitchable && !list.isEmpty()) {
        <ion-toolbar>
          <app-manual-mode-toggle [mode]="mode" />
        </ion-toolbar>
      }
    </ion-header>
    <app-list-content icon="sync-outline" none="STIRRERS.NONE_INSTALLED" [of]="list">
      @for (stirrer of list.records(); track stirrer.resourceIndex) {
        <app-stirrer-row chevron [stirrer]="stirrer" [disabled]="mode.enabled()" (details)="list.open(stirrer)" />
      }
    </app-list-content>
  `,
  styles: 'app-stirrer-row { --row-inset: var(--app-pad); }',
})
export class StirrersPage {
  private readonly device = inject(DEVICE);
  /**
   * Worked out once per page. Inside the class the bare name still means the imported function,
   * not this field.
   */
  protected readonly areSwitchable = areSwitchable(this.device);
  protected readonly mode = manualModeOf(this.device);
  protected readonly list = new RecordList(stirrersOf, { details: StirrerDetailsPage, pageSize: 8 });

  /** Also when a stirrer's own page is opened. */
  ionViewWillLeave(): void {
    // Ionic keeps a page alive while another one covers it, so waiting for its destruction would
    // leave the mode on.
    this.mode.enable(false);
  }
}
