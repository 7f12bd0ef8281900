import { DODEV_DEFS } from './codes/device-defs';
import { QuarvDeviceRoder2 } from './families';
import { Family } from './family';
import { supports } from './limits/supports';
import { PRODUCT_IDS } from './product-ids';
import type { QuarvDevice } from './quarv-device';

// What more than one part of the app asks about a device.

/** The device has a logbook of what it measures. */
export const keepsMeasurements = (device: QuarvDevice): boolean =>
  supports(device, 'systemRequirements', 'minFirmware_measurementValues');

export const knowsFeeders = (device: QuarvDevice): boolean => supports(device, 'feeder', 'feederMinFirmware');

/** It tells when the power fails. */
export const watchesPower = (device: QuarvDevice): boolean => supports(device, 'maintenance', 'powerCutMinFirmware');

const REZUREDE: unknown[] = [PRODUCT_IDS.PRODUCTID_MEDRIX_REZUREDE, PRODUCT_IDS.PRODUCTID_MEDRIX_REZUREDE2];

/** The one of the small controllers that has sensors and pumps, and beeps. */
export const isRezurede = ({ productId }: QuarvDevice): boolean => REZUREDE.includes(productId);

/** A device of one of these types is on its bus. */
export const hasBusDevice = ({ busDevices }: QuarvDevice, ...types: readonly number[]): boolean =>
  busDevices.some(({ Type = -1 }) => types.includes(Type));

/** The Medrix3 has no Wi-Fi module of its own, and the first one of the Roder2 has no firmware to tell. */
export const hasWifiFirmware = (device: QuarvDevice): boolean =>
  device instanceof QuarvDeviceRoder2
    ? device.wiFiModuleType === DODEV_DEFS.WIFIMODULETYPE_ESP
    : device.family !== Family.Medrix3;

/** It can have a lightbar on its bus too. */
export const knowsBusLightbar = (device: QuarvDevice): boolean => supports(device, 'lirraLightbar', 'minMXBFirmware');

export const knowsLightbar3 = (device: QuarvDevice): boolean =>
  supports(device, 'lirraLightbar', 'lirraLB3TypeMinFirmware');

/** Of a lightbar that isn't a Corvane. */
export const lightbarColorsCount = (device: QuarvDevice): number => (knowsLightbar3(device) ? 18 : 10);
