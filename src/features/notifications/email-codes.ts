import type { CodeRow } from '@app/feature/code-row';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import { BinaryHelpers } from '@core/model/byte-helpers';
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import type { Parameter } from '@core/model/codes/parameter';
import { isValidIp } from '@core/model/validation-predicates';
import { EMAILCONDISOURCE, type EMailPara, type EmailSettingsPara, EMPTY_EMAIL } from './email-model';
import { type NotificationTable, onceTold } from './notification-places';

const hostOf = ({ host }: EMailPara): string => host?.trim() ?? '';

export const ACCOUNT: Table<EMailPara> = {
  empty: {
    resourceIndex: 0,
    host: null,
    port: null,
    senderName: null,
    senderEMail: null,
    requiresAuthentication: null,
    authUser: null,
    authPassword: null,
    encrypted: null,
    emailSettings: [],
  },
  rows: [
    {
      code: 'SMTP_SERVERDOMAIN',
      fields: ['host'],
      read: ({ stringData = '' }) => ({ host: stringData }),
      write: (account) => (isValidIp(hostOf(account)) ? '' : hostOf(account)),
    },
    // Of the two, the device goes by the address.
    {
      code: 'SMTP_SERVERIP',
      required: true,
      fields: ['host'],
      read: ({ dataUnsigned = 0 }) => (dataUnsigned ? { host: BinaryHelpers.long2ip(dataUnsigned) } : {}),
      write: (account) => (isValidIp(hostOf(account)) ? BinaryHelpers.ip2long(hostOf(account)) : 0),
    },
    {
      code: 'SMTP_ACCESSMODE',
      fields: ['requiresAuthentication', 'encrypted'],
      read: ({ data }) => ({
        requiresAuthentication: data === DEFS.SMTP_MODE_AUTHLOGIN || data === DEFS.SMTP_MODE_VIAQUARV,
        encrypted: data === DEFS.SMTP_MODE_VIAQUARV,
      }),
      write: ({ requiresAuthentication, encrypted }) => {
        if (!requiresAuthentication) return DEFS.SMTP_MODE_NORMAL;
        return encrypted ? DEFS.SMTP_MODE_VIAQUARV : DEFS.SMTP_MODE_AUTHLOGIN;
      },
    },
    { code: 'SMTP_PORT', field: 'port' },
    { code: 'SMTP_ACCOUNT', field: 'authUser' },
    { code: 'SMTP_PASSWORD', field: 'authPassword' },
    {
      code: 'SMTP_SENDER',
      fields: ['senderEMail'],
      read: ({ stringData }) => ({ senderEMail: stringData }),
      write: ({ senderEMail }) => senderEMail?.trim(),
    },
    { code: 'SMTP_USERNAME', field: 'senderName' },
  ],
};

const block = { at: 'emailNotificationResourceInfo' } as const;

const PIECE = 32;

/** A text that is too long for one code. A piece may begin or end with a blank. */
const inPieces = (field: 'subject' | 'body', codes: readonly Parameter[]): CodeRow<EmailSettingsPara>[] =>
  codes.map((code, i) => ({
    ...block,
    code,
    fields: [field],
    // Without its beginning it isn't known.
    read: ({ stringData = '' }, email) =>
      i && email[field] === null ? {} : { [field]: (email[field] ?? '') + stringData },
    write: (email) => email[field]?.slice(i * PIECE, (i + 1) * PIECE),
  }));

export const EMAILS: NotificationTable<EmailSettingsPara> = {
  empty: EMPTY_EMAIL,
  count: 'emailNotificationResourceInfo',
  recipient: 'recipient',
  title: 'subject',
  deleted: { recipient: '', conditionSource: 0, conditionTrigger: 0 },
  rows: [
    {
      ...block,
      code: 'EMAIL1_CONDITION',
      meanwhile: { conditionSource: EMAILCONDISOURCE.DONTSENDAUTO },
      ...onceTold(packed<EmailSettingsPara>({ conditionTrigger: [0, 8], conditionSource: [8, 8] }, 'cleared')),
    },
    { ...block, code: 'EMAIL1_TIMEDURATION', field: 'sendTimeDuration' },
    { ...block, code: 'EMAIL1_APPENDSTATUSREPORT', field: 'appendStatusReport', as: 'flag' },
    ...inPieces('body', [
      'EMAIL1_BODY1',
      'EMAIL1_BODY2',
      'EMAIL1_BODY3',
      'EMAIL1_BODY4',
      'EMAIL1_BODY5',
      'EMAIL1_BODY6',
      'EMAIL1_BODY7',
      'EMAIL1_BODY8',
    ]),
    ...inPieces('subject', ['EMAIL1_SUBJECT1', 'EMAIL1_SUBJECT2']),
    { ...block, code: 'EMAIL1_RECIPIENT1', required: true, meanwhile: {}, field: 'recipient' },
  ],
};
