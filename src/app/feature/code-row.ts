import type { CodeDataPair, CodeSelect } from '@core/link/code-data-pair';
import { CodeParaOption, selectFor, valueFromDevice } from '@core/link/code-values';
import type { CodeParaType, CodesParas } from '@core/model/codes/codes-paras';
import type { Parameter } from '@core/model/codes/parameter';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { LayoutName } from '@core/model/resource-layouts';

/**
 * One code of a feature, and the fields of the record that it holds. A feature lists its codes in arrays of rows, one for
 * each way in which it reads them, in the order in which they are written; `records.ts` runs them.
 */
export type CodeRow<R> = CodePlace & (OneField<R> | SeveralFields<R>);

interface CodePlace {
  /** The parameter's name, without the family. */
  code: Parameter;
  /**
   * Where the code of each resource lies: by the layout of its block, or by an offset of the feature's own, negative where
   * there is none. Without it the device has the code once.
   */
  at?: LayoutName | ((index: number, device: QuarvDevice) => number);
  /** How many codes further on it lies, where a parameter is repeated within the resource's block. */
  plus?: number;
  /** The kind of value, where no family describes the code and it is no number. */
  type?: CodeParaType;
  /** A condition beyond those of the family and its firmware, which need none. */
  when?(device: QuarvDevice): boolean;
  /** Written with every save of the record, and not only when one of its fields has changed. */
  always?: boolean;
  /** Without it the record would say what isn't true: a read fails when the device refuses it. */
  required?: boolean;
}

interface OneField<R> {
  field: keyof R & string;
  /** How the value is written in the record, one of the conversions of `CodeParaOption`. */
  option?: CodeParaOption;
  /** Decimal places with which the value travels, where they depend on the record. Else the code's description tells them. */
  decimals?(record: R): number;
}

/** A code that several fields share, or a field whose meaning depends on the record. */
export interface SeveralFields<R> {
  fields: (keyof R & string)[];
  /** The record is as far read as the rows above. */
  read(answer: CodeDataPair, record: R): Partial<R>;
  write?(record: R): number | string | undefined;
}

export const fieldsOf = <R>(row: CodeRow<R>): readonly (keyof R & string)[] =>
  'fields' in row ? row.fields : [row.field];

/** What an answer changes in the record. */
export function readRow<R>(row: CodeRow<R>, answer: CodeDataPair, record: R, paras: CodesParas): Partial<R> {
  if ('fields' in row) return row.read(answer, record);
  const value = valueFromDevice(answer, precise(row, record, paras), row.option ?? CodeParaOption.None);
  return value === undefined ? {} : ({ [row.field]: value } as Partial<R>);
}

/** What brings the record's fields into the device; nothing for a field without a value. */
export function writeRow<R>(row: CodeRow<R>, record: R, paras: CodesParas): CodeSelect[] {
  const value = 'fields' in row ? row.write?.(record) : record[row.field];
  if (value === undefined || value === null) return [];
  if ('fields' in row) return [selectFor(value, { ...paras, Precision: 0 }, CodeParaOption.None)];
  return [selectFor(value, precise(row, record, paras), row.option ?? CodeParaOption.None)];
}

const precise = <R>({ decimals }: OneField<R>, record: R, paras: CodesParas): CodesParas =>
  decimals ? { ...paras, Precision: decimals(record) } : paras;

/**
 * For `at` of `DESCRIPTIONS_START`: the device keeps the names of all resources in one list, in which those
 * of a feature begin at one of the `GENERIC_DEFS`.
 */
export const namesFrom =
  (genericDef: number) =>
  (index: number, device: QuarvDevice): number =>
    device.GetDeviceDependentDefs(genericDef, index);
