import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import {
  AddRow,
  type Choice,
  NO_DEVICE_NEEDED,
  RowGroup,
  SelectRow,
  SettingsForm,
  TextRow,
  ToggleRow,
  ValueRow,
} from '@app/forms';
import { askBeforeLeaving, Navigation, Visit } from '@app/navigation/navigation';
import { Alerts } from '@app/services/alerts';
import { OverlaysProvider } from '@app/services/overlays';
import { PageHeader } from '@app/widgets/page-header';
import { SharedDevicePermission } from '@core/model/cloud-device';
import { PushNotificationsProvider } from '../push/push-notifications.provider';
import { CloudDeviceEditor } from './cloud-device-editor';

const PERMISSIONS: readonly Choice<SharedDevicePermission>[] = [
  { value: SharedDevicePermission.None, text: 'DEVICES.VIEW_ADD_EDIT.SHARED_PERMISSIONS.NONE' },
  { value: SharedDevicePermission.Read, text: 'DEVICES.VIEW_ADD_EDIT.SHARED_PERMISSIONS.READ' },
  { value: SharedDevicePermission.ReadWrite, text: 'DEVICES.VIEW_ADD_EDIT.SHARED_PERMISSIONS.READ_WRITE' },
];

/** The name of a cloud device, and with whom it is shared; of one that belongs to somebody else, whose it is. */
@Component({
  selector: 'app-devices-cloud',
  imports: [
    AddRow,
    IonButton,
    IonIcon,
    PageHeader,
    RowGroup,
    SelectRow,
    SettingsForm,
    TextRow,
    ToggleRow,
    TranslatePipe,
    ValueRow,
  ],
  providers: [CloudDeviceEditor, NO_DEVICE_NEEDED],
  templateUrl: './cloud-device-page.html',
  styles: `
    .row ion-button {
      width: var(--app-touch);
      margin: -4px -8px -4px 0;
    }
  `,
})
export class CloudDevicePage implements OnInit {
  readonly deviceIndex = input<number>();

  protected readonly editor = inject(CloudDeviceEditor);
  private readonly navigation = inject(Navigation);
  private readonly visit = inject(Visit);
  private readonly alerts = inject(Alerts);
  private readonly overlays = inject(OverlaysProvider);
  private readonly translate = inject(TranslateService);

  protected readonly isPushOn = inject(PushNotificationsProvider).isOn;
  protected readonly permissions = PERMISSIONS;
  protected readonly permission = computed(() => {
    const { MyQuarvSharedDevicePermission: permission } = this.editor.device();
    return PERMISSIONS.find(({ value }) => value === permission)?.text;
  });

  /** The cloud. It does what it was asked also when the page is left. */
  private isAsking = false;

  constructor() {
    askBeforeLeaving(() => !this.isAsking && this.editor.changed());
  }

  async ngOnInit(): Promise<void> {
    const end = this.overlays.loadingMessage.present();
    await this.editor.open(this.deviceIndex());
    end();
  }

  protected async save(): Promise<void> {
    const refused = await this.run('DEVICES.ALERT_EDIT_MYQUARV_DEVICE.MESSAGE', () => this.editor.save());
    if (!refused) return;
    if (refused.length) {
      await this.alerts.tell('DEVICES.ALERT_SHARE_WRONG_USERNAMES.MESSAGE', { value: refused.join('\n') });
    }
    await this.navigation.leave(this.visit);
  }

  protected async addShare(): Promise<void> {
    const { role, typed = '' } = await this.alerts.open({
      text: 'DEVICES.VIEW_ADD_EDIT.PROMPT_ADD_SHARE.MESSAGE',
      inputs: [{ name: 'typed', type: 'email' }],
      buttons: [
        { text: this.translate.instant('SHARED.BUTTONS.CANCEL'), role: 'cancel' },
        { text: this.translate.instant('SHARED.BUTTONS.OK'), role: 'ok' },
      ],
    }).answer;
    if (role === 'ok' && typed.trim()) this.editor.addShare(typed.trim());
  }

  protected async showConfirm(): Promise<void> {
    if (!(await this.alerts.ask('DEVICES.VIEW_ADD_EDIT.CONFIRM_REMOVE.MESSAGE'))) return;
    const isRemoved = await this.run('DEVICES.ALERT_REMOVE_MYQUARV_DEVICE.MESSAGE', () =>
      this.editor.remove().then(() => true),
    );
    if (isRemoved) await this.navigation.leave(this.visit);
  }

  /** Covers the page while the cloud is asked. Nothing comes back when it has failed, which the text with this key tells. */
  private async run<T>(failure: string, task: () => Promise<T>): Promise<T | undefined> {
    const end = this.overlays.loadingMessage.present();
    this.isAsking = true;
    try {
      return await task();
    } catch {
      void this.alerts.tell(failure);
      return undefined;
    } finally {
      this.isAsking = false;
      end();
    }
  }
}
