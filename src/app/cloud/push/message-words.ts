/** Names a word from which the cloud puts push messages together. */
export type WordName = `notificationTypeName_Systemstatus_${string}`;

/** Another word follows: they end with a blank. */
const BEGINNINGS = [
  'ACTIVITY',
  'ALARM',
  'DOSINGPUMP',
  'EVENTOVER',
  'FEEDPAUSE',
  'FLOWSENSOR',
  'LEVEL_CONTROL',
  'MAINTENANCE',
  'MXBCOM',
  'POWERCUT',
  'REMINDER',
  'SENSOR',
  'WARNING',
  'WATERCHANGE',
];
/** They stand for what has no name of its own. */
const NAMES = [
  'DOSINGPUMP',
  'FEEDPAUSE',
  'FLOWSENSOR',
  'IONWARDEN',
  'KHWARDEN',
  'LEVEL_CONTROL',
  'MAINTENANCE',
  'REMINDER',
  'SENSOR',
  'WATERCHANGE',
];

const WORDS = [
  ...BEGINNINGS.map((key) => ({ name: key, key, end: ' ' })),
  ...NAMES.map((key) => ({ name: `RESOURCENAME_${key}`, key, end: '' })),
].map((word) => ({ ...word, name: `notificationTypeName_Systemstatus_${word.name}` as WordName }));

export const WORD_NAMES: readonly WordName[] = WORDS.map(({ name }) => name);

/** All words, from texts by their keys. */
export const messageWords = (texts: Readonly<Record<string, string>>): Record<WordName, string> =>
  Object.fromEntries(WORDS.map(({ name, key, end }) => [name, texts[key] + end]));
