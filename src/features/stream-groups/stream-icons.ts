import { addIcons } from 'ionicons';

// Lines on a field of 24 px, drawn as one set: how pumps take turns, how their power moves, and what it makes of the water.

const MODES = {
  none: 'M12 4a8 8 0 1 0 0 16 8 8 0 0 0 0-16M6.5 6.5l11 11',
  permanent: 'M3 8h17m-3-3 3 3-3 3M3 16h17m-3-3 3 3-3 3',
  permanentanti: 'M3 8h17m-3-3 3 3-3 3M21 16H4m3-3-3 3 3 3',
  sequence1: 'M3 18h5M9.5 12h5M16 6h5',
  sequence2: 'M3 18h4M7 12h4M10 6h4M13 12h4M17 18h4',
  surge1: 'M3 18 11 6v12l8-12v12',
  surge2: 'M2 18 7 6l5 12 5-12 5 12',
  random: 'M3 14l3-7 3 10 3-6 3 3 3-9 3 7',
  flowsensorcontrolled: 'M5 18a9 9 0 1 1 14 0M12 14l4-5',
};

const WAVE_FORMS = {
  none: 'M3 12h18',
  sinus: 'M3 12c3-9 6-9 9 0s6 9 9 0',
  square: 'M3 17h4V7h5v10h5V7h4',
};

const WAVE_PATTERNS = {
  random: 'M4 19v-5M8 19V8M12 19v-8M16 19V5M20 19v-6',
  swelling: 'M4 19v-3M8 19v-8M12 19V5M16 19v-8M20 19v-3',
  oscillating: 'M4 19V6M8 19v-5M12 19V6M16 19v-5M20 19V6',
  uniform: 'M4 19V8M8 19V8M12 19V8M16 19V8M20 19V8',
};

const PRESETS = {
  lagoon: 'M3 8c0 7 4 11 9 11s9-4 9-11M7 11c2-2 3 2 5 0s3 2 5 0',
  atoll: 'M3 12a9 6 0 1 0 18 0 9 6 0 1 0-18 0M8 12a4 2.5 0 1 0 8 0 4 2.5 0 1 0-8 0',
  reefcrest: 'M3 19h18M4 19C4 10 9 5 15 6c5 1 5 7 1 7 1-2-1-4-3-3-3 1-3 5-1 9',
  calmshore: 'M3 8c3 0 3 2 6 2s3-2 6-2 3 2 6 2M3 19l18-4',
  gyre: 'M19 13a7 7 0 1 1-2-6M17 3v4h-4',
  shortpulse: 'M3 17h4V6h2v11h5V6h2v11h5',
  constant: 'M3 9h18M3 15h18',
  custom: 'M5 19l1-4L16 5l3 3L9 18z',
};

const picture = (path: string) =>
  `data:image/svg+xml;utf8,<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 24 24'><path d='${path}' fill='none' stroke='currentColor' stroke-width='1.75' stroke-linecap='round' stroke-linejoin='round'/></svg>`;

/** Makes the pictures known to icons, and tells their names in the order of the values that they stand for. */
function drawn(kind: string, paths: Readonly<Record<string, string>>): readonly string[] {
  const named = Object.entries(paths).map(([name, path]) => [`custom-currentpumpgroup${kind}-${name}`, picture(path)]);
  addIcons(Object.fromEntries(named) as Record<string, string>);
  return named.map(([name]) => name!);
}

export const MODE_ICONS = drawn('mode', MODES);
export const WAVE_FORM_ICONS = drawn('waveform', WAVE_FORMS);
export const WAVE_PATTERN_ICONS = drawn('wavepattern', WAVE_PATTERNS);
/** By the `ImageIndex` of a preset. */
export const PRESET_ICONS = drawn('mode-preset', PRESETS);
