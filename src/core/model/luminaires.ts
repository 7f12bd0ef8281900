/*
 * Finds the model of a luminaire from its family and product id, and with it the light of each
 * channel. The lists of lights are written as colour names, turned into `LIGHTCOLORS` numbers when
 * the module loads, and referred to by the models of each family. `placeResources` in
 * load-resources.ts takes the number of channels from the list found here, so the length of a list
 * matters as much as its order.
 */
import { Family } from './family';
import { PRODUCT_IDS as p } from './product-ids';

/** The light of one channel of a luminaire. */
export const LIGHTCOLORS = {
  LIGHTCOLOR_BLUE: 0,
  LIGHTCOLOR_ROYALBLUE: 1,
  LIGHTCOLOR_COOLWHITE: 2,
  LIGHTCOLOR_RED: 3,
  LIGHTCOLOR_TRUEGREEN: 4,
  LIGHTCOLOR_HYPERRED: 5,
  LIGHTCOLOR_YELLOW: 6,
  LIGHTCOLOR_NATURALWHITE: 7,
  LIGHTCOLOR_HYPERVIOLET: 8,
  LIGHTCOLOR_COLDWHITE: 9,
  LIGHTCOLOR_BLUEWHITE: 10,
  LIGHTCOLOR_UVA385NM: 11,
  LIGHTCOLOR_UVA405NM: 12,
  LIGHTCOLOR_DEEPBLUE: 13,
  LIGHTCOLOR_DAYLIGHTWHITE: 14,
  LIGHTCOLOR_INDIGO: 15,
  LIGHTCOLOR_LIGHTBLUE: 16,
  LIGHTCOLOR_CYAN: 17,
  LIGHTCOLOR_MOONLIGHT: 18,
  /** A place without a channel. */
  LIGHTCOLOR_NONE: 255,
} as const;

/**
 * 'BLUE CYAN' becomes [0, 17]. The cast keeps the compiler from noticing a misspelt name or a
 * double space: either would give undefined, which `placeResources` would count as a channel.
 */
const lights = (colors: string) =>
  colors.split(' ').map((color) => LIGHTCOLORS[`LIGHTCOLOR_${color}` as keyof typeof LIGHTCOLORS]);

// The lights of each model line, by channel.
const KQ7_A = lights('COLDWHITE NATURALWHITE COOLWHITE RED TRUEGREEN HYPERRED YELLOW ROYALBLUE BLUE');
const KQ7_B = lights('BLUE ROYALBLUE COOLWHITE BLUEWHITE TRUEGREEN HYPERRED COLDWHITE UVA385NM HYPERVIOLET');
/**
 * Serves model E as well as F and its ZE edition; the letter of a list doesn't name all the models
 * that use it.
 */
const KQ7_F = lights('BLUE NATURALWHITE COOLWHITE RED TRUEGREEN HYPERRED YELLOW ROYALBLUE UVA385NM');
const KQ7_H = lights('BLUE ROYALBLUE DEEPBLUE COOLWHITE COLDWHITE DAYLIGHTWHITE HYPERVIOLET UVA385NM UVA405NM');
const KQ8_A = lights(
  'DEEPBLUE ROYALBLUE LIGHTBLUE CYAN TRUEGREEN COLDWHITE COOLWHITE DAYLIGHTWHITE NATURALWHITE YELLOW RED HYPERRED MOONLIGHT',
);
const KQ8_B = lights(
  'UVA385NM UVA405NM HYPERVIOLET DEEPBLUE ROYALBLUE LIGHTBLUE CYAN TRUEGREEN COLDWHITE COOLWHITE DAYLIGHTWHITE HYPERRED MOONLIGHT',
);
/**
 * Eleven lights and two empty places, which keep the list at 13 entries like those of the other
 * KQ8 models. `placeResources` leaves out the NONE entries and so arrives at 11 channels.
 */
const KQ8_C = lights(
  'UVA385NM UVA405NM HYPERVIOLET DEEPBLUE ROYALBLUE LIGHTBLUE COLDWHITE COOLWHITE DAYLIGHTWHITE HYPERRED MOONLIGHT NONE NONE',
);

export interface LuminaireModel {
  ProductID: number;
  /**
   * Models with the same lights hold the same array, such as A, C and A ZE of KQ7, so a change
   * made through one would show in the others.
   */
  Name: string;
  /** One of the `LIGHTCOLORS` for each channel. */
  ColorMixture: number[];
  hasDisplayAndCapacitiveTouch?: boolean;
  /** Of the edition without a fan. */
  isZEModel?: boolean;
}

// The first model of a line stands in for one that the app doesn't know.
const MODELS: Partial<Record<Family, [LuminaireModel, ...LuminaireModel[]]>> = {
  [Family.KQ7]: [
    {
      ProductID: p.PRODUCTID_LIRRA_KQ7_A,
      Name: 'Lirra KQ7 A',
      ColorMixture: KQ7_A,
      hasDisplayAndCapacitiveTouch: true,
    },
    {
      ProductID: p.PRODUCTID_LIRRA_KQ7_B,
      Name: 'Lirra KQ7 B',
      ColorMixture: KQ7_B,
      hasDisplayAndCapacitiveTouch: true,
    },
    { ProductID: p.PRODUCTID_LIRRA_KQ7_C, Name: 'Lirra KQ7 C', ColorMixture: KQ7_A },
    { ProductID: p.PRODUCTID_LIRRA_KQ7_D, Name: 'Lirra KQ7 D', ColorMixture: KQ7_B },
    { ProductID: p.PRODUCTID_LIRRA_KQ7_E, Name: 'Lirra KQ7 E', ColorMixture: KQ7_F },
    {
      ProductID: p.PRODUCTID_LIRRA_KQ7_F,
      Name: 'Lirra KQ7 F',
      ColorMixture: KQ7_F,
      hasDisplayAndCapacitiveTouch: true,
    },
    { ProductID: p.PRODUCTID_LIRRA_KQ7_G, Name: 'Lirra KQ7 G', ColorMixture: KQ7_H },
    {
      ProductID: p.PRODUCTID_LIRRA_KQ7_H,
      Name: 'Lirra KQ7 H',
      ColorMixture: KQ7_H,
      hasDisplayAndCapacitiveTouch: true,
    },
    { ProductID: p.PRODUCTID_LIRRA_KQ7_A_ZE, Name: 'Lirra KQ7 A ZE', ColorMixture: KQ7_A, isZEModel: true },
    { ProductID: p.PRODUCTID_LIRRA_KQ7_B_ZE, Name: 'Lirra KQ7 B ZE', ColorMixture: KQ7_B, isZEModel: true },
    { ProductID: p.PRODUCTID_LIRRA_KQ7_F_ZE, Name: 'Lirra KQ7 F ZE', ColorMixture: KQ7_F, isZEModel: true },
    { ProductID: p.PRODUCTID_LIRRA_KQ7_H_ZE, Name: 'Lirra KQ7 H ZE', ColorMixture: KQ7_H, isZEModel: true },
  ],
  [Family.KQ8]: [
    { ProductID: p.PRODUCTID_LIRRA_KQ8_A, Name: 'Lirra KQ8 A', ColorMixture: KQ8_A },
    { ProductID: p.PRODUCTID_LIRRA_KQ8_B, Name: 'Lirra KQ8 B', ColorMixture: KQ8_B },
    { ProductID: p.PRODUCTID_LIRRA_KQ8_C, Name: 'Lirra KQ8 C', ColorMixture: KQ8_C },
  ],
};

/** What decides on a device's model. */
export interface OfModel {
  readonly family: Family;
  /**
   * Without it, or with an id that isn't in the list, the family's first model is taken.
   */
  readonly productId?: number;
}

/** What the app knows of a luminaire's model; nothing for the other families. */
export function luminaireModel(device: OfModel): LuminaireModel | undefined {
  const models = MODELS[device.family];
  // An unknown KQ7 product is thus treated as KQ7 A with nine channels. A family without a list
  // gives undefined, and `placeResources` then keeps the channel count that the device already
  // has.
  return models?.find(({ ProductID }) => ProductID === device.productId) ?? models?.[0];
}
