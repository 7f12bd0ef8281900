/*
 * Builds the forms for two sorts of power bars: one with six switched sockets, and one with five
 * of which the fifth can be dimmed. A table says which codes fill the record and how its fields
 * are packed, while the groups say which rows people see. Both forms take their socket rows from
 * `SOCKETS` and the row of the first number from `firstNumber`. In the dimmable one,
 * `dimmChannelEnabled` decides which rows show for the fifth socket.
 */
import type { Resource } from '@app/feature/bound-rows';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import { limitsOf } from '@app/forms';
import type { ValidationParas } from '@core/model/limits/validation-paras';
import { MXBDefs } from '@core/model/mxb-defs';
import { configForm, type ConfigRow, type FormMaker, special, standard } from './config-form';

const { MXBCodes } = MXBDefs;

/** Which switch channels the sockets are, and which of them are on as long as the controller says nothing. */
interface PowerBar extends Resource {
  readonly startIndex: number | null;
  readonly socket1: boolean | null;
  readonly socket2: boolean | null;
  readonly socket3: boolean | null;
  readonly socket4: boolean | null;
  readonly socket5: boolean | null;
  readonly socket6: boolean | null;
}

/** The fifth socket can be dimmed. */
interface PowerBar51 extends PowerBar {
  readonly dimmChannelEnabled: number | null;
  readonly dimmChannelIndex: number | null;
  /**
   * In percent, though the device holds a level from 0 to 255.
   */
  readonly dimmChannelInitialPercent: number | null;
}

/**
 * Null stands for what hasn't been told. The bar with five sockets starts from this record too,
 * and its `socket6` stays null as no row there fills it.
 */
const EMPTY: PowerBar = {
  resourceIndex: 0,
  startIndex: null,
  socket1: null,
  socket2: null,
  socket3: null,
  socket4: null,
  socket5: null,
  socket6: null,
};
/**
 * Positions in the packed value, one below the number of the socket: socket 5 is at 4.
 */
const FIVE_SOCKETS = { socket1: 0, socket2: 1, socket3: 2, socket4: 3, socket5: 4 } as const;

const POWER_BAR: Table<PowerBar> = {
  empty: EMPTY,
  rows: [
    { ...special(10), field: 'startIndex', as: 'counted' },
    { ...special(11), ...packed<PowerBar>({ ...FIVE_SOCKETS, socket6: 5 }) },
  ],
};

/**
 * Rounding makes neighbouring levels share a percentage: 127 and 128 both read as 50, and 50 is
 * written as 128.
 */
const percentOf = (level: number) => Math.round((level * 100) / 255);

const POWER_BAR_51: Table<PowerBar51> = {
  empty: { ...EMPTY, dimmChannelEnabled: null, dimmChannelIndex: null, dimmChannelInitialPercent: null },
  rows: [
    { ...standard(MXBCodes.MXB_PB_STARTNUMBERSWITCH), field: 'startIndex', as: 'counted' },
    { ...standard(MXBCodes.MXB_PB_INITIALSTATESSWITCH), ...packed<PowerBar51>(FIVE_SOCKETS) },
    {
      ...standard(MXBCodes.MXB_PB_INITIALSTATEDIMM),
      fields: ['dimmChannelInitialPercent'],
      read: ({ data = 0 }) => ({ dimmChannelInitialPercent: percentOf(data) }),
      // The inverse of `percentOf`: 50 gives 127.5, rounded to 128, and 100 gives 255. Null is
      // written as 0.
      write: ({ dimmChannelInitialPercent: percent }) => Math.round(((percent ?? 0) * 255) / 100),
    },
    { ...standard(MXBCodes.MXB_PB_STARTNUMBERDIMM), field: 'dimmChannelIndex', as: 'counted' },
    { ...standard(MXBCodes.MXB_PB_DIMMENABLED), field: 'dimmChannelEnabled' },
  ],
};

/**
 * The number behind the label counts from 1, the array from 0.
 */
const SOCKETS = (['socket1', 'socket2', 'socket3', 'socket4', 'socket5', 'socket6'] as const).map(
  (field, i) => ({ as: 'toggle', field, count: i + 1, label: 'SYSTEM.MXB.CONFIG.SOCKET' }) as const,
);
const INITIAL_STATES = 'SYSTEM.MXB.CONFIG.INITIAL_STATES';

const firstNumber = (limits: ValidationParas['mxb']['Powerbar']) =>
  ({
    field: 'startIndex',
    label: 'SYSTEM.MXB.CONFIG.FIRST_SOCKET',
    limits: () => limitsOf(limits, 'startIndex'),
  }) satisfies ConfigRow<PowerBar>;

export const powerBar: FormMaker = ({ mxb }) =>
  configForm<PowerBar>({
    table: POWER_BAR,
    groups: [{ rows: [firstNumber(mxb.Powerbar)] }, { heading: INITIAL_STATES, rows: SOCKETS }],
  });

/**
 * Null counts as not dimmed, so the fifth socket then has its toggle.
 */
const isDimmed = ({ dimmChannelEnabled }: PowerBar51) => !!dimmChannelEnabled;

export const powerBar51: FormMaker = ({ mxb }) => {
  // The fifth socket's row is the base for both a toggle and a slider. Their `shownIf` conditions
  // are opposites, so exactly one of them applies: the toggle at 0 or null, the slider at 1.
  const [fifth] = SOCKETS.slice(4);
  const TEXTS = 'SYSTEM.MXB.CONFIG.POWERBAR51';
  return configForm<PowerBar51>({
    table: POWER_BAR_51,
    groups: [
      { rows: [firstNumber(mxb.Powerbar51)] },
      {
        heading: INITIAL_STATES,
        rows: [
          ...SOCKETS.slice(0, 4),
          { ...fifth!, shownIf: (bar) => !isDimmed(bar) },
          {
            ...{ ...fifth!, as: 'slider', field: 'dimmChannelInitialPercent', shownIf: isDimmed },
            // These are percentages, converted to the device's level in the table's `write`.
            limits: () => ({ min: 0, max: 100 }),
          },
        ],
      },
      {
        heading: 'SYSTEM.MXB.CONFIG.SOCKET',
        // Puts the socket's number behind the heading, since this group is about the fifth alone.
        count: () => 5,
        rows: [
          {
            ...{ as: 'choices', field: 'dimmChannelEnabled', label: `${TEXTS}.MODE` },
            choices: [
              { value: 0, text: `${TEXTS}.SWITCHABLE` },
              { value: 1, text: `${TEXTS}.DIMMABLE` },
            ],
          },
          {
            ...{ as: 'select', field: 'dimmChannelIndex', label: `${TEXTS}.INDEX`, shownIf: isDimmed },
            choices: Array.from({ length: mxb.Powerbar51.dimmChannelIndexMax }, (_, i) => ({
              value: i + 1,
              text: `${i + 1}`,
            })),
          },
        ],
      },
    ],
  });
};
