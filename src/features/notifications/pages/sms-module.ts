import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { DeviceTasks } from '@app/feature/device-tasks';
import { NumberRow, RowGroup, SettingsForm, TextRow, TimeRow, ToggleRow, ValueRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { NotificationRows } from '../notification-rows';
import { AddEditSmsNotificationModal } from '../pages';
import { SmsModuleEditor } from '../sms-editor';
import { getModuleStateText, SMS_MODULE_DEFS, type SMSModuleMessagePara } from '../sms-model';
import { sendTestSMS } from '../sms.provider';

const UNKNOWN = '---';

/** The module on the bus that sends text messages, and what it sends to whom. */
@Component({
  selector: 'app-sms-module',
  imports: [
    IonContent,
    NotificationRows,
    NumberRow,
    PageHeader,
    RowGroup,
    SettingsForm,
    TextRow,
    TimeRow,
    ToggleRow,
    TranslatePipe,
    ValueRow,
  ],
  providers: [SmsModuleEditor],
  templateUrl: './sms-module.html',
})
export class SmsModulePage {
  private readonly device = inject(DEVICE);
  private readonly modals = inject(Modals);
  private readonly tasks = inject(DeviceTasks);
  protected readonly editor = inject(SmsModuleEditor);
  protected readonly messages = this.editor.messages;
  protected readonly module = this.editor.module;
  protected readonly firmware = this.module?.Firmwareversion ?? 0;

  protected readonly hint = computed(() => {
    if (this.messages.isReading()) return 'SMS_MODULE.READING';
    if (!this.messages.isWhole()) return 'SMS_MODULE.NOT_ALL_READ';
    return this.messages.messages().length ? '' : 'SMS_MODULE.EMPTY';
  });
  protected readonly stateText = computed(() => {
    const state = getModuleStateText(this.editor.copy().ModuleState);
    return state ? `SMS_MODULE.STATES.${state}` : UNKNOWN;
  });
  protected readonly powerCut = computed(() => {
    const { Powercut } = this.editor.copy();
    return Powercut === null ? UNKNOWN : `SHARED.BUTTONS.${Powercut ? 'YES' : 'NO'}`;
  });
  protected readonly digitalInputs = computed(() => {
    const { DigitalInputs: on } = this.editor.copy();
    const inputs = [...Array(SMS_MODULE_DEFS.DIGITALIN_COUNT).keys()];
    return inputs.map((input) => (on ? `SHARED.SWITCH_STATE.${on.includes(input) ? 'ON' : 'OFF'}` : UNKNOWN));
  });

  ionViewWillEnter(): void {
    if (this.module) this.editor.open();
  }

  /** Adds one where the place is free. */
  protected async editNotification(data: SMSModuleMessagePara): Promise<void> {
    const message = await this.modals.open(AddEditSmsNotificationModal, { data, moduleFirmware: this.firmware });
    if (message) this.messages.put(message);
  }

  protected sendTestSMS(message: SMSModuleMessagePara): void {
    const texts = {
      question: 'SMS_MODULE.CONFIRM_TEST_SMS.MESSAGE',
      done: 'SMS_MODULE.CONFIRM_TEST_SMS.MESSAGE_SENT',
      failed: 'SMS_MODULE.TEST_FAILED.MESSAGE',
    };
    sendTestSMS(this.device, message).pipe(this.tasks.acting(texts)).subscribe();
  }
}
