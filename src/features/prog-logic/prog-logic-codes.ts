import type { Resource } from '@app/feature/bound-rows';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import {
  convertSwitchplugPropsStructToWord,
  convertSwitchplugPropsWordToStruct,
} from '@app/feature/switch-function-word';
import type { CodeDataPair } from '@core/link/code-data-pair';
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import { isTimed } from './logic-functions';

/** Combines one or two of the functions that a socket can follow into another one. */
export interface ProgLogicPara extends Resource {
  /** As of a socket: what the input follows, and which timer, level control … of it. */
  readonly selectedFunction1: number;
  readonly selectedSubFunction1: number;
  readonly selectedFunction2: number;
  readonly selectedSubFunction2: number;
  /** One of the `PLF_` functions. */
  readonly Function: number;
  readonly InverseInput1: boolean;
  readonly InverseInput2: boolean;
  /** Seconds. */
  readonly Time: number | null;
}

/** No function has this number. */
const UNKNOWN = -1;

const block = { at: 'progLogicResourceInfo', overview: true } as const;

function input(
  selected: 'selectedFunction1' | 'selectedFunction2',
  sub: 'selectedSubFunction1' | 'selectedSubFunction2',
) {
  return {
    fields: [selected, sub],
    read({ data = 0 }: CodeDataPair): Partial<ProgLogicPara> {
      const { selectedSwitchFunction, selectedSwitchSubFunction } = convertSwitchplugPropsWordToStruct(data);
      return { [selected]: selectedSwitchFunction, [sub]: selectedSwitchSubFunction };
    },
    write: (logic: ProgLogicPara) =>
      convertSwitchplugPropsStructToWord({
        selectedSwitchFunction: logic[selected],
        selectedSwitchSubFunction: logic[sub],
        Inverse: false,
        BlackoutDelay: null,
      }),
  };
}

/**
 * No function is harmless whatever follows it. While its kind and its time change, it is a pulse: that runs only when a cycle of this time,
 * or what is switched off late, would run too. Where one of both kinds is switched on late, it is that one.
 */
function meanwhile({ Function: before, Time }: ProgLogicPara, next: ProgLogicPara): Partial<ProgLogicPara> {
  if (!isTimed(before) || before === next.Function || Time === next.Time) return {};
  if (!isTimed(next.Function)) return { Function: next.Function };
  const isLate = [before, next.Function].includes(DEFS.PLF_DELAYEDON);
  return { Function: isLate ? DEFS.PLF_DELAYEDON : DEFS.PLF_PULSE };
}

export const PROG_LOGIC: Table<ProgLogicPara> = {
  count: 'progLogicCount',
  together: [
    // Which timer it is says nothing without the function, and both mean something only with what combines the inputs.
    [
      'Function',
      'selectedFunction1',
      'selectedSubFunction1',
      'InverseInput1',
      'selectedFunction2',
      'selectedSubFunction2',
      'InverseInput2',
    ],
    ['Function', 'Time'],
  ],
  empty: {
    resourceIndex: 0,
    selectedFunction1: UNKNOWN,
    selectedSubFunction1: 0,
    selectedFunction2: UNKNOWN,
    selectedSubFunction2: 0,
    Function: UNKNOWN,
    InverseInput1: false,
    InverseInput2: false,
    Time: null,
  },
  rows: [
    { ...block, code: 'PROGLOGIC1_INPUT1', ...input('selectedFunction1', 'selectedSubFunction1') },
    { ...block, code: 'PROGLOGIC1_INPUT2', ...input('selectedFunction2', 'selectedSubFunction2') },
    {
      ...block,
      code: 'PROGLOGIC1_FUNCTION',
      required: true,
      meanwhile,
      ...packed<ProgLogicPara>({ InverseInput2: 0, InverseInput1: 1, Function: [2, 6] }),
    },
    { ...block, code: 'PROGLOGIC1_TIME', field: 'Time' },
  ],
};
