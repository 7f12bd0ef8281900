import { Component, inject, signal } from '@angular/core';
import { form, maxLength, pattern, required } from '@angular/forms/signals';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { defer, finalize, from, type Observable } from 'rxjs';
import { NO_DEVICE_NEEDED, RowGroup, TextRow } from '@app/forms';
import { stayOpen } from '@app/navigation/open-modal';
import { OverlaysProvider } from '@app/services/overlays';
import { MarkupText } from '@app/widgets/markup-text';
import { SlidesProvider } from '@app/wizard/slides.provider';
import { Slide, WizardFrame } from '@app/wizard/wizard-frame';
import type { ApiQuarvDevice } from '@core/model/cloud-device';
import { CloudClient } from '../cloud-client';
import { securityKeyError } from '../security-key-error';

enum CloudDeviceStep {
  MYQUARV_ID,
  SECURITY_KEY,
  FINISHED,
}
const { MYQUARV_ID, SECURITY_KEY, FINISHED } = CloudDeviceStep;

/** Adds a device to the user's account: the cloud gives it a new key, and whoever can read that there may have the device. */
@Component({
  selector: 'app-add-my-quarv-device-wizard',
  imports: [MarkupText, RowGroup, Slide, TextRow, TranslatePipe, WizardFrame],
  providers: [NO_DEVICE_NEEDED],
  template: `
    <app-wizard-frame
      [heading]="'DEVICES.ADD_MYQUARV_DEVICE_WIZARD.TITLE' | translate"
      [slides]="slides"
      [result]="!error()"
    >
      <ng-template [slide]="Step.MYQUARV_ID">
        <h2>{{ 'DEVICES.ADD_MYQUARV_DEVICE_WIZARD.SLIDE_MYQUARV_ID.TITLE' | translate }}</h2>
        <p markup="DEVICES.ADD_MYQUARV_DEVICE_WIZARD.SLIDE_MYQUARV_ID.MESSAGE"></p>
        <app-row-group>
          <app-text-row
            digits
            label="DEVICES.ADD_MYQUARV_DEVICE_WIZARD.SLIDE_MYQUARV_ID.MYQUARV_ID"
            [field]="fields.myQuarvID"
          />
        </app-row-group>
      </ng-template>

      <ng-template [slide]="Step.SECURITY_KEY">
        <h2>{{ 'DEVICES.ADD_MYQUARV_DEVICE_WIZARD.SLIDE_SECURITY_KEY.TITLE' | translate }}</h2>
        <p markup="DEVICES.ADD_MYQUARV_DEVICE_WIZARD.SLIDE_SECURITY_KEY.MESSAGE"></p>
        <app-row-group>
          <app-text-row
            label="DEVICES.ADD_MYQUARV_DEVICE_WIZARD.SLIDE_SECURITY_KEY.DISPLAY_NAME"
            [field]="fields.displayName"
          />
          <app-text-row
            digits
            label="DEVICES.ADD_MYQUARV_DEVICE_WIZARD.SLIDE_SECURITY_KEY.SECURITY_KEY"
            [field]="fields.securityKey"
          />
        </app-row-group>
      </ng-template>

      <ng-template [slide]="Step.FINISHED">
        @if (error(); as error) {
          <h2>{{ 'DEVICES.ADD_MYQUARV_DEVICE_WIZARD.SLIDE_FAILED.TITLE' | translate }}</h2>
          <p>{{ error | translate }}</p>
        } @else {
          <h2>{{ 'DEVICES.ADD_MYQUARV_DEVICE_WIZARD.SLIDE_FINISHED.TITLE' | translate }}</h2>
          <p>{{ 'DEVICES.ADD_MYQUARV_DEVICE_WIZARD.SLIDE_FINISHED.MESSAGE' | translate }}</p>
        }
      </ng-template>
    </app-wizard-frame>
  `,
})
export class AddMyQuarvDeviceWizardPage {
  /** The device was added. */
  declare readonly result?: boolean;

  private readonly client = inject(CloudClient);
  private readonly overlays = inject(OverlaysProvider);
  private readonly translate = inject(TranslateService);
  /** What the cloud knows of the device. */
  private record: ApiQuarvDevice = {};

  protected readonly Step = CloudDeviceStep;
  /** The key of its text. */
  protected readonly error = signal('');
  protected readonly fields = form(signal({ myQuarvID: '', displayName: '', securityKey: '' }), (row) => {
    for (const number of [row.myQuarvID, row.securityKey]) {
      required(number);
      pattern(number, /^\s*\d+\s*$/);
    }
    maxLength(row.displayName, 32);
  });

  protected readonly slides = new SlidesProvider<CloudDeviceStep>([
    {
      ID: MYQUARV_ID,
      isValid: () => this.fields.myQuarvID().valid(),
      onNext: () => this.asking(() => this.renewSecurityKey()),
    },
    {
      ID: SECURITY_KEY,
      canGoBack: () => false,
      isValid: () => this.fields.securityKey().valid(),
      onNext: () => this.asking(() => this.addDevice()),
    },
    { ID: FINISHED, canGoBack: () => false },
  ]);

  constructor() {
    stayOpen();
  }

  private async renewSecurityKey(): Promise<CloudDeviceStep> {
    const myQuarvID = Number(this.fields.myQuarvID().value());
    const { data } = await this.client.send('setQuarvDeviceSecurityKey', { apiQuarvDevice: { myQuarvID } });
    if (!data) throw new Error('no record of the device');
    this.record = data;
    const name = `${this.translate.instant('DEVICES.VIEW_LIST_MYQUARV_DEVICES.DEVICE')} ${myQuarvID}`;
    this.fields.displayName().value.set(name);
    return SECURITY_KEY;
  }

  private async addDevice(): Promise<CloudDeviceStep> {
    const { displayName, securityKey } = this.fields().value();
    await this.client.send('getQuarvDeviceSecurityKey', {
      apiQuarvDevice: { ...this.record, displayName },
      securityKey: Number(securityKey),
    });
    return FINISHED;
  }

  /** A failure is told on the last slide: whoever wants to try again begins anew. */
  private asking(call: () => Promise<CloudDeviceStep>): Observable<CloudDeviceStep> {
    return defer(() => {
      const end = this.overlays.loadingMessage.present();
      const answer = call().catch((failure: unknown) => {
        this.error.set(securityKeyError(failure));
        return FINISHED;
      });
      return from(answer).pipe(finalize(end));
    });
  }
}
