import type { Resource } from '@app/feature/bound-rows';
import { type CodeRow, namesFrom } from '@app/feature/code-row';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import type { Choice } from '@app/forms';
import { bitsOf, wordOf } from '@core/model/bits';
import { GENERIC_DEFS } from '@core/model/codes/generic-defs';
import { isLargeController } from '@core/model/family';
import { channelBlock } from '@features/illumination/illumination.provider';

/** What the display of a controller can show in turn. */
export type ItemKind = 'illuminationList' | 'sensorsList' | 'dosingList' | 'miscList';

/** Of each kind all that there is; nothing for those that the controller doesn't show. */
export type Offered = Partial<Record<ItemKind, readonly Choice<number>[]>>;

/** The controller's own display. Of each kind it has those items that it shows. */
export interface DisplayParas extends Resource, Readonly<Record<ItemKind, readonly number[] | null>> {
  readonly offered: Offered;
  readonly datetimeMode: number | null;
  /** Seconds for which it shows each item. */
  readonly changeTime: number | null;
  /** Percent. */
  readonly bright: number | null;
  readonly dark: number | null;
  /** Of the night, as ISO 8601 texts. */
  readonly darkStartTime_ISOISO8601: string | null;
  readonly darkEndTime_ISOISO8601: string | null;
  /** With empty texts the controller greets in its own words. */
  readonly info1: string | null;
  readonly info2: string | null;
}

/**
 * The other items stand in two masks, of which the second one's bits are counted from 16 on. They are written from the user's choice alone:
 * an analyser that has left the bus goes with the next one.
 */
const mask = (code: 'DISPLAY_SHOWMASK1' | 'DISPLAY_SHOWMASK2', first: number): CodeRow<DisplayParas> => ({
  code,
  fields: ['miscList'],
  read: ({ data = 0 }, { miscList }) => ({
    miscList: [...(miscList ?? []), ...bitsOf(data & 0xffff).map((bit) => first + bit)],
  }),
  write: ({ miscList }) => (wordOf(miscList ?? []) >>> first) & 0xffff,
});

export const DISPLAY: Table<DisplayParas> = {
  empty: {
    resourceIndex: 0,
    offered: {},
    illuminationList: null,
    sensorsList: null,
    dosingList: null,
    miscList: null,
    datetimeMode: null,
    changeTime: null,
    bright: null,
    dark: null,
    darkStartTime_ISOISO8601: null,
    darkEndTime_ISOISO8601: null,
    info1: null,
    info2: null,
  },
  rows: [
    { ...mask('DISPLAY_SHOWMASK1', 0), when: isLargeController },
    mask('DISPLAY_SHOWMASK2', 16),
    { code: 'DISPLAY_BRIGHT', field: 'bright' },
    { code: 'DISPLAY_DARK', field: 'dark' },
    { code: 'DISPLAY_DARKSTARTTIME', field: 'darkStartTime_ISOISO8601', as: 'time' },
    { code: 'DISPLAY_DARKENDTIME', field: 'darkEndTime_ISOISO8601', as: 'time' },
    { code: 'DISPLAY_CHANGETIME', field: 'changeTime' },
    { code: 'DISPLAY_DATETIMEMODE', field: 'datetimeMode' },
    {
      code: 'DESCRIPTIONS_START',
      at: namesFrom(GENERIC_DEFS.CODE_GENERIC_DESCRIPTIONS_DISPLAY_INFO1_OFFSET),
      field: 'info1',
    },
    {
      code: 'DESCRIPTIONS_START',
      at: namesFrom(GENERIC_DEFS.CODE_GENERIC_DESCRIPTIONS_DISPLAY_INFO2_OFFSET),
      field: 'info2',
    },
  ],
};

/** A channel, sensor or pump, of which only this one bit is the display's. */
export interface ShownItem extends Resource {
  readonly isShown: boolean | null;
}

function shownItems(place: Pick<CodeRow<ShownItem>, 'code' | 'at' | 'layouts'>, bit: number): Table<ShownItem> {
  const word = packed<ShownItem>({ isShown: bit });
  // The device may tell the highest bit as a sign.
  const write: typeof word.write = (item, held) => word.write(item, held) & 0xffff;
  return { empty: { resourceIndex: 0, isShown: null }, rows: [{ ...place, ...word, write }] };
}

export const SHOWN_ITEMS = {
  illuminationList: shownItems({ code: 'ILLUMINATION1_PROPS', ...channelBlock }, 1),
  sensorsList: shownItems({ code: 'SENSORPARA1_DISPLAYMODE', at: 'sensorResourceInfo' }, 7),
  dosingList: shownItems({ code: 'DOSINGPUMP1_PROPS', at: 'dosingPumpBlock1ResourceInfo' }, 2),
};
