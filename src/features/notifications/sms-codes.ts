import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import { CodeParaType } from '@core/model/codes/codes-paras';
import { type NotificationTable, onceTold } from './notification-places';
import { CONDISOURCE, EMPTY_SMS, SMS_MODULE_DEFS, type SMSModuleMessagePara, type SMSModulePara } from './sms-model';

const number = (plus: number) => ({ code: 'MXB_SPECIALCODES_START', plus }) as const;
const text = (plus: number) => ({ ...number(3000 + plus), type: CodeParaType.STRING }) as const;

/** A number that is no PIN. */
const NO_PIN = 10_000;
/** The module's battery tells hundredths of a volt. */
const [EMPTY_BATTERY, FULL_BATTERY] = [330, 420];

/** Each value takes half a second, for which the messages wait. */
const live = { every: 5000 } as const;

export const SMS_MODULE: Table<SMSModulePara> = {
  empty: {
    resourceIndex: 0,
    UseMedrixTime: null,
    TransmissionEnabled: null,
    SIMPIN: null,
    MaxSMSPerDay: null,
    ServiceCenterNumber: null,
    Time: null,
    SMSCounter: null,
    ModuleState: null,
    Powercut: null,
    Battery: null,
    DigitalInputs: null,
  },
  rows: [
    { ...number(2059), live, field: 'ModuleState' },
    { ...number(2051), live, field: 'Powercut', as: 'flag' },
    {
      ...number(2050),
      live,
      ...packed<SMSModulePara>({ DigitalInputs: { from: 0, count: SMS_MODULE_DEFS.DIGITALIN_COUNT } }),
    },
    {
      ...number(2058),
      live: { every: 60_000 },
      fields: ['Battery'],
      read({ data = 0 }) {
        const charge = (data - EMPTY_BATTERY) / (FULL_BATTERY - EMPTY_BATTERY);
        return { Battery: 100 * Math.max(0, Math.min(charge, 1)) };
      },
    },
    {
      ...number(11),
      when: (_, on) => (on?.Firmwareversion ?? 0) >= 3,
      field: 'UseMedrixTime',
      as: 'flag',
    },
    {
      ...number(8),
      fields: ['SIMPIN'],
      read: ({ data = NO_PIN }) => ({ SIMPIN: data < NO_PIN ? `${data}`.padStart(4, '0') : '' }),
      write: ({ SIMPIN }) => (SIMPIN ? Number(SIMPIN) : NO_PIN),
    },
    { ...number(86), field: 'TransmissionEnabled', as: 'flag' },
    { ...number(89), field: 'MaxSMSPerDay' },
    {
      ...number(2060),
      live: { every: 10_000, silence: () => ({ Time: '' }) },
      field: 'Time',
      as: 'time',
    },
    { ...number(2061), live, field: 'SMSCounter' },
    { ...text(90), field: 'ServiceCenterNumber' },
  ],
};

const each = { at: (place: number) => 30 * place } as const;

export const SMS_MESSAGES: NotificationTable<SMSModuleMessagePara> = {
  empty: EMPTY_SMS,
  count: () => SMS_MODULE_DEFS.SMSCOUNT,
  recipient: 'RecipientPhoneNumber',
  title: 'Message',
  deleted: { RecipientPhoneNumber: '', ConditionSource: 0, ConditionTrigger: 0 },
  rows: [
    {
      ...each,
      ...number(120),
      meanwhile: { ConditionSource: CONDISOURCE.DONTSENDAUTO },
      ...onceTold(packed<SMSModuleMessagePara>({ ConditionSource: [0, 8], ConditionTrigger: [8, 8] }, 'cleared')),
    },
    { ...each, ...number(121), field: 'SendTimeDuration' },
    { ...each, ...number(123), field: 'AppendStatusReport', as: 'flag' },
    { ...each, ...number(124), field: 'ResponseTimeout' },
    { ...each, ...text(110), field: 'Message' },
    { ...each, ...text(128), field: 'Password' },
    { ...each, ...text(100), required: true, meanwhile: {}, field: 'RecipientPhoneNumber' },
  ],
};
