const [SECONDS, MINUTES, HOURS] = ['LIGHT_EFFECTS.SECONDS', 'LIGHT_EFFECTS.MINUTES', 'LIGHT_EFFECTS.HOURS'];

/** In which the devices count each of these. */
export const UNITS = {
  storm: MINUTES,
  stormWait: HOURS,
  cloudWait: MINUTES,
  cloud: SECONDS,
  cloudOffset: SECONDS,
  scene: MINUTES,
  fade: SECONDS,
} as const;
