/*
 * Loads the texts of a language from the JSON file named after it.
 */
import type { Texts } from '@app/services/loader';

export const texts: Texts = (language) => import(`./${language}.json`);
