import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import {
  type Choice,
  CommentRow,
  deviceText,
  emailAddress,
  minutesOf,
  RecordEditor,
  RowGroup,
  SelectRow,
  shownIf,
  TextRow,
  timeText,
  ToggleRow,
  WritePermissionRequired,
} from '@app/forms';
import { Alerts } from '@app/services/alerts';
import { EntryFrame } from '@app/widgets/entry-frame';
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import { ConditionRows } from '../condition-rows';
import { bodyOf, type Message, messageOf } from '../email-message';
import {
  DIGITAL_INPUTS,
  EMAILCONDISOURCE as SOURCE,
  type EmailSettingsPara,
  EMPTY_EMAIL,
  isFree,
} from '../email-model';
import { getEmailTokens } from '../email-tokens';
import { NotificationModal } from './notification-modal';

const TEXTS = 'EMAIL_NOTIFICATION.MODAL_ADD_EDIT';

type EditedEmail = EmailSettingsPara & Message & { readonly time: string | null };

const EMPTY: EditedEmail = { ...EMPTY_EMAIL, advancedMessageMode: false, selectedToken: 0, time: '' };

@Component({
  selector: 'app-add-edit-email-notification-modal',
  imports: [
    CommentRow,
    ConditionRows,
    EntryFrame,
    IonButton,
    RowGroup,
    SelectRow,
    TextRow,
    ToggleRow,
    TranslatePipe,
    WritePermissionRequired,
  ],
  templateUrl: './add-edit-email-notification-modal.html',
  styles: `
    p {
      color: var(--app-alarm);
    }
  `,
})
export class AddEditEmailNotificationModalPage
  extends NotificationModal<EmailSettingsPara, EditedEmail>
  implements OnInit
{
  readonly data = input(EMPTY_EMAIL);

  protected readonly texts = TEXTS;
  private readonly alerts = inject(Alerts);
  private readonly translate = inject(TranslateService);

  private readonly tokens = getEmailTokens(this.translate);
  protected readonly tokenChoices = this.tokens.map(({ NAME }, value) => ({ value, text: NAME }));
  protected readonly sources: readonly Choice<number>[] = [
    { value: SOURCE.DONTSENDAUTO, text: 'EMAIL_NOTIFICATION.CONDITIONS.NEVER' },
    { value: SOURCE.ALWAYS, text: 'EMAIL_NOTIFICATION.CONDITIONS.ALWAYS' },
    { value: SOURCE.ALARM, text: 'EMAIL_NOTIFICATION.CONDITIONS.ALARM' },
    ...Array.from({ length: DIGITAL_INPUTS }, (_, i) => ({
      value: SOURCE.DIGITALIN1 + i,
      text: `${this.translate.instant('SHARED.SPF.DIGITAL_INPUT')} ${i + 1}`,
    })),
  ];

  protected readonly empty = EMPTY_EMAIL;
  protected readonly isFree = isFree;
  protected readonly editor = new RecordEditor(EMPTY);
  protected readonly form = this.editor.formOfTold((email) => {
    required(email.recipient);
    emailAddress(email.recipient);
    deviceText(email.recipient, () => DEFS.SMTP_RECIPIENT_SIZE);
    required(email.subject);
    deviceText(email.subject, () => DEFS.SMTP_SUBJECT_SIZE);
    // The device keeps a line feed behind it.
    deviceText(email.body, () => DEFS.SMTP_BODY_SIZE - 1);
    shownIf(email, ({ advancedMessageMode }) => advancedMessageMode, [email.body]);
    shownIf(email, ({ advancedMessageMode }) => !advancedMessageMode, [email.selectedToken]);
    shownIf(email, ({ conditionSource }) => conditionSource !== SOURCE.DONTSENDAUTO, [email.conditionTrigger]);
  });

  protected readonly bodyFault = computed(() => {
    const [fault] = this.form.body().errors();
    if (!fault) return undefined;
    return fault.kind === 'letters' ? 'SHARED.WESTERN_LETTERS_ONLY' : 'EMAIL_NOTIFICATION.TOO_LONG';
  });

  ngOnInit(): void {
    const email = this.data();
    const { sendTimeDuration: minutes } = email;
    const time = minutes === null ? null : timeText(minutes);
    this.editor.load({ ...email, ...messageOf(email, this.tokens), time });
  }

  protected async addToken(): Promise<void> {
    const { CANCEL, ADD } = this.translate.instant('SHARED.BUTTONS');
    const { role, typed } = await this.alerts.open({
      text: `${TEXTS}.PROMPT_ADD_TOKEN.MESSAGE`,
      inputs: this.tokens.map(({ NAME, TOKEN }) => ({ type: 'radio', label: NAME, value: { typed: TOKEN } })),
      buttons: [
        { text: CANCEL, role: 'cancel' },
        { text: ADD, role: 'add' },
      ],
    }).answer;
    if (role === 'add' && typed) this.editor.editFields({ body: `${this.editor.copy().body}${typed}\n` });
  }

  protected save(): void {
    const { advancedMessageMode, selectedToken, time, ...email } = this.editor.copy();
    const message = { advancedMessageMode, selectedToken, body: email.body };
    void this.modals.close({
      ...email,
      recipient: email.recipient.trim(),
      body: bodyOf(this.data(), message, this.tokens),
      sendTimeDuration: time === null ? null : minutesOf(time),
    });
  }
}
