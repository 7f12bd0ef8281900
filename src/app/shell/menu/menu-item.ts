import type { ValidationParas } from '@core/model/limits/validation-paras';
import type { ProductGroup } from './product-group';

type Firmware = (limits: ValidationParas) => number;

/** An entry of the side menu: a page, or a group of further entries. */
export interface MenuItem {
  /** The key of its text. */
  readonly title: string;
  /** The name of its sign. What stands within a group has none. */
  readonly icon?: string;
  /** Entries of a part stand together, those of the last at the menu's foot. Without one it is what the device does. */
  readonly part?: 'records' | 'setup' | 'foot';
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
