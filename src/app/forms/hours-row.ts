import { Component, computed, inject, input } from '@angular/core';
import type { Field } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { Alerts } from '@app/services/alerts';
import { ValueRow } from './value-row';
import { WritePermissionRequired } from './write-permission-required';

/** How long something has run. The device counts on from what the user enters here, once that is saved. */
@Component({
  selector: 'app-hours-row',
  imports: [IonButton, IonIcon, TranslatePipe, ValueRow, WritePermissionRequired],
  template: `
    <app-value-row label="SHARED.OHM" [value]="state().value()" [unit]="{ text: 'SHARED.OHM_UNIT', decimals: 2 }">
      <ion-button
        slot="end"
        fill="outline"
        writePermissionRequired
        [attr.aria-label]="'SHARED.PROMPT_OHM.TITLE' | translate"
        (click)="setOHM()"
      >
        <ion-icon slot="icon-only" name="settings-outline" aria-hidden="true" />
      </ion-button>
    </app-value-row>
  `,
})
export class HoursRow {
  readonly field = input.required<Field<number | null>>();
  readonly limits = input.required<{ readonly ohmMin: number; readonly ohmMax: number }>();
  protected readonly state = computed(() => this.field()());
  private readonly alerts = inject(Alerts);
  private readonly translate = inject(TranslateService);

  protected async setOHM(): Promise<void> {
    const { TITLE: header, MESSAGE: message } = this.translate.instant('SHARED.PROMPT_OHM');
    const { ohmMin: min, ohmMax: max } = this.limits();
    const hours = await this.alerts.askNumber({ header, message, value: 0, min, max });
    if (hours !== undefined) this.state().controlValue.set(hours);
  }
}
