import { valueType } from './value-type';

/** From this time on a nominal value holds. Kept as in the device's file, in whole numbers that no time zone changes. */
export interface DynamicNominalValueFileRecord {
  /** Days since 2000-01-01. */
  readonly DateValue: number;
  /** Minutes after midnight. */
  readonly TimeValue: number;
  /** Without its decimal point: 820 is pH 8.20. */
  readonly NominalValue: number;
}

/** The file of a channel: whose values it holds, and its records in their order. */
export interface DynamicNominalValueFile {
  readonly sensorType: number;
  readonly records: readonly DynamicNominalValueFileRecord[];
}

const DNV_FILE_HEADER_SIZE = 6;
const DNV_FILE_RECORD_SIZE = 6;
/** No controller's sensor has a higher type: what begins otherwise is a login page, or the like. */
const LAST_SENSORTYPE = 11;

/** What the two bytes of a field can hold. */
export const LAST_DATE = 65535;
export const isStorable = (nominalValue: number): boolean => nominalValue >= -32768 && nominalValue <= 32767;

/** Nothing for what is no such file. An incomplete record at its end is left out. */
export function fileRecordsParse(bytes: Uint8Array): DynamicNominalValueFile | undefined {
  const [sensorType = Infinity] = bytes;
  if (bytes.length < DNV_FILE_HEADER_SIZE || sensorType > LAST_SENSORTYPE) return undefined;
  const file = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const count = Math.floor((bytes.length - DNV_FILE_HEADER_SIZE) / DNV_FILE_RECORD_SIZE);
  const records = Array.from({ length: count }, (_, i) => {
    const at = DNV_FILE_HEADER_SIZE + i * DNV_FILE_RECORD_SIZE;
    return {
      DateValue: file.getUint16(at, true),
      TimeValue: file.getUint16(at + 2, true),
      NominalValue: file.getInt16(at + 4, true),
    };
  });
  return { sensorType: valueType(sensorType), records: sortFileRecords(records) };
}

export function fileRecordsSerialize({ sensorType, records }: DynamicNominalValueFile): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(DNV_FILE_HEADER_SIZE + records.length * DNV_FILE_RECORD_SIZE);
  const file = new DataView(bytes.buffer);
  file.setUint8(0, sensorType);
  records.forEach(({ DateValue, TimeValue, NominalValue }, i) => {
    const at = DNV_FILE_HEADER_SIZE + i * DNV_FILE_RECORD_SIZE;
    file.setUint16(at, DateValue, true);
    file.setUint16(at + 2, TimeValue, true);
    file.setInt16(at + 4, NominalValue, true);
  });
  return bytes;
}

export const sortFileRecords = (
  records: readonly DynamicNominalValueFileRecord[],
): readonly DynamicNominalValueFileRecord[] =>
  records.toSorted((one, other) => one.DateValue - other.DateValue || one.TimeValue - other.TimeValue);
