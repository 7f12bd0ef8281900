import { getDeviceClass, PRODUCT_IDS } from '@core/model/product-ids';
import { Family } from '@core/model/family';
import { ESPChipModel } from '@core/model/wifi-module';
import type { DeviceState, Parameter } from './device-types';

/** Who a device is. */
export interface Identity {
  productId: number;
  firmwareVersion: number;
  wifiFirmwareVersion: number;
  cloudId: number;
  serialNumber: number;
}

/** The cloud is switched on and may read and write. */
const CLOUD_PROPERTIES = 3;

const FAMILY_OF_CLASS: Record<number, Family> = {
  [PRODUCT_IDS.DEVICECLASS_VARAREZUVO2]: Family.Roder2,
  [PRODUCT_IDS.DEVICECLASS_MEDRIX4]: Family.Medrix4,
  [PRODUCT_IDS.DEVICECLASS_MEDRIX]: Family.Medrix3,
  [PRODUCT_IDS.DEVICECLASS_LIRRAKQ7]: Family.KQ7,
  [PRODUCT_IDS.DEVICECLASS_MEDRIXMINI]: Family.MedrixMini,
  [PRODUCT_IDS.DEVICECLASS_VUDARORUVE3]: Family.Zuzud3,
  [PRODUCT_IDS.DEVICECLASS_LIRRAKQ8]: Family.KQ8,
};

export function familyOf(productId: number): Family {
  const family = FAMILY_OF_CLASS[getDeviceClass(productId)];
  if (family === undefined) throw new Error(`No family has the product id ${productId}.`);
  return family;
}

/** Gives a device its identity. Until features are added it has no resources. */
export function identify(device: DeviceState, identity: Identity): void {
  const set = (parameter: Parameter, value: number) => device.set(device.code(parameter), value);
  set('FIRMWAREVERSION', identity.firmwareVersion);
  set('PRODUCTID', identity.productId);
  set('SERIALNUMBER', identity.serialNumber);
  set('MYQUARV_ID', identity.cloudId);
  set('MYQUARV_PROPS', CLOUD_PROPERTIES);
  set('WIFI_FIRMWAREVERSION', identity.wifiFirmwareVersion);
  set('WIFI_ESPCHIPMODEL', ESPChipModel.CHIP_ESP32);
}
