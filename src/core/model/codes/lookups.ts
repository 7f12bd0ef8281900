import { Family } from '../family';
import type { CodesParas } from './codes-paras';
import { GENERIC_CODES } from './generic-codes';

// What a connected device's family has for a family-neutral key. -1 means that it has no such parameter; an offset never
// shifts it. The descriptions are the caller's own copies.

const codes = new Set<number>(Object.values(GENERIC_CODES));

/** The family's code of a parameter, plus the offset of a resource. */
export function GetDeviceDependentCode(family: Family, genericCode: number, offset = 0): number {
  return family === Family.Medrix4 && codes.has(genericCode) ? genericCode + offset : -1;
}

/** The family's whole list of parameter descriptions. */
export function GetDeviceDependentCodeStructArray(family: Family): CodesParas[] {
  return structuredClone(descriptions[family] ?? []);
}

/** The family's description of a parameter, its code moved by the offset of a resource. */
export function GetDeviceDependentCodeParas(family: Family, genericCode: number, offset = 0): CodesParas | undefined {
  const code = GetDeviceDependentCode(family, genericCode);
  const description = descriptions[family]?.find(({ Code }) => Code === code);
  return description && { ...description, Code: code + offset };
}

const descriptions: Partial<Record<Family, CodesParas[]>> = {};
