import type { Resource } from '@app/feature/bound-rows';
import type { CodeRow } from '@app/feature/code-row';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import { CodeParaType } from '@core/model/codes/codes-paras';
import { watchesPower } from '@core/model/device-abilities';
import { Family, isLargeController } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';

export const COMTYPE = { SERIAL: 0, LAN: 1, WLAN: 2, NONE: 3, PWC: 4, USB: 5 } as const;
export const LINEMON_MODE = { INACTIVE: 0, DIGITAL_INPUT: 1, LINEMON: 2 } as const;

/** The ports of a controller: each holds 1 while it drives lightbars. */
export const COM_PORTS = [
  ...(['COM1', 'COM2', 'COM3', 'COM4', 'COM5', 'COM6', 'COM7', 'COM8'] as const),
  ...(['COM9', 'COM10', 'COM11', 'COM12', 'COM13', 'COM14', 'COM15', 'COM16'] as const),
];
type ComPort = (typeof COM_PORTS)[number];

/** Who a device is, what the cloud may do with it, and what hangs on it. What it hasn't told, or lacks, is null. */
export interface SystemParas extends Resource, Readonly<Record<ComPort, number | null>> {
  readonly serialnumber: number | null;
  readonly firmwareDate: string | null;
  readonly myQuarvID: number | null;
  /** 0: the cloud doesn't reach the device, 1: it may read, 2: it may write too. */
  readonly myQuarvMode: number | null;
  /** 0: the device has none. */
  readonly myQuarvSecurityKey: number | null;
  /** Of each port one of the `COMTYPE` numbers. */
  readonly comPortType: readonly number[];
  readonly multiFunctionPortMode: number | null;
  readonly LinemonitorIsPowercut: boolean | null;
  readonly LineMonitorMode: number | null;
  /** Counted from 0. */
  readonly LineMonitorDigInput: number | null;
  /** Which controller this is on a bus that several share. */
  readonly MXBGroup: number | null;
  readonly MXBIndex: number | null;
}

const Type = CodeParaType.INTEGER_UNSIGNED;
const NO_KEY = 0xffffffff;

/** How the ports are used. The types follow the word, since each is a code of its own. */
const PORTS: readonly CodeRow<SystemParas>[] = [
  {
    code: 'LIRRALBSERIALINTERFACESMASK',
    ...packed<SystemParas>(Object.fromEntries(COM_PORTS.map((port, bit) => [port, [bit, 1]]))),
  },
  ...COM_PORTS.map((_, port): CodeRow<SystemParas> => ({
    code: 'COM1_PORTTYPE',
    at: 'comPortResourceInfo',
    index: () => port,
    when: (device) => port < device.comPortCount,
    fields: ['comPortType'],
    read: ({ data = COMTYPE.NONE }, { comPortType }) => ({
      comPortType: comPortType.map((type, i) => (i === port ? data : type)),
    }),
  })),
];

const BUS_ADDRESS: CodeRow<SystemParas> = {
  code: 'MXBADDRESS',
  when: ({ family }) => family === Family.Medrix4,
  // In another group the controller loses all that hangs on its bus: not before the rest is saved.
  meanwhile: {},
  fields: ['MXBGroup', 'MXBIndex'],
  // Both have grown, so that their highest bits lie apart.
  read: ({ data = 0 }) => ({
    MXBGroup: ((data >> 4) & 3) | ((data >> 6) & 12),
    MXBIndex: (data & 15) | ((data >> 2) & 16),
  }),
  write({ MXBGroup, MXBIndex }) {
    if (MXBGroup === null || MXBIndex === null) return undefined;
    return (MXBIndex & 15) | ((MXBIndex & 16) << 2) | ((MXBGroup & 3) << 4) | ((MXBGroup & 12) << 6);
  },
};

export const SYSTEM: Table<SystemParas> = {
  together: [['LineMonitorMode', 'LineMonitorDigInput']],
  empty: {
    resourceIndex: 0,
    serialnumber: null,
    firmwareDate: null,
    myQuarvID: null,
    myQuarvMode: null,
    myQuarvSecurityKey: null,
    ...(Object.fromEntries(COM_PORTS.map((port) => [port, null])) as Record<ComPort, null>),
    comPortType: COM_PORTS.map(() => COMTYPE.NONE),
    multiFunctionPortMode: null,
    LinemonitorIsPowercut: null,
    LineMonitorMode: null,
    LineMonitorDigInput: null,
    MXBGroup: null,
    MXBIndex: null,
  },
  rows: [
    { code: 'SERIALNUMBER', type: Type, field: 'serialnumber' },
    {
      code: 'FIRMWAREDATE',
      fields: ['firmwareDate'],
      read: ({ dataUnsigned = 0 }) => ({ firmwareDate: dateOf(dataUnsigned) }),
    },
    { code: 'MYQUARV_ID', type: Type, field: 'myQuarvID' },
    { code: 'LINEMON_ISPOWERCUT', when: watchesPower, live: true, field: 'LinemonitorIsPowercut', as: 'flag' },
    // By another input, half of both would see a power cut where there is none.
    { code: 'LINEMON_MODE', when: watchesPower, field: 'LineMonitorMode', meanwhile: {} },
    { code: 'LINEMON_DIGINPUTINDEX', when: watchesPower, field: 'LineMonitorDigInput' },
    {
      code: 'MULTIFUNCTIONPORTMODE',
      when: (device) => supports(device, 'systemRequirements', 'minFirmware_MultiFunctionPortMode'),
      field: 'multiFunctionPortMode',
    },
    {
      code: 'MYQUARV_PROPS',
      fields: ['myQuarvMode'],
      read: ({ data = 0 }) => ({ myQuarvMode: data & 1 ? (data & 2 ? 2 : 1) : 0 }),
      write: ({ myQuarvMode }) => [0, 1, 3][myQuarvMode ?? 0],
    },
    {
      code: 'MYQUARV_SECURITYKEY',
      live: true,
      fields: ['myQuarvSecurityKey'],
      read: ({ dataUnsigned = 0 }) => ({ myQuarvSecurityKey: dataUnsigned === NO_KEY ? 0 : dataUnsigned }),
    },
    ...PORTS,
    BUS_ADDRESS,
  ],
};

/** From a number as 210325 for the 21st of March 2025; null for an impossible one. */
function dateOf(number: number): string | null {
  const [day, month, year] = [Math.floor(number / 10000), Math.floor(number / 100) % 100, 2000 + (number % 100)];
  const date = new Date(Date.UTC(year, month - 1, day));
  return date.getUTCDate() === day && date.getUTCMonth() === month - 1 ? date.toISOString() : null;
}

/** The ports that the device has, in their order. */
export const portsOf = (device: QuarvDevice, { comPortType }: SystemParas) =>
  isLargeController(device)
    ? COM_PORTS.slice(0, device.comPortCount).map((port, i) => ({ port, type: comPortType[i]! }))
    : [];
