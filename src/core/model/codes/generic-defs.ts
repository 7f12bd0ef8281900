import { Family } from '../family';
import { MEDRIX3_CODES } from './medrix3-codes';
import { MEDRIX4_CODES } from './medrix4-codes';
import { RODER2_CODES } from './roder2-codes';
import { ZUZUD3_CODES } from './zuzud3-codes';

// The families' numbers that are no codes, in the order of `Family`; -1 where a family has none.
const NUMBERS = {
  // Where the names of a kind of resource begin, counted from the first description.
  CODE_GENERIC_DESCRIPTIONS_SENSOR_OFFSET: [-1, 0, 0, -1, -1, -1, -1],
  CODE_GENERIC_DESCRIPTIONS_LEVELCONTROL_OFFSET: [-1, 128, 128, -1, -1, -1, -1],
  CODE_GENERIC_DESCRIPTIONS_FEEDPAUSE_OFFSET: [-1, 140, 140, -1, -1, -1, -1],
  CODE_GENERIC_DESCRIPTIONS_MAINTENANCE_OFFSET: [-1, 144, 144, -1, -1, -1, -1],
  CODE_GENERIC_DESCRIPTIONS_FLOWSENSOR_OFFSET: [-1, 148, 148, -1, -1, -1, -1],
  CODE_GENERIC_DESCRIPTIONS_DOSINGPUMPS_OFFSET_1_16: [-1, 184, 184, -1, -1, -1, -1],
  CODE_GENERIC_DESCRIPTIONS_DISPLAY_INFO1_OFFSET: [-1, 200, 200, -1, -1, -1, -1],
  CODE_GENERIC_DESCRIPTIONS_DISPLAY_INFO2_OFFSET: [-1, 201, 201, -1, -1, -1, -1],
  CODE_GENERIC_DESCRIPTIONS_STIRRER_OFFSET: [-1, 204, 204, -1, -1, -1, -1],
  CODE_GENERIC_DESCRIPTIONS_DOSINGPUMPS_OFFSET_17_32: [-1, 220, 220, -1, -1, -1, -1],
  CODE_GENERIC_DESCRIPTIONS_CURRENTCONTROL_PUMPS_OFFSET: [-1, 236, -1, -1, -1, -1, -1],
  CODE_GENERIC_DESCRIPTIONS_CURRENTCONTROL_OFFSET: [-1, 252, -1, -1, -1, -1, -1],
  CODE_GENERIC_LIGHTSCENES_DESCRIPTION_OFFSET: [-1, 256, -1, -1, -1, -1, -1],
  CODE_GENERIC_DESCRIPTIONS_CURRENTCONTROL_INTERVALS_OFFSET: [-1, 264, -1, -1, -1, -1, -1],
  CODE_GENERIC_DESCRIPTIONS_CURRENTCONTROL_5_6_OFFSET: [-1, 342, -1, -1, -1, -1, -1],
  CODE_GENERIC_DESCRIPTIONS_FEEDER_OFFSET: [-1, 344, -1, -1, -1, -1, -1],
  // Time points of an illumination channel.
  CODE_GENERIC_ILLUMINATIONPOINTSCOUNT: [-1, 24, 12, 24, 16, -1, 24],
};

/** Keys for these numbers, for `getDeviceDependentDefs`. Each equals the Medrix4's number. */
export const GENERIC_DEFS = Object.fromEntries(
  Object.entries(NUMBERS).map(([name, numbers]) => [name, numbers[Family.Medrix4]]),
) as Readonly<Record<keyof typeof NUMBERS, number>>;

/** The numbers of the families behind each key. */
export const DEVICE_DEPENDENT_DEFS: ReadonlyMap<number, readonly number[]> = new Map(
  Object.values(NUMBERS).map((numbers) => [numbers[Family.Medrix4] ?? -1, numbers]),
);

/** Keys for `getDeviceDependentBlockSize`. */
export const GENERIC_BLOCKSIZES = { CODE_GENERIC_BLOCKSIZE_IONW_PELSENSORS: 1 };

/** How many codes each family gives one of these resources. */
export const DEVICE_DEPENDENT_BLOCKSIZES: ReadonlyMap<number, readonly number[]> = new Map([
  [
    GENERIC_BLOCKSIZES.CODE_GENERIC_BLOCKSIZE_IONW_PELSENSORS,
    [
      RODER2_CODES.BLOCKSIZE_VARAREZUVO2_IONW_PELSENSORS,
      MEDRIX4_CODES.BLOCKSIZE_MEDRIX4_IONW_PELSENSORS,
      MEDRIX3_CODES.BLOCKSIZE_MEDRIX3_IONW_PELSENSORS,
      -1,
      -1,
      ZUZUD3_CODES.BLOCKSIZE_VUDARORUVE3_IONW_PELSENSORS,
      -1,
    ],
  ],
]);
