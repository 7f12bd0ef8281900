import { minutesOf, timeText } from '@app/forms';
import { CONDISOURCE, SMS_MODULE_DEFS, type SMSModuleMessagePara } from './sms-model';

/** A message as people edit it: of the digital inputs the source names the first one, and the number the one that is meant. */
export interface EditedSms extends SMSModuleMessagePara {
  readonly digInputIndex: number;
  /** For a time row. */
  readonly time: string;
}

const INPUTS = [
  { first: CONDISOURCE.DIGITALIN1, count: SMS_MODULE_DEFS.DIGITALIN_COUNT },
  { first: CONDISOURCE.EXTDIGITALIN1, count: SMS_MODULE_DEFS.EXTDIGITALIN_COUNT },
];

/** The digital inputs among which this source is one. */
export const inputsWith = (source: number) =>
  INPUTS.find(({ first, count }) => source >= first && source < first + count);

export function toEdited(sms: SMSModuleMessagePara): EditedSms {
  const ConditionSource = inputsWith(sms.ConditionSource)?.first ?? sms.ConditionSource;
  const digInputIndex = sms.ConditionSource - ConditionSource;
  return { ...sms, ConditionSource, digInputIndex, time: timeText(sms.SendTimeDuration) };
}

export const fromEdited = ({ digInputIndex, time, ...sms }: EditedSms): SMSModuleMessagePara => ({
  ...sms,
  ConditionSource: sms.ConditionSource + digInputIndex,
  SendTimeDuration: minutesOf(time),
});
