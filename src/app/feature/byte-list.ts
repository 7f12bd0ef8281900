import type { CodeDataPair } from '@core/link/code-data-pair';
import { CodeParaType } from '@core/model/codes/codes-paras';

/**
 * For a row whose code holds a byte for each of these fields: each is saved alone. Where the device's list is shorter, the fields
 * are 0, and it becomes longer only when one of them is set.
 */
export const byteList = <Field extends string>(fields: readonly Field[]) => ({
  type: CodeParaType.BYTESDATA,
  fields,
  others: true,
  read: ({ bytesData = [] }: CodeDataPair) =>
    Object.fromEntries(fields.map((field, i) => [field, bytesData[i] ?? 0])) as Record<Field, number>,
  write(record: Readonly<Record<Field, number | null>>, { bytesData = [] }: CodeDataPair = {}) {
    const bytes = fields.map((field) => record[field] ?? 0);
    const length = Math.max(bytesData.length, bytes.findLastIndex(Boolean) + 1);
    return length ? [...bytes.slice(0, length), ...bytesData.slice(bytes.length)] : undefined;
  },
});
