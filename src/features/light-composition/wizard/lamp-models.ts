import { getLightMixProject } from '@core/model/light-mix-project';
import { LIGHTBAR_TYPE } from '@features/lightbar/lightbar.provider';

// The lamps that the wizard knows, by the numbers of their templates.

/** How a lamp hangs on the controller. */
export const LAMP_TYPES = { LIGHTBAR_CORVANE: 0, LIRRA_KQ: 1, ONETOTENV: 2, LIGHTBAR_MIX: 3 } as const;
export type LampType = (typeof LAMP_TYPES)[keyof typeof LAMP_TYPES];

/** Any other lamp on a 1-10V interface. */
export const OTHER_LAMP = -1;
const LIGHTBARS = [0, 1, 2, 3, 13, 14, 15, 16, 17];
const CORVANES = [4, 5, 6, 7];
export const CORVANE_RGB = 7;
const KQ8 = [18, 19, 20];
const KQ7 = [9, 10, 11, 12];

interface Lamps {
  readonly models: readonly number[];
  /** The length, in the unit for which the templates tell the light. */
  readonly lengths: readonly { readonly value: number; readonly text: string }[];
}

const LIGHTBAR_LENGTHS = Array.from({ length: 17 }, (_, i) => ({ value: i + 3, text: `${40 + 10 * i} cm` }));

export const LAMPS: Readonly<Record<LampType, Lamps>> = {
  [LAMP_TYPES.LIGHTBAR_CORVANE]: { models: [...LIGHTBARS, ...CORVANES], lengths: LIGHTBAR_LENGTHS },
  [LAMP_TYPES.LIRRA_KQ]: {
    models: [...KQ8, ...KQ7],
    lengths: [
      { value: 4, text: 'Lirra KQ 7x04' },
      { value: 6, text: 'Lirra KQ 7x06' },
    ],
  },
  [LAMP_TYPES.ONETOTENV]: {
    models: [8, OTHER_LAMP],
    lengths: [
      { value: 5, text: 'Lirra Drift-Rod 55' },
      { value: 9, text: 'Lirra Drift-Rod 95' },
    ],
  },
  [LAMP_TYPES.LIGHTBAR_MIX]: { models: LIGHTBARS, lengths: LIGHTBAR_LENGTHS },
};

/** The length of a model that has only one; of an unknown lamp it means nothing. */
export function onlyLengthOf(model: number): number | undefined {
  if (KQ8.includes(model)) return 6;
  return model === OTHER_LAMP ? 1 : undefined;
}

const WORDS = 'MULTICHANNEL_SETUP.CONFIGURE_ILLUMINATION_WIZARD.SLIDE_SELECT_LAMP_MODEL';
/** What people call some models, beside or in place of their names. */
const KEYS: Readonly<Record<number, string>> = {
  [OTHER_LAMP]: `${WORDS}.OTHER_1TO10V`,
  9: `${WORDS}.KQ7_FRESHWATER`,
  10: `${WORDS}.KQ7_SEAWATER`,
};

export const nameOfModel = (model: number, translate: (key: string) => string): string =>
  [getLightMixProject(model)?.Name, KEYS[model] && translate(KEYS[model])].filter(Boolean).join(' ');

/** As what the controller has to drive lightbars of these models. */
export function lightbarTypeOf(models: readonly number[]): number {
  if (models.some((model) => model > 12)) return LIGHTBAR_TYPE.LIGHTBAR3;
  return models.some((model) => CORVANES.includes(model)) ? LIGHTBAR_TYPE.CORVANE : LIGHTBAR_TYPE.LIGHTBAR1AND2;
}
