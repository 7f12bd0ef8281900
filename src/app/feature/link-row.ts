import { Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { WriteAccess } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { Navigation } from '@app/navigation/navigation';
import { type Page, pageNamed } from '@app/navigation/page';
import { DEVICE } from '@app/services/current-device';
import type { QuarvDevice } from '@core/model/quarv-device';

/** A page or modal of another feature that a screen leads to, by its name. */
export interface PageLink {
  readonly page: string;
  readonly text: string;
  readonly isModal?: boolean;
  /** It changes nothing, so that people who may only read can open it too. */
  readonly isHarmless?: boolean;
  when?(device: QuarvDevice): boolean;
  inputs?(device: QuarvDevice): object;
}

/** A row that opens a page or modal of another feature, shown where the device has that. */
@Component({
  selector: 'app-link-row',
  imports: [IonIcon, TranslatePipe],
  template: `
    <button type="button" class="row" [disabled]="!link().isHarmless && !access.granted()" (click)="open()">
      <span class="name">{{ link().text | translate }}</span>
      <ion-icon name="chevron-forward" aria-hidden="true" />
    </button>
  `,
  host: { '[hidden]': '!page()' },
})
export class LinkRow {
  readonly link = input.required<PageLink>();

  private readonly device = inject(DEVICE);
  private readonly modals = inject(Modals);
  private readonly navigation = inject(Navigation);
  protected readonly access = inject(WriteAccess);
  protected readonly page = computed((): Page | undefined => {
    const { page, when } = this.link();
    return when?.(this.device) === false ? undefined : pageNamed(page);
  });

  protected open(): void {
    const [page, { isModal, inputs }] = [this.page()!, this.link()];
    const values = inputs?.(this.device);
    void (isModal ? this.modals.open(page, values) : this.navigation.push(page, values));
  }
}
