import { DEVICE_NUMBERS } from '@core/model/device-numbers';
import { Family } from '@core/model/family';
import { PRODUCT_IDS } from '@core/model/product-ids';
import { validationKeyOf } from '@core/model/validation-key.sample';
import type { Feature, Value } from '../device-types';

const NO_SERIAL_NUMBER = 0xffffffff;
const unsigned = (value?: Value) => Number(value) >>> 0;

/** A luminaire takes a new serial number after its old one was cleared, and becomes that model once the key fits. */
export const modelChange: Feature = (device) => {
  if (device.family !== Family.KQ7) return;
  const [serialCode, keyCode] = [device.code('SERIALNUMBER'), device.code('VALIDATIONKEY')];
  const serialNumber = () => unsigned(device.get(serialCode));
  device.takeOnly(serialCode, (value) => [unsigned(value), serialNumber()].includes(NO_SERIAL_NUMBER));
  device.takeOnly(keyCode, (value) => unsigned(value) === validationKeyOf?.(serialNumber()));
  device.define(
    keyCode,
    () => 0,
    () => device.set(device.code('PRODUCTID'), productOf(serialNumber())),
  );
};

/** Device numbers tell the colour too, product ids only model and edition. */
function productOf(serialNumber: number): number {
  const model = PRODUCT_IDS.getDevicenumber(serialNumber);
  const [name = ''] = Object.entries(DEVICE_NUMBERS).find(([, number]) => number === model) ?? [];
  const [, letter, edition = ''] = /KQ7(\w)(_ZE)?/.exec(name) ?? [];
  const products: Record<string, unknown> = PRODUCT_IDS;
  return Number(products[`PRODUCTID_LIRRA_KQ7_${letter}${edition}`]);
}
