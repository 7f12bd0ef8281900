import { CONVERSIONS } from '@app/feature/conversions';

/** What the displays of the controllers can't show, and how people write it instead. */
const LETTERS: Record<string, string> = { ä: 'ae', ö: 'oe', ü: 'ue', Ä: 'Ae', Ö: 'Oe', Ü: 'Ue', ß: 'ss' };

/** The text as the device's own display can show it, cut to so many letters. */
export const makeTextDisplayConform = (text: string, maxLength: number): string =>
  text.replace(/[äöüÄÖÜß]/g, (letter) => LETTERS[letter]!).slice(0, maxLength);

/** For the pipe that writes dates. */
export const dateOfDays = (days: number | null): string | null => (days === null ? null : CONVERSIONS.date.read(days));
