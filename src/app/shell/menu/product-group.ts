import { Family } from '@core/model/family';
import { PRODUCT_IDS as id } from '@core/model/product-ids';
import type { QuarvDevice } from '@core/model/quarv-device';

const PRODUCTS = {
  Medrix4: [
    id.PRODUCTID_MEDRIX_4,
    id.PRODUCTID_MEDRIX_4E,
    id.PRODUCTID_MEDRIX_ZE,
    id.PRODUCTID_MEDRIX_ZE_LAN,
    id.PRODUCTID_MEDRIX_41,
    id.PRODUCTID_MEDRIX_41_ZE,
    id.PRODUCTID_MEDRIX_41E,
  ],
  Rezurede: [id.PRODUCTID_MEDRIX_REZUREDE, id.PRODUCTID_MEDRIX_REZUREDE2],
  Dadurovaz: [id.PRODUCTID_MEDRIX_DADUROVAZ, id.PRODUCTID_MEDRIX_DADUROVAZ2],
  Vuvizuzud: [id.PRODUCTID_MEDRIX_VUVIZUZUD, id.PRODUCTID_MEDRIX_VUVIZUZUD2],
  KQ7x4: [id.PRODUCTID_LIRRA_KQ7_C, id.PRODUCTID_LIRRA_KQ7_D, id.PRODUCTID_LIRRA_KQ7_E, id.PRODUCTID_LIRRA_KQ7_G],
  KQ7x6: [id.PRODUCTID_LIRRA_KQ7_A, id.PRODUCTID_LIRRA_KQ7_B, id.PRODUCTID_LIRRA_KQ7_F, id.PRODUCTID_LIRRA_KQ7_H],
  KQ7x6ZE: [
    id.PRODUCTID_LIRRA_KQ7_A_ZE,
    id.PRODUCTID_LIRRA_KQ7_B_ZE,
    id.PRODUCTID_LIRRA_KQ7_F_ZE,
    id.PRODUCTID_LIRRA_KQ7_H_ZE,
  ],
  KQ8: [id.PRODUCTID_LIRRA_KQ8_A, id.PRODUCTID_LIRRA_KQ8_B, id.PRODUCTID_LIRRA_KQ8_C],
} satisfies Record<string, number[]>;

/** Families whose products all have the same screens. */
const UNIFORM_FAMILIES = { Medrix3: Family.Medrix3, Roder2: Family.Roder2, Zuzud3: Family.Zuzud3 };

/** Devices that have the same screens. */
export type ProductGroup = keyof typeof PRODUCTS | keyof typeof UNIFORM_FAMILIES;

/** A product of no group has only the screens that every device has. */
export function productGroup({ productId = 0, family }: QuarvDevice): ProductGroup | undefined {
  const byProduct = Object.entries<number[]>(PRODUCTS).find(([, products]) => products.includes(productId));
  const byFamily = Object.entries(UNIFORM_FAMILIES).find(([, uniform]) => uniform === family);
  return (byProduct ?? byFamily)?.[0] as ProductGroup | undefined;
}
