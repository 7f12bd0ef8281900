import type { GenericParameter } from './generic-parameters';
import type { LIRRAKQ7XXX_CODES } from './lirra-kq7-codes';
import type { LIRRAKQ8XXX_CODES } from './lirra-kq8-codes';
import type { MEDRIXMINI_CODES } from './medrix-mini-codes';
import type { MEDRIX3_CODES } from './medrix3-codes';
import type { MEDRIX4_CODES } from './medrix4-codes';
import type { RODER2_CODES } from './roder2-codes';
import type { ZUZUD3_CODES } from './zuzud3-codes';

type Named<Codes, Prefix extends string> = keyof Codes extends infer Name
  ? Name extends `${Prefix}${infer Parameter}`
    ? Parameter
    : never
  : never;

/** The name of a parameter that at least one family has, without the family: for `codeOfParameter`. */
export type Parameter =
  | GenericParameter
  | Named<typeof RODER2_CODES, 'CODE_VARAREZUVO2_'>
  | Named<typeof MEDRIX4_CODES, 'CODE_MEDRIX4_'>
  | Named<typeof MEDRIX3_CODES, 'CODE_MEDRIX3_'>
  | Named<typeof LIRRAKQ7XXX_CODES, 'CODE_LIRRAKQ7_'>
  | Named<typeof MEDRIXMINI_CODES, 'CODE_MDXMINI_'>
  | Named<typeof ZUZUD3_CODES, 'CODE_VUDARORUVE3_'>
  | Named<typeof LIRRAKQ8XXX_CODES, 'CODE_LIRRAKQ8_'>;
