import { hasBusDevice } from '@core/model/device-abilities';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { MenuItem } from './menu-item';
import { MENU_ITEMS } from './menu-items';
import { productGroup } from './product-group';

/** The side menu of a connected device, or the one for the time without a device. */
export function menuFor(device?: QuarvDevice): MenuItem[] {
  const isShown = device ? showMenuItem(device) : ({ withoutDevice }: MenuItem) => !!withoutDevice;
  const filter = (items: readonly MenuItem[]): MenuItem[] =>
    items
      .map((item) => (item.children ? { ...item, children: filter(item.children) } : item))
      .filter((item) => (item.children ? item.children.length : isShown(item)));
  return filter(MENU_ITEMS);
}

function showMenuItem(device: QuarvDevice): (item: MenuItem) => boolean {
  const group = productGroup(device);
  const limits = getValidationParas(device);
  const firmware = device.firmwareVersion ?? 0;
  return ({ showWhen, minFirmware, belowFirmware, mxbDeviceTypes }) =>
    (!showWhen || (!!group && showWhen.includes(group))) &&
    (!minFirmware || firmware >= minFirmware(limits)) &&
    (!belowFirmware || firmware < belowFirmware(limits)) &&
    (!mxbDeviceTypes || hasBusDevice(device, ...mxbDeviceTypes));
}
