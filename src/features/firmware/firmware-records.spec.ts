/*
 * Checks that single lines are parsed into type, address and bytes, that a damaged line makes the
 * whole file fail, and that name and version come from the header.
 */
import { firmwareFile } from '@simulator/firmware-file';
import { expect, it } from 'vitest';
import { getSRecord, readFirmware } from './firmware-records';

it.each<[string, number, number, number[]]>([
  ['S1061000010203E3', 1, 0x1000, [1, 6, 16, 0, 1, 2, 3, 227]],
  [' S205FFFFDC0020 ', 2, 0xffffdc, [2, 5, 255, 255, 220, 0, 32]],
  ['S30600FFFFDC001F', 3, 0xffffdc, [3, 6, 0, 255, 255, 220, 0, 31]],
  ['S9 030000FC', 9, 0, [9, 3, 0, 0, 252]],
])('reads the line %s', (line, RecordType, address, buffer) => {
  expect(getSRecord(line)).toMatchObject({ RecordType, address, buffer: Uint8Array.from(buffer) });
});

// The lines with a wrong count and the one without address still sum up to 255 in their low byte,
// so that only the check of the length can refuse them.
it.each([
  ['another checksum', 'S1061000010203E4'],
  ['more than it counts', 'S1061000010203E300'],
  ['less than it counts', 'S10610000102E6'],
  ['half a byte', 'S1061000010203E'],
  ['a small letter', 's1061000010203E3'],
  ['an unknown type', 'SA061000010203E3'],
  ['no address', 'S101FE'],
  ['nothing', ''],
])('refuses a file with a line that has %s', async (_, line) => {
  const file = firmwareFile('MXBFILE-06', 109, 4);
  // Without the `g` flag only the first line break is replaced, so the bad line is the second.
  await expect(readFirmware(file.replace(/\r\n/, `\r\n${line}\r\n`))).rejects.toThrow('line 2');
});

it('tells for which devices a file is made', async () => {
  const file = firmwareFile('MXBFILE-06', 109, 4);
  // An editor may have left empty lines at its end.
  expect(await readFirmware(`${file}\r\n\r\n`)).toMatchObject({ name: 'MXBFILE-06', version: 109 });
  // A missing header is no failure.
  const withoutHeader = await readFirmware(file.slice(file.indexOf('\n') + 1));
  expect([withoutHeader.name, withoutHeader.version, withoutHeader.records.length]).toEqual(['', undefined, 6]);
});
