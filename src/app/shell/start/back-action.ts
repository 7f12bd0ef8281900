import { Injectable, inject } from '@angular/core';
import { MenuController } from '@ionic/angular/menu-controller';
import { DeviceConnection } from '@app/devices/device-connection';
import { Navigation } from '@app/navigation/navigation';
import { Alerts } from '@app/services/alerts';
import { openOverlays } from '@app/services/open-overlays';
import { OverlaysProvider } from '@app/services/overlays';
import { DashboardPage } from '@features/dashboard/pages';
import { AppRuntime } from '@platform/app-runtime';

/** What the back key does: it closes what lies on top, goes back, and at last asks whether to leave the app. */
@Injectable({ providedIn: 'root' })
export class BackAction {
  private readonly overlays = inject(OverlaysProvider);
  private readonly menu = inject(MenuController);
  private readonly navigation = inject(Navigation);
  private readonly connection = inject(DeviceConnection);
  private readonly alerts = inject(Alerts);
  private readonly runtime = inject(AppRuntime);

  async pressed(): Promise<void> {
    const top = openOverlays().at(-1);
    // Some alerts leave no way but their buttons. What is read or saved below them goes on, and its page stays covered.
    if (top?.classList.contains('must-answer')) return;
    this.overlays.loadingMessage.dismiss();
    this.overlays.saveChangesMessage.dismiss();
    if (top) await top.dismiss(undefined, 'key');
    else if (await this.menu.isOpen()) await this.menu.close();
    else if (this.navigation.canGoBack) await this.navigation.back();
    else await this.exitCheck();
  }

  private async exitCheck(): Promise<void> {
    const { top } = this.navigation;
    // From a board that was rearranged it leads to the one that is kept, which asks first.
    if (this.connection.connected$.value && (top?.page !== DashboardPage || top.isUnsaved()))
      return this.navigation.root(DashboardPage, {}, 'back');
    if (await this.alerts.ask('APP.CONFIRM_EXIT_APP.MESSAGE')) await this.runtime.exit();
  }
}
