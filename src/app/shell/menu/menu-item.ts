import type { ValidationParas } from '@core/model/limits/validation-paras';
import type { ProductGroup } from './product-group';

type Firmware = (limits: ValidationParas) => number;

/** An entry of the side menu: a page, or a group of further entries. */
export interface MenuItem {
  /** The key of its text. */
  readonly title: string;
  /** The name of the page that it opens. */
  readonly page?: string;
  readonly children?: readonly MenuItem[];

  // For which devices it is shown. Without a condition: for all.
  readonly showWhen?: readonly ProductGroup[];
  readonly minFirmware?: Firmware;
  readonly belowFirmware?: Firmware;
  /** One of these must be on the device's bus. */
  readonly mxbDeviceTypes?: readonly number[];
  /** Shown also while no device is connected. */
  readonly withoutDevice?: true;
}
