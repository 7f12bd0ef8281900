import { type EmailSettingsPara, isFree } from './email-model';
import type { EmailToken } from './email-tokens';

/** The text of an e-mail as people edit it: one of the reports alone, or free text. Null where it isn't known. */
export interface Message {
  readonly advancedMessageMode: boolean | null;
  readonly selectedToken: number | null;
  readonly body: string | null;
}

const oneKindOfLines = (text: string): string => text.replace(/\r\n?/g, '\n').trim();

/** The device keeps a line feed at the end, for which the limit of the free text has no room. */
const opened = (body: string): string => body.replace(/\r?\n$/, '');

export function messageOf(email: EmailSettingsPara, tokens: readonly EmailToken[]): Message {
  const stored = email.body;
  if (stored === null) return { advancedMessageMode: null, selectedToken: null, body: null };
  const report = tokens.findIndex(({ TOKEN }) => oneKindOfLines(TOKEN) === oneKindOfLines(stored));
  return {
    advancedMessageMode: report < 0 && !isFree(email),
    selectedToken: Math.max(report, 0),
    body: opened(stored),
  };
}

/** What the device is to hold; what nobody has changed stays as it is. */
export function bodyOf(email: EmailSettingsPara, message: Message, tokens: readonly EmailToken[]): string | null {
  const { advancedMessageMode, selectedToken, body } = message;
  if (email.body === null || body === null) return email.body;
  const text = advancedMessageMode ? body : tokens[selectedToken ?? 0]!.TOKEN;
  if (!isFree(email) && text === opened(email.body)) return email.body;
  return text.endsWith('\n') ? text : `${text}\n`;
}
