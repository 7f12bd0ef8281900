import { Component, computed, input, type OnInit } from '@angular/core';
import { required } from '@angular/forms/signals';
import {
  type Choice,
  countedChoices,
  deviceText,
  RecordEditor,
  RowGroup,
  SelectRow,
  shownIf,
  TextRow,
  type Told,
  ToggleRow,
} from '@app/forms';
import { EntryFrame } from '@app/widgets/entry-frame';
import { ConditionRows } from '../condition-rows';
import { type EditedSms, fromEdited, inputsWith, toEdited } from '../edited-sms';
import {
  CONDISOURCE as SOURCE,
  EMPTY_SMS,
  isFree,
  SMS_MODULE_DEFS as DEFS,
  type SMSModuleMessagePara,
} from '../sms-model';
import { NotificationModal } from './notification-modal';

const SOURCES: readonly Choice<number>[] = [
  { value: SOURCE.DONTSENDAUTO, text: 'EMAIL_NOTIFICATION.CONDITIONS.NEVER' },
  { value: SOURCE.ALWAYS, text: 'EMAIL_NOTIFICATION.CONDITIONS.ALWAYS' },
  { value: SOURCE.CALL, text: 'SMS_MODULE.MODAL_ADD_EDIT.CONDITIONS.CALL' },
  { value: SOURCE.NOMEDRIXREPLY, text: 'SMS_MODULE.MODAL_ADD_EDIT.CONDITIONS.NO_REPLY' },
  { value: SOURCE.ALARM, text: 'EMAIL_NOTIFICATION.CONDITIONS.ALARM' },
  { value: SOURCE.POWERCUT, text: 'SMS_MODULE.POWERCUT' },
  { value: SOURCE.DIGITALIN1, text: 'SMS_MODULE.MODAL_ADD_EDIT.CONDITIONS.DIG_INPUT' },
];
const WITH_EXTERNAL_INPUTS = [
  ...SOURCES,
  { value: SOURCE.EXTDIGITALIN1, text: 'SMS_MODULE.MODAL_ADD_EDIT.CONDITIONS.EXT_DIG_INPUT' },
];
/** Of the module. */
const EXTERNAL_INPUTS_SINCE = 301;

@Component({
  selector: 'app-add-edit-sms-notification-modal',
  imports: [ConditionRows, EntryFrame, RowGroup, SelectRow, TextRow, ToggleRow],
  templateUrl: './add-edit-sms-notification-modal.html',
})
export class AddEditSmsNotificationModalPage
  extends NotificationModal<SMSModuleMessagePara, EditedSms>
  implements OnInit
{
  readonly data = input(EMPTY_SMS);
  readonly moduleFirmware = input(0);

  protected readonly empty = EMPTY_SMS;
  protected readonly isFree = isFree;
  protected readonly texts = 'SMS_MODULE.MODAL_ADD_EDIT';
  protected readonly editor = new RecordEditor(toEdited(EMPTY_SMS));
  protected readonly form = this.editor.formOfTold((sms) => {
    required(sms.RecipientPhoneNumber);
    deviceText(sms.RecipientPhoneNumber, () => DEFS.TEXT_SIZE);
    deviceText(sms.Message, () => DEFS.TEXT_SIZE);
    required(sms.Password);
    deviceText(sms.Password, () => DEFS.PASSWORD_SIZE);
    const isSentAtTimes = ({ ConditionSource: source }: Told<EditedSms>) =>
      source !== SOURCE.DONTSENDAUTO && source !== SOURCE.CALL;
    shownIf(sms, isSentAtTimes, [sms.ConditionTrigger]);
    shownIf(sms, ({ ConditionSource }) => ConditionSource === SOURCE.CALL, [sms.Password]);
    shownIf(sms, ({ ConditionSource }) => !!inputsWith(ConditionSource), [sms.digInputIndex]);
  });

  protected readonly sources = computed(() =>
    this.moduleFirmware() < EXTERNAL_INPUTS_SINCE ? SOURCES : WITH_EXTERNAL_INPUTS,
  );
  protected readonly digInputs = computed(() => {
    const { count = 0 } = inputsWith(this.editor.copy().ConditionSource) ?? {};
    return countedChoices([...Array(count).keys()]);
  });

  ngOnInit(): void {
    this.editor.load(toEdited(this.data()));
  }

  protected save(): void {
    void this.modals.close(fromEdited(this.editor.copy()));
  }
}
