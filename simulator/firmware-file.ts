/** Where a device finds out how to start. Without what stands there it stays in its boot loader. */
export const START = 0xffffdc;

const LONGEST_DATA = 16;

/** A firmware file like those of the maker: a header, some code all over the flash, and the start. */
export function firmwareFile(name: string, version: number, records = 100): string {
  const code = Array.from({ length: records }, (_, i) => {
    const address = 0xfc0000 + ((i % 4) << 16) + LONGEST_DATA * Math.floor(i / 4);
    return record(
      2,
      3,
      address,
      Array.from({ length: LONGEST_DATA }, (_, place) => (i * 7 + place) & 255),
    );
  });
  const header = Array.from(`${name}_V${version}`, (character) => character.charCodeAt(0));
  // The simulated devices read their version there.
  const start = record(2, 3, START, [0, 0, version & 255, version >> 8]);
  return [record(0, 2, 0, header), start, ...code, record(8, 3, START, [])].map((line) => `${line}\r\n`).join('');
}

function record(type: number, addressLength: number, address: number, data: number[]): string {
  const addressBytes = Array.from(
    { length: addressLength },
    (_, i) => (address >> (8 * (addressLength - 1 - i))) & 255,
  );
  const bytes = [addressLength + data.length + 1, ...addressBytes, ...data];
  const check = 255 - (bytes.reduce((sum, byte) => sum + byte, 0) & 255);
  return `S${type}${[...bytes, check]
    .map((byte) => byte.toString(16).padStart(2, '0'))
    .join('')
    .toUpperCase()}`;
}

/** The version to which a firmware file brings a device; none when one of its lines is damaged. */
export function versionIn(file: string): number | undefined {
  const records = file.trimEnd().split('\r\n').map(bytesOf);
  const start = records.find(({ type, bytes }) => type === 2 && readAddress(bytes) === START);
  return start && records.every(({ bytes }) => isWhole(bytes)) ? start.bytes[6]! + 256 * start.bytes[7]! : undefined;
}

function bytesOf(line: string): { type: number; bytes: Buffer } {
  return { type: Number(line[1]), bytes: Buffer.from(line.slice(2), 'hex') };
}

const readAddress = (bytes: Buffer): number => (bytes.length > 4 ? bytes.readUIntBE(1, 3) : 0);

const isWhole = (bytes: Buffer): boolean =>
  bytes[0] === bytes.length - 1 && bytes.reduce((sum, byte) => sum + byte, 0) % 256 === 255;
