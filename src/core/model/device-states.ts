/** What a device reports about its memory and its way of working. */
export const DEVICE_STATES = {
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
} as const;
