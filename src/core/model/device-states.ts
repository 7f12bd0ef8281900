/** What a device reports about its keypad, its memory and its way of working. */
export const DEVICE_STATES = {
  KEY_NONE: 0,
  KEY_LEFT: 1,
  KEY_RIGHT: 2,
  KEY_UP: 3,
  KEY_DOWN: 4,
  KEY_ESC: 5,
  KEY_RETURN: 6,
  KEY_SUN: 7,
  KEY_CLOCK: 8,
  KEY_PH: 9,
  KEY_TEMP: 10,
  KEY_RETURN_ESC: 11,
  KEY_FUNCTION: 12,
  KEY_UNDEFINED: 255,

  MEMORYSTATE_OK: 0,
  /** The settings were reset, and all controls rest until the state is written back to OK. */
  MEMORYSTATE_DEFAULTS: 1,
  MEMORYSTATE_DEFECTIVE: 2,

  OPMODE_NORMAL: 0,
  OPMODE_DIAGNOSTICS: 1,
  OPMODE_LIGHTDEMO: 2,
  OPMODE_LIGHTSCENETEST: 3,
  OPMODE_MAINTENANCE: 4,
  OPMODE_SPMANUOVERRIDE: 5,
  OPMODE_MANUILLUMINATION: 6,

  // Bits of the word that holds the settings of the device's own display.
  LANGUAGEMASK: 3,
  KEYBEEPMASK: 4,
} as const;
