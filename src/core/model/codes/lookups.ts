import type { Family } from '../family';
import type { CodesParas } from './codes-paras';
import { GENERIC_CODE_MAP } from './generic-code-map';
import { DEVICE_DEPENDENT_BLOCKSIZES, DEVICE_DEPENDENT_DEFS } from './generic-defs';

// What a connected device's family has for a family-neutral key. -1 means that it has no such thing; an offset never
// shifts it.

const codes: ReadonlyMap<number, readonly number[]> = /* @__PURE__ */ new Map(
  GENERIC_CODE_MAP.map((row) => [row.GenericCode, row.DeviceSpecificCodes]),
);

function lookUp(table: ReadonlyMap<number, readonly number[]>, family: Family, key: number, offset = 0): number {
  const found = table.get(key)?.[family] ?? -1;
  return found < 0 ? -1 : found + offset;
}

/** The family's code of a parameter, plus the offset of a resource. */
export function GetDeviceDependentCode(family: Family, genericCode: number, offset = 0): number {
  return lookUp(codes, family, genericCode, offset);
}

/** The family's number behind one of the `GENERIC_DEFS`, plus an offset. */
export function GetDeviceDependentDefs(family: Family, genericDef: number, offset = 0): number {
  return lookUp(DEVICE_DEPENDENT_DEFS, family, genericDef, offset);
}

/** How many codes the family gives each of a kind of resource, by one of the `GENERIC_BLOCKSIZES`. */
export function GetDeviceDependentBlockSize(family: Family, genericBlockSize: number): number {
  return lookUp(DEVICE_DEPENDENT_BLOCKSIZES, family, genericBlockSize);
}

/** The family's whole list of parameter descriptions, as the caller's own copies. */
export function GetDeviceDependentCodeStructArray(family: Family): CodesParas[] {
  return structuredClone(descriptions[family] ?? []);
}

/** The family's description of a parameter, its code moved by the offset of a resource, as the caller's own copy. */
export function GetDeviceDependentCodeParas(family: Family, genericCode: number, offset = 0): CodesParas | undefined {
  const code = GetDeviceDependentCode(family, genericCode);
  const description = descriptions[family]?.find(({ Code }) => Code === code);
  return description && { ...description, Code: code + offset };
}

const descriptions: Partial<Record<Family, CodesParas[]>> = {};
