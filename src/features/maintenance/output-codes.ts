/*
 * Describes, as a table of code rows, where a device keeps what a maintenance does to its outputs,
 * and how those values become fields of a record and go back. Small builders make the rows,
 * OUTPUTS joins them, and `when` limits many of them by family, firmware or count. Each output
 * ends up as two fields, a `Used` flag and a value, named by kind and index, and EACH_OUTPUT pairs
 * them by the same names. Lights and channels have both fields in one byte, sockets and interfaces
 * in separate codes.
 */
import type { CodeRow, SeveralFields } from '@app/feature/code-row';
import { packed } from '@app/feature/packed';
import type { Together } from '@app/feature/together';
import { CodeParaType } from '@core/model/codes/codes-paras';
import { knowsBusLightbar, knowsLightbar3 } from '@core/model/device-abilities';
import { Family } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';
import { isLightUsed, lightByte, percentOf } from './light-byte';
import type { Dimmed, MaintenancePara } from './maintenance-model';

/** The first firmware with a bus lightbar keeps what it does elsewhere. */
const knowsLongBusLightbar = (device: QuarvDevice): boolean =>
  supports(device, 'maintenance', 'longBusLightbarMinFirmware');

type Row = CodeRow<MaintenancePara>;
type Fields = SeveralFields<MaintenancePara>;

/** The compiler takes a name that is put together for any text. */
const packedByName = (places: Record<string, unknown>) =>
  packed<MaintenancePara>(places as Parameters<typeof packed<MaintenancePara>>[0]);

export const block = { at: 'maintenanceResourceInfo' } as const;
/** These codes follow each other, one for each maintenance. */
export const inLine = { at: (index: number) => index };
/**
 * Counts up from `first`: numbers(16, 4) gives 16, 17, 18 and 19.
 */
const numbers = (first: number, count: number) => Array.from({ length: count }, (_, i) => first + i);

/** A bit for each of 16 outputs. */
const bits = (field: 'socket' | 'socketUsed' | 'interfaceUsed', word: number) =>
  packedByName(Object.fromEntries(numbers(0, 16).map((bit) => [`${field}${16 * word + bit}`, bit])));

/**
 * Word 2 holds the sockets 32 to 47, so its bit 5 becomes `socketUsed37` in one mask and
 * `socket37` in the other. OUTPUTS takes the words 0 to 3, which makes 64 sockets.
 */
const sockets = (word: number): Row[] => {
  // Word 0 counts for every family, the words after it for all but the MedrixMini.
  const place = { ...block, plus: word, when: ({ family }: QuarvDevice) => !word || family !== Family.MedrixMini };
  return [
    { ...place, code: 'MAINTENANCE1_SPSELMASK_1_16', meanwhile: {}, ...bits('socketUsed', word) },
    { ...place, code: 'MAINTENANCE1_SPSTATEMASK_1_16', ...bits('socket', word) },
  ];
};

/**
 * Also used for the list of outputs, so that the rows here and the outputs on screen go by the
 * same count.
 */
export const interfacesCount = (device: QuarvDevice): number => device.oneToTenVIntResourceInfo.calcResourceCount();

/** Each code holds two of them, the first one in its high byte. */
const interfaces = (pair: number): Row => ({
  ...block,
  code: 'MAINTENANCE1_ONETOTENPERCENT_1_2',
  plus: pair,
  layouts: ['oneToTenVIntResourceInfo'],
  // With five interfaces the pairs 0, 1 and 2 pass, as 4 < 5, and pair 3 doesn't. The low byte of
  // pair 2 then belongs to no interface.
  when: (device) => 2 * pair < interfacesCount(device),
  ...packedByName({ [`interface${2 * pair}`]: [8, 8], [`interface${2 * pair + 1}`]: [0, 8] }),
});

const light = (kind: Dimmed, index: number, byte: number) =>
  ({ [`${kind}Used${index}`]: isLightUsed(byte), [`${kind}${index}`]: percentOf(byte) }) as Partial<MaintenancePara>;
/**
 * The reverse of light(). A record without these fields gives the byte of an unused light at 0.
 */
const byteOf = (record: MaintenancePara, kind: Dimmed, index: number): number =>
  lightByte(!!record[`${kind}Used${index}`], record[`${kind}${index}`] ?? 0);
const fieldsOf = (kind: Dimmed, indexes: readonly number[]): Fields['fields'] =>
  indexes.flatMap((index) => [`${kind}Used${index}`, `${kind}${index}`] as const);

/** The colours of a lightbar, a byte for each. */
const lights = (kind: 'light' | 'busLight', first: number, count: number): Fields & { type: CodeParaType } => ({
  type: CodeParaType.BYTESDATA,
  fields: fieldsOf(kind, numbers(first, count)),
  // The device knows how many bytes it keeps.
  others: true,
  // Fewer bytes than `count` give fewer fields, and the missing ones stay out of the record
  // instead of becoming 0. With `first` 16, byte 2 becomes `light18`.
  read: ({ bytesData = [] }) =>
    Object.assign({}, ...bytesData.slice(0, count).map((byte, i) => light(kind, first + i, byte))),
  // Goes through the stored bytes, so that the length stays the device's own and bytes from
  // `count` on are returned unchanged: of 12 stored bytes with a count of 10, the last two stay.
  // Without stored bytes there is no length to go by, and nothing is returned.
  write: (record, { bytesData = [] } = {}) =>
    bytesData.length ? bytesData.map((byte, i) => (i < count ? byteOf(record, kind, first + i) : byte)) : undefined,
});

/** A luminaire keeps two maintenances with each of its channels, the first one in the low byte. */
const channel = (index: number): Row[] =>
  (['ILLUMINATION1_MAINTENANCE12', 'ILLUMINATION1_MAINTENANCE34'] as const).map((code, pair) => ({
    code,
    // Maintenances 0 and 1 are found in the first code, 2 and 3 in the second. The other code
    // gives -1 for them.
    at: (maintenance, device) =>
      Math.floor(maintenance / 2) === pair ? device.illuminationResourceInfo.calcCodeOffset(index) : -1,
    layouts: ['illuminationResourceInfo'],
    when: (device) => index < device.illuminationCount,
    fields: fieldsOf('channel', [index]),
    others: true,
    // From 0x4b1e maintenance 0 takes 0x1e and maintenance 1 takes 0x4b.
    read: ({ data = 0 }, { resourceIndex }) => light('channel', index, (data >> shiftOf(resourceIndex)) & 255),
    write(record, { data = 0 } = {}) {
      const shift = shiftOf(record.resourceIndex);
      // Keeps the byte of the other maintenance in the pair. For maintenance 1 the shift is 8, the
      // mask 0x00ff, and the new byte goes above the one that is kept.
      return (data & (0xff00 >> shift)) | (byteOf(record, 'channel', index) << shift);
    },
  }));
const shiftOf = (maintenance: number): number => 8 * (maintenance % 2);

/**
 * Two rows are made for each of the channels 0 to 12, and `when` then leaves those that the
 * luminaire has.
 */
const MOST_CHANNELS = 13;

/** What a maintenance does to sockets, interfaces and lights. */
export const OUTPUTS: readonly CodeRow<MaintenancePara>[] = [
  ...numbers(0, 16).map(interfaces),
  { ...block, code: 'MAINTENANCE1_ONETOTENSELMASK_1_16', meanwhile: {}, ...bits('interfaceUsed', 0) },
  { ...block, code: 'MAINTENANCE1_ONETOTENSELMASK_17_32', meanwhile: {}, ...bits('interfaceUsed', 1) },
  ...numbers(0, 4).flatMap(sockets),
  { ...block, code: 'MAINTENANCE1_LIRRALBBRIGHTNESS0TO15', ...lights('light', 0, 16) },
  { ...block, code: 'MAINTENANCE1_LIRRALBBRIGHTNESS16TO19', when: knowsLightbar3, ...lights('light', 16, 4) },
  { ...inLine, code: 'MAINTENANCE1_LIRRALBBRIGHTNESS', ...lights('light', 0, 10) },
  { ...block, code: 'MAINTENANCE_LIRRALBBRIGHTNESS0', ...lights('light', 0, 18) },
  {
    ...block,
    code: 'MAINTENANCE1_LIRRALBMXBBRIGHTNESS',
    // The long lightbar has its own row with the same fields and four more, so the two must
    // exclude each other.
    when: (device) => device.family === Family.Medrix4 && knowsBusLightbar(device) && !knowsLongBusLightbar(device),
    ...lights('busLight', 0, 16),
  },
  {
    ...block,
    code: 'MAINTENANCE1_LIRRALBMXBBRIGHTNESS_724',
    when: knowsLongBusLightbar,
    ...lights('busLight', 0, 20),
  },
  {
    ...inLine,
    code: 'MAINTENANCE1_LIRRALBMXBBRIGHTNESS',
    // The same code as for the Medrix4, but placed by the index of the maintenance and with 10
    // colours. The family keeps the two apart.
    when: (device) => device.family === Family.Medrix3 && knowsBusLightbar(device),
    ...lights('busLight', 0, 10),
  },
  ...numbers(0, MOST_CHANNELS).flatMap(channel),
];

/** Whether it is used, and what happens to it then. */
export const EACH_OUTPUT: Together<MaintenancePara> = (
  ['socket', 'interface', 'light', 'busLight', 'channel'] as const
).flatMap((kind) => numbers(0, 64).map((index) => [`${kind}Used${index}`, `${kind}${index}`] as const));
