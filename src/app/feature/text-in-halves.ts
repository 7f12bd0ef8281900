import { CodeParaType } from '@core/model/codes/codes-paras';
import type { Parameter } from '@core/model/codes/parameter';
import type { CodeRow } from './code-row';

const same = (text: string): string => text;
const AS_IT_IS = { toBytes: same, fromBytes: same };

/** A text that is too long for one code. Only a full first half goes on in the second one. */
export function textInHalves<R>(
  field: keyof R & string,
  length: number,
  codes: readonly [Parameter, Parameter],
  { toBytes, fromBytes } = AS_IT_IS,
): CodeRow<R>[] {
  const textOf = (record: R): string => String(record[field] ?? '');
  const whole = (first: string, second: string) => (first.length === length ? first + second : first);
  const half = (code: Parameter, start: number, read: (text: string, record: R) => string): CodeRow<R> => ({
    code,
    type: CodeParaType.STRING,
    fields: [field],
    read: ({ stringData = '' }, record) => ({ [field]: read(stringData, record) }) as Partial<R>,
    write: (record) => toBytes(textOf(record)).slice(start, start + length),
  });
  return [
    half(codes[0], 0, (text) => text),
    half(codes[1], length, (text, record) => fromBytes(whole(textOf(record), text))),
  ];
}
