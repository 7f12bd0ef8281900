import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonText } from '@ionic/angular/ion-text';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { from } from 'rxjs';
import { Navigation } from '@app/navigation/navigation';
import type { Page } from '@app/navigation/page';
import { CURRENT_DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { isLuminaire } from '@core/model/family';
import { DebugPwmPage } from '@features/illumination/pages';
import { DeviceInfo } from '@platform/device-info';
import { InAppBrowser } from '@platform/in-app-browser';
import { AppVersion } from '../app-version';
import { DebugPage } from '../pages';
import { ErrorPage } from '../start/pages';
import { ReleaseNotes } from './release-notes';
import { TapCounter } from './tap-counter';

/** Web pages by their keys. Those without a text of their own show their address. */
const LINKS: readonly { title: string; links: { url: string; text?: string }[] }[] = [
  {
    title: 'APP_HELP.GROUPS.SUPPORT',
    links: [{ url: 'URLS.QUARV_INFO.FORUM' }, { url: 'URLS.QUARV_INFO.SUPPORT' }],
  },
  {
    title: 'APP_HELP.GROUPS.COMPANY',
    links: [
      { url: 'URLS.QUARV_INFO.HOMEPAGE' },
      { url: 'URLS.QUARV_INFO.PRIVACY_STATEMENT', text: 'APP_HELP.DSE' },
      { url: 'URLS.QUARV_INFO.ADDRESS', text: 'APP_HELP.ADDRESS' },
    ],
  },
];

/** The app's version, the phone, and where people find help. */
@Component({
  selector: 'app-help',
  imports: [IonContent, IonItem, IonLabel, IonText, PageHeader, TranslatePipe],
  templateUrl: './app-help-page.html',
  styles: `
    .manufacturer {
      text-transform: capitalize;
    }
    .lines {
      white-space: pre-line;
    }
  `,
})
export class AppHelpPage {
  private readonly navigation = inject(Navigation);
  private readonly browser = inject(InAppBrowser);
  private readonly translate = inject(TranslateService);
  private readonly info = inject(DeviceInfo);
  private readonly version = inject(AppVersion);
  private readonly device = inject(CURRENT_DEVICE);
  protected readonly releaseNotes = inject(ReleaseNotes);

  protected readonly versionNumber = toSignal(from(this.version.number));
  /** A browser tells nothing of the phone. */
  protected readonly phone = toSignal(from(this.info.phone().catch(() => undefined)));

  protected readonly links = LINKS;

  // For the support: pages that show themselves to those who tap often enough.
  protected readonly debugTaps = new TapCounter(6, () => this.openHidden(DebugPage));
  protected readonly errorTaps = new TapCounter(6, () => this.openHidden(ErrorPage));
  protected readonly supportTaps = new TapCounter(7, () => {
    const device = this.device.get();
    if (device && isLuminaire(device)) this.openHidden(DebugPwmPage);
  });

  protected open(url: string): void {
    void this.browser.open(this.translate.instant(url));
  }

  /** An address as people write it. */
  protected formatURL(url: string): string {
    return url.replace('https://', '').replace('http://', '');
  }

  private openHidden(page: Page): void {
    void this.navigation.push(page);
  }
}
