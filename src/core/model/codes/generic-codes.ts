import { GENERIC_CODE_MAP, OFFSET_GENERIC_DESCRIPTIONS_ILLUMINATION } from './generic-code-map';
import { GENERIC_PARAMETERS, type GenericParameter } from './generic-parameters';

const keys = Object.fromEntries(
  GENERIC_PARAMETERS.map((parameter, i) => [`CODE_GENERIC_${parameter}`, GENERIC_CODE_MAP[i]?.GenericCode]),
) as Readonly<Record<`CODE_GENERIC_${GenericParameter}`, number>>;

/**
 * Family-neutral keys of the parameters, for `getDeviceDependentCode`. A key equals the Medrix4's code of the parameter,
 * or lies above all codes where the Medrix4 lacks it. Keys are never sent: only `CODE_GENERIC_FIRMWAREVERSION` and
 * `CODE_GENERIC_PRODUCTID` mean the same on every family.
 */
export const GENERIC_CODES = {
  ...keys,
  OFFSET_GENERIC_DESCRIPTIONS_ILLUMINATION,
  /** No key: added as it stands to the index of a switch channel, on every family that keeps their names. */
  OFFSET_GENERIC_DESCRIPTIONS_SWITCHCHANNELS: 64,
};
