// @vitest-environment node

import { describe, expect, it } from 'vitest';
import {
  bytesOf,
  checkFileContainsSensorData,
  checkFileContainsSettings,
  isDefinition,
  isKept,
  readAllParasFromFile,
  readDefinition,
  textOf,
  writeAllToFile,
} from './parameter-file';

const valuesIn = (text: string) => readAllParasFromFile(text).map(({ Value }) => Value);

describe('a parameter file', () => {
  it.each<[line: string, values: unknown[]]>([
    ['5, A, 7', [7]],
    ['  5 ,A,"x, y", 3', ['x, y']],
    ['5, A, {1, 2, 3}', [[1, 2, 3]]],
    ['5, A, {}', [[]]],
    ['5, "A", 4294967295', [4294967295]],
    ['5, "A", ""', ['']],
    ['5, "A", "5" pump, left"', ['5" pump, left']],
    ['5, "A", "one\\ntwo"', ['one\ntwo']],
    ['5, A, 12O4', [NaN]],
    ['5, A, 1.2e3', [NaN]],
    ['5O, A, 12', [NaN]],
    ['5, A, {1, 2O}', [[1, NaN]]],
    ['5, A', []],
    ['Code, Info, Value', []],
    ['<title>Not found</title>, sorry, really', []],
  ])('is read by its lines: %s', (line, values) => {
    expect(valuesIn(`\r\n${line}\r\n  `)).toEqual(values);
  });

  it('has a record for each resource of a block, and all in the order of their codes', () => {
    const codesIn = (...lines: string[]) => readDefinition(lines.join('\r\n')).map(({ Code }) => Code);
    const sizes = ['BANKCOUNT = 2', 'BLOCKCOUNT = 3', 'BLOCKSIZE = 10'];
    const block = (...more: string[]) => ['[BLOCKSTART]', ...sizes, ...more, '100, Temp, 0', '[BLOCKEND]'];
    expect(codesIn(...block(), '90, A, 0', '105, B, 0')).toEqual([90, 100, 105, 110, 120, 1100, 1110, 1120]);
    expect(codesIn(...block('RESOURCECOUNT = 4'))).toEqual([100, 110, 120, 1100]);
    expect(codesIn(...block('BLOCKCOUNT=1', 'COLOUR = 1', 'BANKCOUNT = many'))).toEqual([]);
    const [, second] = readDefinition(block().join('\n'));
    expect(second).toEqual({ Code: 110, Info: 'Temp - 0 - 1', Value: 0 });
  });

  it('brings back what was written, and tells of what it would change', () => {
    const characters = Array.from({ length: 255 }, (_, i) => String.fromCharCode(i + 1)).join('');
    const records = [characters, ' "', '', 4294967295, [0, 255], []].map((Value, i) => ({ Code: i, Info: 'A', Value }));
    expect(records.every(isKept)).toBe(true);
    expect(readAllParasFromFile(textOf(bytesOf(writeAllToFile(records))))).toEqual(records);
    expect(isKept({ Code: 1, Info: 'A', Value: 'C:\\new' })).toBe(false);
    expect(writeAllToFile([{ Code: 0, Info: 'CODE_SOFTWAREVERSION', Value: 750 }])).toBe(
      '0, "CODE_SOFTWAREVERSION", 750\n',
    );
  });

  const head = '0, "CODE_FIRMWAREVERSION", 118\n';
  const [key, sensor] = [
    '65002, "CODE_MYQUARV_SECURITYKEY", 1\n',
    '6, "CODE_SERIALNUMBER", 1\n10, "CODE_SENSORPARA0", 1\n',
  ];
  it.each([
    ['settings', head + key, true, false],
    ['sensor data', head + sensor, false, true],
    ['both in one', head + key + sensor, false, true],
    ['settings without their end', (head + key).trimEnd(), false, false],
    ['sensor data without their end', (head + sensor).trimEnd(), false, false],
    ['neither', head, false, false],
    ['another form', (head + key).replace(', ', ','), false, false],
    ['another character set', textOf(new Uint8Array([0xef, 0xbb, 0xbf, ...bytesOf(head + key)])), false, false],
    ['an empty file', textOf(new Uint8Array()), false, false],
  ])('holds %s', (_, text, isSettings, isSensorData) => {
    expect([checkFileContainsSettings(text), checkFileContainsSensorData(text)]).toEqual([isSettings, isSensorData]);
  });

  it('is no definition when it is a web page', () => {
    expect([head, '<html>, 404, 0</html>', ''].map(isDefinition)).toEqual([true, false, false]);
  });
});
