import { minutesOf, timeText } from '@app/forms';
import { CONDISOURCE, SMS_MODULE_DEFS, type SMSModuleMessagePara } from './sms-model';

/** A message as people edit it: of the digital inputs the source names the first one, and the number the one that is meant. */
export interface EditedSms extends SMSModuleMessagePara {
  readonly digInputIndex: number;
  /** For a time row. */
  readonly time: string | null;
}

const INPUTS = [
  { first: CONDISOURCE.DIGITALIN1, count: SMS_MODULE_DEFS.DIGITALIN_COUNT },
  { first: CONDISOURCE.EXTDIGITALIN1, count: SMS_MODULE_DEFS.EXTDIGITALIN_COUNT },
];

/** The digital inputs among which this source is one. */
export const inputsWith = (source: number | null) =>
  INPUTS.find(({ first, count }) => source !== null && source >= first && source < first + count);

export function toEdited(sms: SMSModuleMessagePara): EditedSms {
  const ConditionSource = inputsWith(sms.ConditionSource)?.first ?? sms.ConditionSource;
  const digInputIndex = (sms.ConditionSource ?? 0) - (ConditionSource ?? 0);
  const { SendTimeDuration: minutes } = sms;
  return { ...sms, ConditionSource, digInputIndex, time: minutes === null ? null : timeText(minutes) };
}

export const fromEdited = ({ digInputIndex, time, ...sms }: EditedSms): SMSModuleMessagePara => ({
  ...sms,
  ConditionSource: sms.ConditionSource === null ? null : sms.ConditionSource + digInputIndex,
  SendTimeDuration: time === null ? null : minutesOf(time),
});
