/*
 * Describes how the settings and readings of a pump lie in the codes of the device. One table is
 * for the settings and one for the live state, and their rows name the block, the code and the
 * field to fill. Where a value is packed, the row brings its own functions: the feed pause shares
 * one word with flags, and the pump controller sends a block of bytes.
 */
import type { Resource } from '@app/feature/bound-rows';
import { type CodeRow, namesFrom } from '@app/feature/code-row';
import type { Table } from '@app/feature/device-resources';
import { bitsOf, wordOf } from '@core/model/bits';
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import { GENERIC_DEFS } from '@core/model/codes/generic-defs';
import { hasNames } from './stream-group-codes';
import {
  type CompletePumpInfo,
  type CurrentPump,
  EMPTY_PUMP,
  EMPTY_STATE,
  FeedpauseMode,
  type PumpState,
} from './stream-group-model';

/**
 * Spread into the rows of the settings that share this block, so its name is given once.
 */
const block = { at: 'currentPumpResourceInfo' } as const;

/** A pause to which a pump reacts makes it slow, or stops it. */
const FEEDPAUSE: CodeRow<CurrentPump> = {
  ...block,
  code: 'CURRENTCONTROL_PUMP1MODE',
  required: true,
  fields: ['AtFeedPause', 'AtFeedPause_Mode', 'PumpInactivityMode'],
  // A missing word counts as 0 and reads as a pump that reacts to no pause and has its inactivity
  // mode off.
  read({ data = 0 }) {
    // The mask keeps the flags in the same word from being taken for pauses.
    const AtFeedPause = bitsOf(data & DEFS.CURRENTPUMPFPMODE_REACTONMASK);
    // Matters only if there is a pause. With none the pump reads as Uninvolved, even if the flag
    // is set.
    const mode = data & DEFS.CURRENTPUMPFPMODE_COMPLETEOFF ? FeedpauseMode.Off : FeedpauseMode.Minimum;
    return {
      AtFeedPause,
      AtFeedPause_Mode: AtFeedPause.length ? mode : FeedpauseMode.Uninvolved,
      PumpInactivityMode: (data & DEFS.CURRENTPUMPINACTIVEMODE_OFF) > 0,
    };
  },
  // The reverse of read(). Uninvolved leaves the pause bits out, which is how it is recognised
  // later. Off or Minimum with an empty list would come back as Uninvolved, so the modal asks for
  // at least one pause.
  write: ({ AtFeedPause, AtFeedPause_Mode: mode, PumpInactivityMode }) =>
    (mode === FeedpauseMode.Uninvolved ? 0 : wordOf(AtFeedPause)) |
    (mode === FeedpauseMode.Off ? DEFS.CURRENTPUMPFPMODE_COMPLETEOFF : 0) |
    (PumpInactivityMode ? DEFS.CURRENTPUMPINACTIVEMODE_OFF : 0),
};

export const PUMPS: Table<CurrentPump> = {
  empty: EMPTY_PUMP,
  rows: [
    { ...block, code: 'CURRENTCONTROL_PUMP1MIN', field: 'Min' },
    { ...block, code: 'CURRENTCONTROL_PUMP1MAX', field: 'Max' },
    { ...block, code: 'CURRENTCONTROL_PUMP1NIGHTVALUE', field: 'NightValue' },
    { ...block, code: 'CURRENTCONTROL_PUMP1THUNDERSVALUE', field: 'ThunderstormValue' },
    FEEDPAUSE,
    {
      code: 'DESCRIPTIONS_START',
      when: hasNames,
      at: namesFrom(GENERIC_DEFS.CODE_GENERIC_DESCRIPTIONS_CURRENTCONTROL_PUMPS_OFFSET),
      field: 'description',
    },
  ],
};

/** Nothing where no pump controller drives the pump: then the block is shorter. */
export function setCompletePumpInfo(bytes: readonly number[]): CompletePumpInfo | null {
  // The first three bytes stand alone, and those after them form words of two bytes.
  const [Model = 0, State = 0, Temperature = 0, ...words] = bytes;
  // The low byte comes first: 184 and 11 give 184 + 11 * 256 = 3000.
  const word = (place: number) => words[place]! | (words[place + 1]! << 8);
  // The length is tested before word() reads, so at least seven bytes are needed. For 1, 0, 35,
  // 240, 0, 184, 11 the voltage is 240 / 10 = 24 and the RPM 3000.
  return words.length < 4 ? null : { Model, State, Temperature, PSUVoltage: word(0) / 10, RPM: word(2) };
}

export const PUMP_STATES: Table<PumpState & Resource> = {
  empty: { resourceIndex: 0, ...EMPTY_STATE },
  rows: [
    { at: 'currentPumpStateResourceInfo', code: 'CURRENTPUMP1_ACTPERCENT', live: true, field: 'power' },
    {
      at: 'currentPumpState2ResourceInfo',
      code: 'CURRENTPUMP1_COMPLETEINFO',
      live: true,
      fields: ['info'],
      // Missing bytes become an empty list, for which the info is null.
      read: ({ bytesData = [] }) => ({ info: setCompletePumpInfo([...bytesData]) }),
    },
  ],
};

/** What the maker calls the models of pumps that have a controller of their own, counted from 1. */
const MODELS = ['Caspo Flow 6', 'Caspo Flow 7', 'Caspo Flow 9', 'Caspo Stream'];
/**
 * Model 0 and numbers past the end of the list find nothing and give an empty text.
 */
export const getModelName = (model: number): string => MODELS[model - 1] ?? '';
