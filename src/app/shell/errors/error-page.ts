import { Component, inject, input } from '@angular/core';
import type { ViewDidEnter, ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { MenuController } from '@ionic/angular/menu-controller';
import { openOverlays } from '@app/services/open-overlays';
import { OverlaysProvider } from '@app/services/overlays';
import type { CrashReport } from './crash-report';
import { ErrorHeader } from './error-header';
import { ErrorMessage } from './error-message';

/** Shown in place of everything after an error that nothing else handled. */
@Component({
  selector: 'app-page-error',
  imports: [ErrorHeader, ErrorMessage, IonContent],
  template: `
    <app-error-header />
    <ion-content><app-error-message [crashReport]="crashReport()" /></ion-content>
  `,
})
export class ErrorPage implements ViewWillEnter, ViewDidEnter, ViewWillLeave {
  readonly crashReport = input<CrashReport>();
  private readonly menu = inject(MenuController);
  private readonly overlays = inject(OverlaysProvider);

  ionViewWillEnter(): void {
    void this.menu.enable(false);
  }

  ionViewDidEnter(): void {
    this.overlays.loadingMessage.dismiss();
    this.overlays.saveChangesMessage.dismiss();
    for (const overlay of openOverlays()) void overlay.dismiss();
  }

  ionViewWillLeave(): void {
    void this.menu.enable(true);
  }
}
