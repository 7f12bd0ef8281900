import type { Resource } from '@app/feature/bound-rows';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import { limitsOf } from '@app/forms';
import type { ValidationParas } from '@core/model/limits/validation-paras';
import { MXBDefs } from '@core/model/mxb-defs';
import type { MXBDeviceInfo } from '@core/model/mxb-device-info';
import { configForm, type ConfigRow, type FormMaker, standard } from './config-form';

const { MXB_EB_SWITCHSTARTNUMBER, MXB_EB_ENABLEDINTERNALSENSORS, MXB_EB_SENSORCONFIG } = MXBDefs.MXBCodes;
const TEXTS = 'SYSTEM.MXB.CONFIG.EXPANSIONBOX';

/** Which of its inputs are on, and which switch channels its sockets are. */
interface ExpansionBox extends Resource {
  readonly startIndex: number | null;
  readonly mode_pH: boolean | null;
  readonly mode_Temp: boolean | null;
  readonly mode_CondFS: boolean | null;
  readonly mode_Redox: boolean | null;
}

const EXPANSION_BOX: Table<ExpansionBox> = {
  empty: { resourceIndex: 0, startIndex: null, mode_pH: null, mode_Temp: null, mode_CondFS: null, mode_Redox: null },
  rows: [
    {
      ...standard(MXB_EB_ENABLEDINTERNALSENSORS),
      ...packed<ExpansionBox>({ mode_pH: 0, mode_Temp: 1, mode_CondFS: 2, mode_Redox: 3 }),
    },
    { ...standard(MXB_EB_SWITCHSTARTNUMBER), field: 'startIndex', as: 'counted' },
  ],
};

type BoxLimits = ValidationParas['mxb']['ExpansionBox'];

/** Older boxes always begin with the same socket. */
const sockets = (limits: BoxLimits, { Firmwareversion = 0 }: MXBDeviceInfo) => {
  const row = {
    field: 'startIndex',
    label: 'SYSTEM.MXB.CONFIG.FIRST_SOCKET',
    limits: () => limitsOf(limits, 'startIndex'),
  } satisfies ConfigRow<{ resourceIndex: number; startIndex: number | null }>;
  return Firmwareversion >= limits.minFirmware_startIndex ? [{ heading: `${TEXTS}.SOCKETS`, rows: [row] }] : [];
};

export const expansionBox: FormMaker = ({ mxb }, on) =>
  configForm<ExpansionBox>({
    table: EXPANSION_BOX,
    groups: [
      {
        heading: `${TEXTS}.INPUTS`,
        rows: [
          { as: 'toggle', field: 'mode_pH', label: `${TEXTS}.PH` },
          { as: 'toggle', field: 'mode_Temp', label: `${TEXTS}.TEMPERATURE` },
          { as: 'toggle', field: 'mode_CondFS', label: `${TEXTS}.CONDUCTIVITY` },
          { as: 'toggle', field: 'mode_Redox', label: `${TEXTS}.REDOX` },
        ],
      },
      ...sockets(mxb.ExpansionBox, on),
    ],
  });

/** What an input measures: 0 while it is off, else one of the two kinds of sensors that it takes. */
interface ExpansionBox2 extends Resource {
  readonly startIndex: number | null;
  readonly mode_Temp: boolean | null;
  readonly mode_phRedox: number | null;
  readonly mode_RedoxPh: number | null;
  readonly mode_Cond: number | null;
  /** The word that tells the kinds, also of inputs that are off. */
  readonly sensorConfig: number | null;
}

/** By their bits, in the word of the inputs that are on and in that of their kinds alike. */
const INPUTS = [
  ['mode_phRedox', 1],
  ['mode_RedoxPh', 2],
  ['mode_Cond', 3],
] as const;

const FIRST_KIND = 1;
const SECOND_KIND = 2;

const withBit = (word: number, bit: number, isSet: boolean) => (isSet ? word | (1 << bit) : word & ~(1 << bit));
const hasBit = (word: number, bit: number) => ((word >> bit) & 1) === 1;

const EXPANSION_BOX_2: Table<ExpansionBox2> = {
  empty: {
    ...{ resourceIndex: 0, startIndex: null, sensorConfig: null },
    ...{ mode_Temp: null, mode_phRedox: null, mode_RedoxPh: null, mode_Cond: null },
  },
  rows: [
    {
      ...standard(MXB_EB_SENSORCONFIG),
      fields: ['sensorConfig', ...INPUTS.map(([input]) => input)],
      others: true,
      read: ({ data = 0 }) => ({ sensorConfig: data }),
      // An input that is off keeps its kind.
      write: (box, { data = 0 } = {}) =>
        INPUTS.reduce(
          (word, [input, bit]) => (box[input] ? withBit(word, bit, box[input] === FIRST_KIND) : word),
          data,
        ),
    },
    {
      ...standard(MXB_EB_ENABLEDINTERNALSENSORS),
      fields: ['mode_Temp', ...INPUTS.map(([input]) => input)],
      others: true,
      read({ data = 0 }, { sensorConfig }) {
        const mode_Temp = hasBit(data, 0);
        // Without the kinds nobody knows what an input measures.
        if (sensorConfig === null) return { mode_Temp };
        const kindOf = (bit: number) => (hasBit(sensorConfig, bit) ? FIRST_KIND : SECOND_KIND);
        const modes = INPUTS.map(([input, bit]) => [input, hasBit(data, bit) ? kindOf(bit) : 0]);
        return { mode_Temp, ...Object.fromEntries(modes) };
      },
      write: (box, { data = 0 } = {}) =>
        INPUTS.reduce(
          (word, [input, bit]) => (box[input] === null ? word : withBit(word, bit, box[input] > 0)),
          withBit(data, 0, !!box.mode_Temp),
        ),
    },
    { ...standard(MXB_EB_SWITCHSTARTNUMBER), field: 'startIndex', as: 'counted' },
  ],
};

/** Which of its two kinds an input is by its bit, the project has concluded from the names of the fields. */
const choices = (first: string, second: string) => [
  { value: 0, text: `${TEXTS}.OFF` },
  { value: FIRST_KIND, text: `${TEXTS}.${first}` },
  { value: SECOND_KIND, text: `${TEXTS}.${second}` },
];

export const expansionBox2: FormMaker = ({ mxb }, on) =>
  configForm<ExpansionBox2>({
    table: EXPANSION_BOX_2,
    groups: [
      {
        heading: `${TEXTS}.INPUTS`,
        rows: [
          { as: 'toggle', field: 'mode_Temp', label: `${TEXTS}.TEMPERATURE` },
          { as: 'select', field: 'mode_phRedox', label: `${TEXTS}.FIRST`, choices: choices('PH', 'REDOX') },
          { as: 'select', field: 'mode_RedoxPh', label: `${TEXTS}.SECOND`, choices: choices('REDOX', 'PH') },
          {
            ...{ as: 'select', field: 'mode_Cond', label: `${TEXTS}.CONDUCTIVITY` },
            choices: choices('FRESH_WATER', 'SEA_WATER'),
          },
        ],
      },
      ...sockets(mxb.ExpansionBox2, on),
    ],
  });
