import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { type Choice, RowGroup, SecretRow, SelectRow, ValueRow } from '@app/forms';
import { Alerts } from '@app/services/alerts';
import { DEVICE } from '@app/services/current-device';
import { isMyQuarvConnectionType } from '@core/link/connection-types';
import { SystemEditor } from '../system-editor';
import { CloudRegistration } from './cloud-registration';

const MODES: readonly Choice<number>[] = [
  { value: 0, text: 'SYSTEM.MYQUARV_MODES.INACTIVE' },
  { value: 1, text: 'SYSTEM.MYQUARV_MODES.READONLY' },
  { value: 2, text: 'SYSTEM.MYQUARV_MODES.READWRITE' },
];

/** Rows of the system page: what the cloud may do with the device. Over the cloud itself they only tell it. */
@Component({
  selector: 'app-cloud-access',
  imports: [IonButton, RowGroup, SecretRow, SelectRow, TranslatePipe, ValueRow],
  providers: [CloudRegistration],
  template: `
    <app-row-group heading="SYSTEM.GROUPS.MYQUARV">
      <app-secret-row label="SYSTEM.MYQUARV_ID" [value]="system().myQuarvID?.toString() ?? null" />
      @if (isLocal) {
        <app-secret-row label="SYSTEM.MYQUARV_SECURITY_KEY" [value]="securityKey()" />
        <app-select-row
          label="SYSTEM.MYQUARV_MODE"
          [field]="form.myQuarvMode"
          [choices]="modes"
          [mayChange]="change_myQuarvMode"
        />
      } @else {
        <app-value-row
          label="SYSTEM.MYQUARV_MODE"
          [value]="modes[system().myQuarvMode === 1 ? 1 : 2]!.text | translate"
        />
      }
    </app-row-group>
    @if (isAddable()) {
      <ion-button
        expand="block"
        fill="outline"
        [disabled]="!editor.stored.myQuarvMode"
        (click)="registration.addMyQuarvDevice(editor.stored.myQuarvID!)"
      >
        {{ 'SYSTEM.BTN_ADD_MYQUARV' | translate }}
      </ion-button>
    }
  `,
  styles: 'ion-button { margin-top: var(--app-pad); }',
})
export class CloudAccess {
  private readonly alerts = inject(Alerts);
  protected readonly registration = inject(CloudRegistration);
  protected readonly editor = inject(SystemEditor);
  protected readonly form = this.editor.form;
  protected readonly system = this.editor.copy;
  protected readonly modes = MODES;
  protected readonly securityKey = computed(() => {
    const key = this.system().myQuarvSecurityKey;
    return key ? `${key}` : null;
  });
  protected readonly isLocal = !isMyQuarvConnectionType(inject(DEVICE).socket.getConnectionType());
  protected readonly isAddable = computed(() => this.isLocal && this.registration.isOffered(this.editor.stored));

  /** Tells what a device needs that is to be reached over the cloud. */
  protected readonly change_myQuarvMode = async (mode: number): Promise<boolean> => {
    if (mode) void this.alerts.tell('SYSTEM.ALERT_QUARVDEVICEESTABLISHCONNECTION.MESSAGE');
    return true;
  };
}
