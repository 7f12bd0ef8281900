import { effect, inject, Injectable } from '@angular/core';
import { DevicesPage } from '@app/devices/pages';
import { Navigation } from '@app/navigation/navigation';
import { LoggingProvider } from '@app/services/logging';
import { OverlaysProvider } from '@app/services/overlays';
import { SettingsProvider } from '@app/services/settings';
import { CONSTANTS } from '@core/model/constants';

/** Ends the demonstration of the cloud after its time, counted from the sign-in or the start of the app. */
@Injectable({ providedIn: 'root' })
export class DemoSession {
  private readonly settings = inject(SettingsProvider);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(OverlaysProvider);
  private readonly logging = inject(LoggingProvider);

  constructor() {
    effect((signedOut) => {
      if (!this.settings.isDemo()) return;
      const timer = setTimeout(() => void this.end(), CONSTANTS.MYQUARV_DEMO.TIMEOUT);
      signedOut(() => clearTimeout(timer));
    });
  }

  private async end(): Promise<void> {
    this.logging.log('appEvents', 'demo login timeout');
    await this.settings.saveAll({ MyQuarvUser: '', MyQuarvPassphrase: '' });
    this.overlays.forceDiscardChanges();
    await this.navigation.root(DevicesPage, { alertName: 'APP.MYQUARV_ALERT_DEMO_TIMEOUT' });
  }
}
