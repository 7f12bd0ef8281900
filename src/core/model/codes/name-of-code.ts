import type { Family } from '../family';
import { BANK_SHAPES } from './bank-shapes';
import { FAMILY_CODES } from './generic-code-map';

const BANK_DISTANCE = 1000;

/** What a code is called, for people who look for a fault: "TIMER1_PROPS", and "TIMER1_PROPS of 3" for that of the third timer. */
export function nameOfCode(family: Family, code: number): string {
  const own = parameterAt(family, code);
  if (own) return own;
  for (const { first, blocksize, countInOneBank, bankCount } of BANK_SHAPES[family]) {
    const bank = Math.floor((code - first) / BANK_DISTANCE);
    const inBank = (code - first) % BANK_DISTANCE;
    const index = Math.floor(inBank / blocksize);
    if (bank < 0 || bank >= bankCount || index >= countInOneBank) continue;
    const parameter = parameterAt(family, first + (inBank % blocksize)) ?? `${first + (inBank % blocksize)}`;
    return `${parameter} of ${bank * countInOneBank + index + 1}`;
  }
  return `${code}`;
}

/** As "TIMER1_PROPS of 3 = 128". What is secret stays so. */
export function describeValue(family: Family, code: number, value: unknown): string {
  const name = nameOfCode(family, code);
  return `${name} = ${isSecret(name) ? '***' : JSON.stringify(value)}`;
}

/** By the name of the code. */
export const isSecret = (name: string): boolean =>
  /PASS(WORD|PHRASE)|WEBINTERFACE|(ADMIN|GUEST)PW|PIN\b|KEY[12]?\b/.test(name);

function parameterAt(family: Family, code: number): string | undefined {
  const { prefix, codes } = FAMILY_CODES[family];
  const name = Object.keys(codes).find((name) => name.startsWith(prefix) && codes[name] === code);
  return name?.slice(prefix.length);
}
