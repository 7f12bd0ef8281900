import type { Choice } from '@app/forms';

/** The languages of the app's texts, each in its own. */
export const LANGUAGES: readonly Choice<string>[] = [
  { value: 'en', text: 'SHARED.LANGUAGES.ENGLISH' },
  { value: 'de', text: 'SHARED.LANGUAGES.GERMAN' },
  { value: 'fr', text: 'SHARED.LANGUAGES.FRENCH' },
  { value: 'zh', text: 'SHARED.LANGUAGES.CHINESE' },
  { value: 'it', text: 'SHARED.LANGUAGES.ITALIAN' },
  { value: 'es', text: 'SHARED.LANGUAGES.SPANISH' },
  { value: 'nl', text: 'SHARED.LANGUAGES.DUTCH' },
];
