/*
 * Holds the two tabs of the touch display, or a notice if the controller has none. The page
 * provides one MedrixTouchTabsProvider, which both tabs inject, so that they share a single copy
 * and each has its own form in it. The display is looked up when the page is created, and reading
 * starts right after that.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { tabletLandscapeOutline } from 'ionicons/icons';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
import { MedrixTouchTabsProvider } from '../touch-display-tabs.provider';
import { touchDisplayOn } from '../touch-display.provider';
import { MedrixTouchDesign } from './medrix-touch-design';
import { MedrixTouchGeneral } from './medrix-touch-general';

// Registers the icon of the notice, which the template asks for by name.
addIcons({ tabletLandscapeOutline });

/** The touch display on the controller's bus: how it behaves, and how it looks. */
@Component({
  selector: 'app-medrix-touch-tabs',
  imports: [
    IonContent,
    IonIcon,
    MedrixTouchDesign,
    MedrixTouchGeneral,
    PageHeader,
    Tab,
    TabBar,
    TabViews,
    TranslatePipe,
  ],
  providers: [MedrixTouchTabsProvider],
  template: `
    <ion-header [heading]="'MEDRIX_TOUCH.TITLE' | translate">
      <app-tab-bar [of]="views" />
    </ion-header>
    <app-tab-views #views>
      @if (display) {
        <ng-template tab="MEDRIX_TOUCH.VIEW_GENERAL.TITLE" icon="settings-outline" [form]="editor.general">
          <app-medrix-touch-general [display]="display" />
        </ng-template>
        <ng-template tab="MEDRIX_TOUCH.VIEW_DESIGN.TITLE" icon="color-palette-outline" [form]="editor.design">
          <app-medrix-touch-design />
        </ng-template>
      }
    </app-tab-views>
    @if (!display) {
      <ion-content>
        <div class="nothing">
          <ion-icon name="tablet-landscape-outline" aria-hidden="true" />
          {{ 'MEDRIX_TOUCH.NO_DISPLAY' | translate }}
        </div>
      </ion-content>
    }
  `,
})
export class MedrixTouchTabsPage {
  /**
   * Looked up once, so a display that is connected later does not show until the page is opened
   * again.
   */
  protected readonly display = touchDisplayOn(inject(DEVICE));
  protected readonly editor = inject(MedrixTouchTabsProvider);

  constructor() {
    // Field initializers run before the constructor body, so display and editor are both set here.
    // Without a display there is nothing to read.
    if (this.display) this.editor.readPage();
  }
}
