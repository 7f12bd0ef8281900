import { SensorType } from '@core/model/sensor-type';
import { expect, it } from 'vitest';
import { parseCSVtoDNVAndFileRecords } from './csv-import';
import { fileRecordsParse, fileRecordsSerialize } from './file-records';

const REDOX = [3, 0, 0, 0, 0, 0, 0x32, 0x1e, 0xfe, 0x01, 0x38, 0xff];

it('gives back the very bytes of a file, without what is left of a record at its end', () => {
  const file = fileRecordsParse(new Uint8Array([...REDOX, 1, 2, 3]))!;
  expect(file).toEqual({
    sensorType: SensorType.REDOX,
    records: [{ DateValue: 7730, TimeValue: 510, NominalValue: -200 }],
  });
  expect([...fileRecordsSerialize(file)]).toEqual(REDOX);
});

it('takes no login page, and no status, for a file', () => {
  for (const text of ['<html>Please log in</html>', '0', ''])
    expect(fileRecordsParse(new TextEncoder().encode(text))).toBeUndefined();
});

const PH = { min: 4.5, max: 9.5 };
/** Days, minutes and values of what is imported; the second element tells whether nothing was left out. */
const imported = (...lines: string[]) => {
  const { records, isComplete } = parseCSVtoDNVAndFileRecords(lines.join('\r\n'), 2, PH);
  return [records.map((record) => Object.values(record).join(' ')), isComplete];
};

it.each<[name: string, lines: string[], records: string[], isComplete: boolean]>([
  ['columns with names', ['Date;Time;Value', '01.02.2021;08:00;7,456', ';;', ''], ['7702 480 746'], true],
  [
    'records in any order',
    ['2.1.2000;8:00;7', '1.1.2000;20:15;8', '1.1.00;6.30;7.5'],
    ['0 390 750', '0 1215 800', '1 480 700'],
    true,
  ],
  ['days before months', ['01/12/2000;08:00;7', '31/12/2000;08:00;7'], ['335 480 700', '365 480 700'], true],
  ['months before days', ['01/12/2000;08:00;7', '12/31/2000;08:00;7'], ['11 480 700', '365 480 700'], true],
  ['a mark of the encoding', ['\u00ef\u00bb\u00bf01.02.2021,08:00,7'], ['7702 480 700'], true],
  ['no value', ['1.1.2000;08:00;7', '2.1.2000;08:00;;x'], ['0 480 700'], false],
  ['a value that no aquarium has', ['1.1.2000;08:00;7', '2.1.2000;08:00;82'], ['0 480 700'], false],
  ['days that do not exist', ['Date;Time;Value', '31.02.2021;08:00;7', '2021-03-01;08:00;7'], [], false],
  ['half a day', ['Date;Time;Value', '01.02.2021;08:00 PM;7', '01.02.2021;24:00;7'], [], false],
  ['no columns', ['01.02.2021 08:00 7'], [], false],
])('imports %s', (_, lines, records, isComplete) => {
  expect(imported(...lines)).toEqual([records, isComplete]);
});
