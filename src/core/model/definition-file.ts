import { getDeviceClass, PRODUCT_IDS } from './product-ids';

/** The models that the maker's definition files are made for, by product. */
const MODELS: Record<string, readonly number[]> = {
  Model01: [50],
  Model02: [51],
  Model03: [52, 54, 56],
  Model04: [53, 57],
  Model05: [59],
  Model06: [60],
  Model07: [61],
  Model08: [62],
  Model11: [11, 12, 15, 16, 17],
  Model12: [18, 19],
  Model13: [23],
  Model14: [27],
  Model15: [63],
  Model16: [67],
  Model17: [64],
  Model18: [55],
  Model19: [58],
};
/** All products of these classes have the same settings. */
const MODELS_OF_CLASS: Record<number, string> = {
  [PRODUCT_IDS.DEVICECLASS_LIRRAKQ7]: 'Model09',
  [PRODUCT_IDS.DEVICECLASS_LIRRAKQ8]: 'Model10',
  [PRODUCT_IDS.DEVICECLASS_MEDRIXMINI]: 'Model20',
};

/** What the maker calls the file that lists the settings of a device; nothing for a product that has none. */
export function getParaDefsFileName(productId: number, firmwareVersion: number): string | undefined {
  const [ofProduct] = Object.entries(MODELS).find(([, products]) => products.includes(productId)) ?? [];
  const model = ofProduct ?? MODELS_OF_CLASS[getDeviceClass(productId)];
  return model && `ParaList_V${firmwareVersion}_${model}.def`;
}
