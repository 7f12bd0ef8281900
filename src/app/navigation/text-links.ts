import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { InAppBrowser } from '@platform/in-app-browser';
import { PhoneSettings } from '@platform/phone-settings';
import { Modals } from './modals';
import { Navigation } from './navigation';
import { pageNamed } from './page';

/** Web pages that texts lead to, by the name that stands in the link. */
const ADDRESSES: Record<string, string> = {
  '#kbHome': 'URLS.KNOWLEDGEBASE.HOME',
  '#kbEspModuleUpdate': 'URLS.KNOWLEDGEBASE.ESP_MODULE_UPDATE',
  '#kbExpansionCards': 'URLS.KNOWLEDGEBASE.ARTICLE_EXPANSION_CARD_INSTALLATION',
  '#kbControlKq7': 'URLS.KNOWLEDGEBASE.ARTICLE_CONTROL_KQ7_VIA_MD',
  '#ticketSystem': 'URLS.TICKET_SYSTEM',
};

/**
 * Where the links in texts lead: `<a href="#kbHome">` to a web page, `<a href="#wifiSettings">` to the phone's settings,
 * `<a href="#sensors">` to the page of the app with this name.
 */
@Injectable({ providedIn: 'root' })
export class TextLinks {
  private readonly browser = inject(InAppBrowser);
  private readonly phone = inject(PhoneSettings);
  private readonly navigation = inject(Navigation);
  private readonly modals = inject(Modals);
  private readonly translate = inject(TranslateService);

  async open(link: string): Promise<void> {
    if (link === '#wifiSettings') return this.phone.openWifi().catch(() => undefined);
    const address = link in ADDRESSES ? this.translate.instant(ADDRESSES[link]!) : link;
    if (/^https?:/.test(address)) return this.browser.open(address);
    const page = pageNamed(link.slice(1));
    // Below a modal nobody would see it.
    if (page && (await this.modals.leave())) await this.navigation.push(page);
  }
}
