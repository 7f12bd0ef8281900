/*
 * Shows a message that newer firmware is needed, with one action that leads to the download. The
 * frame's `done` event calls `openURL`, which opens the address in the browser and leaves the
 * modal as it is.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { MarkupText } from '@app/widgets/markup-text';
import { ModalFrame } from '@app/widgets/modal-frame';
import { InAppBrowser } from '@platform/in-app-browser';

/** Tells that something needs newer firmware than the device has. */
@Component({
  selector: 'app-update-required-modal',
  imports: [MarkupText, ModalFrame, TranslatePipe],
  template: `
    <app-modal-frame
      action="APP.MODAL_UPDATE_REQUIRED.BTN_DOWNLOAD"
      [heading]="'APP.MODAL_UPDATE_REQUIRED.TITLE' | translate"
      (done)="openURL()"
    >
      <div class="page"><p markup="APP.MODAL_UPDATE_REQUIRED.MESSAGE"></p></div>
    </app-modal-frame>
  `,
  styles: `
    p {
      line-height: 1.5;
    }
  `,
})
export class UpdateRequiredModalPage {
  private readonly browser = inject(InAppBrowser);
  private readonly translate = inject(TranslateService);

  /**
   * `instant` looks the address up in the translations already loaded; without an entry it returns
   * the key itself.
   */
  protected openURL(): void {
    void this.browser.open(this.translate.instant('URLS.DOWNLOADS.KMT'));
  }
}
