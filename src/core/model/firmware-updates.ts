import { CONSTANTS as c } from './constants';
import { isMWebSocketAvailableOnDevice } from './device-models';
import type { ManagedDevice } from './managed-device';
import { PRODUCT_IDS as p } from './product-ids';
import { ESPChipModel } from './wifi-module';

interface UpdatableModel {
  /** Stands for the whole model in the firmware catalogue. */
  readonly productId: number;
  /** Only the newer one of its two Wi-Fi modules can update the device. */
  readonly hasEitherModule?: boolean;
}

/** The models whose Wi-Fi module gives the device new firmware, by their `DEVICEMODEL_` constants. */
const MODELS: Readonly<Record<number, UpdatableModel | undefined>> = {
  [c.DEVICEMODEL_MEDRIX41]: { productId: p.PRODUCTID_MEDRIX_4 },
  [c.DEVICEMODEL_MEDRIX4]: { productId: p.PRODUCTID_MEDRIX_4, hasEitherModule: true },
  [c.DEVICEMODEL_MEDRIX_ZE]: { productId: p.PRODUCTID_MEDRIX_4, hasEitherModule: true },
  [c.DEVICEMODEL_MEDRIX_REZUREDE]: { productId: p.PRODUCTID_MEDRIX_REZUREDE2, hasEitherModule: true },
  [c.DEVICEMODEL_LIRRAKQ8]: { productId: p.PRODUCTID_LIRRA_KQ8_A },
  [c.DEVICEMODEL_VUDARORUVE3]: { productId: p.PRODUCTID_VUDARORUVE3_STANDALONE },
  [c.DEVICEMODEL_VUDARORUVE3MAXISTANDALONE]: { productId: p.PRODUCTID_VUDARORUVE3_STANDALONE },
};

/** Products that always have the newer module, though others of their model don't. */
const WITH_NEWER_MODULE: readonly (number | undefined)[] = [
  p.PRODUCTID_MEDRIX_REZUREDE2,
  p.PRODUCTID_MEDRIX_DADUROVAZ2,
  p.PRODUCTID_MEDRIX_VUVIZUZUD2,
];

/** As people know the firmware of a device: 753 is 7.53. */
export const firmwareText = (version?: number): string => (version === undefined ? '---' : (version / 100).toFixed(2));

/** By which product the firmware catalogue names the firmware of a model; nothing where its module can't install it. */
export const updatedProduct = (model: number): number | undefined => MODELS[model]?.productId;

/** Whether the app can update a device through its Wi-Fi module. The device itself, where it is connected, tells its chip. */
export function isQuarvDeviceFirmwareUpdateAvailable(
  { DeviceModel, MyQuarvDevice }: ManagedDevice,
  device?: { espChipModel?: ESPChipModel },
): boolean {
  const model = MODELS[DeviceModel];
  if (!model || MyQuarvDevice) return false;
  return !model.hasEitherModule || !device || device.espChipModel === ESPChipModel.CHIP_ESP32;
}

/** The same for a device that isn't connected, as far as its entry tells, or its module that has been found. */
export const isQuarvDeviceFirmwareUpdateOfferable = (record: ManagedDevice, isEsp32Module = false): boolean =>
  isQuarvDeviceFirmwareUpdateAvailable(record) &&
  (isEsp32Module || !MODELS[record.DeviceModel]!.hasEitherModule || WITH_NEWER_MODULE.includes(record.ProductID));

/** Whether the app can update the Wi-Fi module itself. Wired devices have none. */
export const isNetworkModuleFirmwareUpdateInAppAvailable = ({ DeviceModel, MyQuarvDevice }: ManagedDevice): boolean =>
  !MyQuarvDevice && isMWebSocketAvailableOnDevice(DeviceModel);
