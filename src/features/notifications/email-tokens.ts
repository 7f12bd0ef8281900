import type { TranslateService } from '@ngx-translate/core';

/** Reports that the controller writes into an e-mail in place of these signs. */
const EMAIL_TOKENS = [
  { TranslationKey: '1TO10V_INTERFACES', Token: '$$REPS[30][4]$${{value0}} $$LCTR$$ : $$OTVI[x]$$\n$$REPE$$' },
  { TranslationKey: 'ALARM', Token: '$$REPS[10][5]$${{value0}} $$LCTR$$: $$ALMS[x]$$\n$$REPE$$' },
  { TranslationKey: 'EHEIM', Token: '$$EHMF$$' },
  { TranslationKey: 'FLOW_SENSORS', Token: '$$REPS[4][10]$$$$FLSN[x]$$ : $$FLSV[x]$$\n$$REPE$$' },
  { TranslationKey: 'ILLUMINATION', Token: '$$REPS[32][1]$$$$ILLN[x]$$ : $$ILLV[x]$$\n$$REPE$$' },
  { TranslationKey: 'KHW', Token: '$$SENN[k]$$ : $$SENV[k]$$' },
  { TranslationKey: 'IONW', Token: '$$SENN[i]$$ : $$SENV[i]$$' },
  { TranslationKey: 'LEVEL_CONTROL', Token: '$$REPS[12][6]$$$$LVCN[x]$$ : $$LVCO[x]$$\n$$REPE$$' },
  { TranslationKey: 'LEVEL_SENSORS', Token: '$$REPS[12][3]$$$$LEVN[x]$$ : $$LEVV[x]$$\n$$REPE$$' },
  { TranslationKey: 'REMINDERS', Token: '$$REPS[16][11]$${{value0}} $$LCTR$$ : $$RMDT[x]$$\n$$REPE$$' },
  { TranslationKey: 'SENSORS', Token: '$$REPS[32][0]$$$$SENN[x]$$ : $$SENV[x]$$\n$$REPE$$' },
  { TranslationKey: 'SWITCH_CHANNELS', Token: '$$REPS[64][2]$$$$SWIN[x]$$ : $$SWIS[x]$$\n$$REPE$$' },
] as const;

export interface EmailToken {
  readonly NAME: string;
  readonly TOKEN: string;
}

type TokenTexts = Record<string, { readonly NAME: string; readonly TEXTS?: Record<string, string> }>;

export function getEmailTokens(translate: TranslateService): readonly EmailToken[] {
  const texts = translate.instant('EMAIL_NOTIFICATION.TOKENS') as TokenTexts;
  return EMAIL_TOKENS.map(({ TranslationKey, Token }) => {
    const { NAME = '', TEXTS = {} } = texts[TranslationKey] ?? {};
    const fill = (token: string, [place, text]: [string, string]) => token.replace(`{{value${place}}}`, () => text);
    return { NAME, TOKEN: Object.entries(TEXTS).reduce(fill, Token) };
  });
}
