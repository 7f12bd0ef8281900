/** Small conversions of device values: addresses, halves of words, single bits. */
export const BinaryHelpers = {
  /** A dotted IPv4 address as an unsigned number; 0 without one. */
  ip2long: (address: string | undefined) =>
    (address || '0').split('.').reduce((value, part) => ((value << 8) + Number(part)) >>> 0, 0),

  /** The dotted address of a number; the empty text for 0, which means no address. */
  long2ip: (value: number) => (value === 0 ? '' : [24, 16, 8, 0].map((shift) => (value >>> shift) & 255).join('.')),

  /** Two lower-case hexadecimal digits a byte. */
  buf2hex: (buffer: ArrayBuffer | Uint8Array) =>
    Array.from(new Uint8Array(buffer), (byte) => byte.toString(16).padStart(2, '0')).join(''),

  hiByte: (value: number) => value >> 8,
  loByte: (value: number) => value & 255,
  /** Signed: 0xFFFF in the upper half is -1. */
  hiWord: (value: number) => value >> 16,
  loWord: (value: number) => value & 65535,
  makeWord: (low: number, high: number) => (low & 255) | ((high & 255) << 8),
  makeLong: (low: number, high: number) => ((low & 65535) | ((high & 65535) << 16)) >>> 0,

  /** Whether a value is a finite number, or a text that says one and nothing else. */
  isNumeric: (value: unknown) =>
    typeof value === 'number'
      ? Number.isFinite(value)
      : typeof value === 'string' && value.trim() !== '' && Number.isFinite(Number(value)),

  getBit: (value: number, bit: number) => (value >>> bit) & 1,
  /** Sets the bit for 1 and clears it for everything else. */
  setBit: (value: number, bit: number, flag: number) => (flag === 1 ? value | (1 << bit) : value & ~(1 << bit)) >>> 0,

  /** Whether a number may be the serial number of a sensor: ten digits, of which the second pair is a month. */
  analyzeSerialnumber(serialNumber: number | string | undefined) {
    const parts = /^(\d\d)(\d\d)(\d{3})(\d{3})$/.exec(String(serialNumber ?? ''));
    if (!parts) return false;
    const [year = 0, month = 0, model = 0, item = 0] = parts.slice(1).map(Number);
    return item !== 0 && model !== 0 && month >= 1 && month <= 12 && year >= 1 && year <= 40;
  },
};
