/** A line of a firmware file. */
export interface SRecordLine {
  /** 0 for a header, 1 to 3 for data. */
  readonly RecordType: number;
  readonly address: number;
  readonly Data: Uint8Array;
  /** All of it as a boot loader wants it: the type as a number, and the line's bytes. */
  readonly buffer: Uint8Array;
}

/** A whole firmware file. */
export interface Firmware {
  /** For which devices it is made, as its header says: "MXBFILE-06". */
  readonly name: string;
  /** A hundred times the version's number; unknown where the header doesn't tell it. */
  readonly version?: number;
  readonly records: readonly SRecordLine[];
}

/** Why a file can't be installed. */
export type FileFault = 'INCOMPLETE' | 'OTHER_DEVICE';

export class FirmwareFileError extends Error {
  constructor(
    readonly fault: FileFault,
    message: string = fault,
  ) {
    super(`Firmware file invalid: ${message}`);
  }
}

/** What stands here tells a device on the bus how to start. */
const START_ADDRESS = 0xffffdc;

/** After so many lines the screen gets its turn. */
const LINES_AT_ONCE = 500;
const ADDRESS_LENGTHS: Record<number, number> = { 2: 3, 3: 4, 7: 4, 8: 3 };

/** Fails when a line is damaged, or the end is missing: a file may be cut between two lines. `told` hears how far it has come, from 0 to 1. */
export async function readFirmware(text: string, told: (part: number) => void = () => undefined): Promise<Firmware> {
  const lines = text.trimEnd().split(/\r?\n/);
  const records: SRecordLine[] = [];
  for (const [i, line] of lines.entries()) {
    if (i % LINES_AT_ONCE === 0) {
      told(i / lines.length);
      await new Promise((resolve) => setTimeout(resolve));
    }
    const record = getSRecord(line);
    if (!record) throw new FirmwareFileError('INCOMPLETE', `line ${i + 1}`);
    records.push(record);
  }
  const end = records.findIndex(isEnd);
  if (end < 0 || end < records.length - 1 || !records.some(isData)) throw new FirmwareFileError('INCOMPLETE', 'end');
  return { ...headerOf(records[0]), records };
}

const isData = ({ RecordType }: SRecordLine): boolean => RecordType >= 1 && RecordType <= 3;
const isEnd = ({ RecordType }: SRecordLine): boolean => RecordType >= 7;

/** Without this record a device on the bus stays in its boot loader. */
export const isStart = (record: SRecordLine): boolean => isData(record) && record.address === START_ADDRESS;

/** Nothing when the line is damaged. */
export function getSRecord(line: string): SRecordLine | undefined {
  const [, type, digits = ''] = /^S(\d)((?:[\da-fA-F]{2})+)$/.exec(line.trim().replace(' ', '')) ?? [];
  const bytes = Uint8Array.from(digits.match(/../g) ?? [], (pair) => parseInt(pair, 16));
  const RecordType = Number(type);
  const dataStart = 1 + (ADDRESS_LENGTHS[RecordType] ?? 2);
  // The first byte counts the others, and the last one completes the sum.
  const isSound = bytes.length > dataStart && bytes[0] === bytes.length - 1 && sumOf(bytes) === 255;
  if (!isSound) return undefined;
  const address = bytes.subarray(1, dataStart).reduce((value, byte) => 256 * value + byte, 0);
  return { RecordType, address, Data: bytes.slice(dataStart, -1), buffer: Uint8Array.from([RecordType, ...bytes]) };
}

/** The low byte of the sum. */
export const sumOf = (bytes: Iterable<number>): number => [...bytes].reduce((sum, byte) => sum + byte, 0) & 255;

/** The header is a text like "MXBFILE-06_V109". */
function headerOf(first?: SRecordLine): Pick<Firmware, 'name' | 'version'> {
  const text = first?.RecordType === 0 ? String.fromCharCode(...first.Data) : '';
  const [name = '', version] = text.split('_');
  const number = parseInt(version?.replace('V', '') ?? '');
  return { name, version: Number.isNaN(number) ? undefined : number };
}
