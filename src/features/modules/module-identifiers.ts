/** What is plugged into a slot of a controller. */
export const MODULE_IDENTIFIER = {
  MODULECLASS_INTELLIGENT: 0,
  MODULECLASS_COM: 1,
  MODULECLASS_ANALOGIN: 2,
  MODULECLASS_COMMUNICATION: 4,
  /** The slot is empty. */
  MODULECLASS_NONE: 7,
  MODULECLASS_MEDRIX: 8,

  /** Makes a module another one. */
  MODULECMD_SETIDENTIFIER: 43,

  MODULEID_PH_2LEVEL: 14,
  MODULEID_REDOX_2LEVEL: 15,
  MODULEID_INT_PH: 16,
  MODULEID_INT_REDOX: 17,
  MODULEID_INT_PH_TEMP: 20,
  MODULEID_INT_CONDUCTANCE_F_PH: 21,
  MODULEID_INT_CONDUCTANCE_S_PH: 22,
  MODULEID_INT_CONDUCTANCE_F_REDOX: 24,
  MODULEID_INT_CONDUCTANCE_S_REDOX: 25,
  MODULEID_INT_PH_REDOX: 27,
  MODULEID_INT_REDOX_TEMP: 28,
  MODULEID_PH: 32,
  MODULEID_PWC: 48,
} as const;

const ID = MODULE_IDENTIFIER;

/** As the maker calls them. */
const NAMES: Readonly<Record<number, string>> = {
  1: 'SERIAL',
  2: 'WLAN',
  3: 'LAN',
  4: 'WiFiLAN',
  8: 'DALI',
  9: '2L4S',
  10: 'HUMI & TEMP',
  11: '4L',
  12: 'ADIN',
  13: '4LEVEL',
  14: 'PH & 2LEVEL',
  15: 'REDOX & 2LEVEL',
  28: 'REDOX & TEMP',
  32: 'PH',
  33: 'REDOX',
  34: 'COND S',
  35: 'TEMP',
  36: 'PH & TEMP',
  37: 'COND F & PH',
  38: 'COND S & PH',
  39: 'COND F',
  40: 'COND F & REDOX',
  41: 'COND S & REDOX',
  42: 'OXYGEN',
  43: 'PH & REDOX',
  44: 'COND B',
  48: 'PWC',
};

/** Nothing for a module that the app doesn't know. A built-in sensor is called like one that is plugged in. */
export function moduleName(identifier: number): string | undefined {
  const isBuiltIn = identifier >= ID.MODULEID_INT_PH && identifier <= ID.MODULEID_INT_PH_REDOX;
  return NAMES[isBuiltIn ? identifier + ID.MODULEID_PH - ID.MODULEID_INT_PH : identifier];
}

/** These inputs measure pH or redox, whichever probe is connected. */
const PAIRS: readonly (readonly number[])[] = [
  [ID.MODULEID_INT_PH, ID.MODULEID_INT_REDOX],
  [ID.MODULEID_INT_PH_TEMP, ID.MODULEID_INT_REDOX_TEMP],
  [ID.MODULEID_PH_2LEVEL, ID.MODULEID_REDOX_2LEVEL],
];
/** Conductivity of fresh or sea water, and pH or redox beside it. */
const CONDUCTIVITY: readonly number[] = [
  ID.MODULEID_INT_CONDUCTANCE_F_PH,
  ID.MODULEID_INT_CONDUCTANCE_S_PH,
  ID.MODULEID_INT_CONDUCTANCE_F_REDOX,
  ID.MODULEID_INT_CONDUCTANCE_S_REDOX,
];

/** What a sensor module can be made, with what it is now; nothing for one that can't be changed. It goes by what it reports itself. */
export const kindsOf = (identifier: number | null): readonly number[] =>
  [...PAIRS, CONDUCTIVITY].find((kinds) => kinds.includes(identifier ?? 0)) ?? [];

/** There is something to set. */
export const moduleIsConfigurable = (identifier: number | null): boolean =>
  identifier === ID.MODULEID_PWC || kindsOf(identifier).length > 0;
