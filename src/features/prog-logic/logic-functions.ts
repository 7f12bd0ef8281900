import type { SwitchFunction } from '@app/feature/switch-functions';
import type { Choice } from '@app/forms';
import { DEVICE_DEFS as DEFS } from '@core/model/codes/device-defs';
import type { ProgLogicPara } from './prog-logic-codes';

export const LOGIC_FUNCTIONS: readonly Choice<number>[] = [
  { value: DEFS.PLF_AND, text: 'PROG_LOGIC.FUNCTIONS.AND' },
  { value: DEFS.PLF_OR, text: 'PROG_LOGIC.FUNCTIONS.OR' },
  { value: DEFS.PLF_NAND, text: 'PROG_LOGIC.FUNCTIONS.NAND' },
  { value: DEFS.PLF_NOR, text: 'PROG_LOGIC.FUNCTIONS.NOR' },
  { value: DEFS.PLF_NOT, text: 'PROG_LOGIC.FUNCTIONS.NOT' },
  { value: DEFS.PLF_EQUAL, text: 'PROG_LOGIC.FUNCTIONS.EQUAL' },
  { value: DEFS.PLF_UNEQUAL, text: 'PROG_LOGIC.FUNCTIONS.UNEQUAL' },
  { value: DEFS.PLF_PULSE, text: 'PROG_LOGIC.FUNCTIONS.PULSE' },
  { value: DEFS.PLF_DELAYEDON, text: 'PROG_LOGIC.FUNCTIONS.DELAYED_ON' },
  { value: DEFS.PLF_DELAYEDOFF, text: 'PROG_LOGIC.FUNCTIONS.DELAYED_OFF' },
  { value: DEFS.PLF_CYCLE, text: 'PROG_LOGIC.FUNCTIONS.CYCLE' },
  { value: DEFS.PLF_SRFLIPFLOP, text: 'PROG_LOGIC.FUNCTIONS.FLIP_FLOP' },
  { value: DEFS.PLF_XOR, text: 'PROG_LOGIC.FUNCTIONS.XOR' },
];

export const isTimed = (logicFunction: number): boolean =>
  logicFunction >= DEFS.PLF_PULSE && logicFunction <= DEFS.PLF_CYCLE;

export const hasSecondInput = (logicFunction: number): boolean =>
  logicFunction !== DEFS.PLF_NOT && !isTimed(logicFunction);

/** A part of a sentence: a text's key, or the text itself. */
export interface Word {
  readonly text: string;
  /** It combines or inverts the others. */
  readonly isOperator?: boolean;
}

const INVERTED: Word = { text: 'PROG_LOGIC.FUNCTIONS.NOT', isOperator: true };
const UNKNOWN: Word = { text: '---' };

/** What a logic function does, as "Timer 1 AND NOT Temperature 1 Heater". */
export function sentenceOf(logic: ProgLogicPara, switchFunctions: readonly SwitchFunction[]): readonly Word[] {
  const input = (selected: number, subFunction: number, isInverted: boolean): Word[] => {
    const followed = switchFunctions.find(({ value }) => value === selected);
    const choices = followed?.switchSubFunctions ?? [];
    const choice = choices.find(({ value }) => value === subFunction) ?? UNKNOWN;
    return [...(isInverted ? [INVERTED] : []), followed ?? UNKNOWN, ...(choices.length ? [choice] : [])];
  };
  const first = input(logic.selectedFunction1, logic.selectedSubFunction1, logic.InverseInput1);
  if (logic.Function === DEFS.PLF_NOT) return [INVERTED, ...first];
  const { text } = LOGIC_FUNCTIONS.find(({ value }) => value === logic.Function) ?? UNKNOWN;
  const operator = { text, isOperator: true };
  return isTimed(logic.Function)
    ? [...first, operator, { text: `${logic.Time ?? '---'}` }, { text: 'PROG_LOGIC.DURATION_UNIT' }]
    : [...first, operator, ...input(logic.selectedFunction2, logic.selectedSubFunction2, logic.InverseInput2)];
}
