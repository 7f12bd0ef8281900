// @vitest-environment node

import { describe, expect, it } from 'vitest';
import { getDeviceClass, PRODUCT_IDS } from './product-ids';

describe('product ids', () => {
  it('give each product its device class', () => {
    const classes: Record<number, number[]> = {
      [PRODUCT_IDS.DEVICECLASS_MEDRIX4]: [23, 63, 64, 67],
      [PRODUCT_IDS.DEVICECLASS_LIRRAKQ7]: [100, 117],
      [PRODUCT_IDS.DEVICECLASS_LIRRAKQ8]: [118, 120],
      [PRODUCT_IDS.DEVICECLASS_UNKNOWN]: [0, 9, 65, 66, 101, 106, 107, 209, 255],
    };
    for (const [deviceClass, productIds] of Object.entries(classes))
      expect(productIds.map(getDeviceClass)).toEqual(productIds.map(() => Number(deviceClass)));
  });

  it('read the model out of a serial number', () => {
    expect([12165001, 999, 4294967295].map(PRODUCT_IDS.getDevicenumber)).toEqual([
      PRODUCT_IDS.DEVICENUMBER_MEDRIX_ZE,
      0,
      967,
    ]);
  });
});
