/*
 * Lists the outputs of a device by group, each with its name and the names of the record fields
 * that belong to it. outputsOf() lets the builder in GROUPS make all outputs that the device
 * counts, then keeps those with both fields in the record. The field names must match those that
 * the code rows fill in, or an output silently disappears from the list.
 */
import { lightbarColorsCount } from '@core/model/device-abilities';
import { getColorNameForChannel, getLightbarColorNameKeyFromColorCode } from '@core/model/light-colors';
import type { QuarvDevice } from '@core/model/quarv-device';
import { interfacesCount } from './output-codes';
import type { Dimmed, MaintenancePara } from './maintenance-model';

/** What people choose together in one modal. */
export type OutputGroup = 'switches' | 'oneToTen' | 'lightbar' | 'channels';

/** An output as people know it, and the fields that tell what a maintenance does to it. */
export interface Output {
  /** The key of its name, and what follows that. */
  readonly name: string;
  /**
   * Brings its own leading space, as " 1" for index 0, and is empty where the name is enough.
   */
  readonly suffix: string;
  readonly used: `${'socket' | Dimmed}Used${number}`;
  /**
   * Set for switches alone. All other outputs have `percent` instead, and outputsOf() relies on
   * one of the two being there.
   */
  readonly socket?: `socket${number}`;
  readonly percent?: `${Dimmed}${number}`;
}

const numbered = (count: number, output: (index: number) => Output): Output[] =>
  Array.from({ length: count }, (_, index) => output(index));

const lights = (kind: 'light' | 'busLight', device: QuarvDevice, suffix = '') =>
  numbered(lightbarColorsCount(device), (index) => ({
    name: getLightbarColorNameKeyFromColorCode(index),
    suffix,
    used: `${kind}Used${index}`,
    percent: `${kind}${index}`,
  }));

const GROUPS: Record<OutputGroup, (device: QuarvDevice) => Output[]> = {
  switches: ({ switchchannelsCount }) =>
    numbered(switchchannelsCount, (index) => ({
      name: 'MAINTENANCE.SWITCHES_TABLE.ITEM',
      suffix: ` ${index + 1}`,
      used: `socketUsed${index}`,
      socket: `socket${index}`,
    })),
  oneToTen: (device) =>
    numbered(interfacesCount(device), (index) => ({
      name: 'MAINTENANCE.ONE_TO_TEN_TABLE.ITEM',
      suffix: ` ${index + 1}`,
      used: `interfaceUsed${index}`,
      percent: `interface${index}`,
    })),
  // Both lightbars are listed with the full count of colours. Where the record has no `busLight`
  // fields, outputsOf() drops the second list again.
  lightbar: (device) => [...lights('light', device), ...lights('busLight', device, ' MXB')],
  channels: (device) =>
    numbered(device.illuminationCount, (index) => ({
      name: getColorNameForChannel(device, index),
      suffix: '',
      used: `channelUsed${index}`,
      percent: `channel${index}`,
    })),
};

/** Those of a group that the device has told. */
export const outputsOf = (device: QuarvDevice, group: OutputGroup, record: MaintenancePara): Output[] =>
  GROUPS[group](device).filter(({ used, socket, percent }) => used in record && (socket ?? percent!) in record);
