import type { CodeRow } from '@app/feature/code-row';
import { ScaleValue, UnscaleValue } from '@core/link/scale-value';
import { CodeParaType } from '@core/model/codes/codes-paras';
import {
  ConvertTimerPropsStructToWord,
  ConvertTimerPropsWordToStruct,
  dayOffsetOf,
  maskOf,
  storedDayOffset,
  TIMER_DAYMODE,
  TIMER_SWITCHMODE,
  TIMERTIMESCOUNT,
  type TimerPara,
  weekdaysOf,
} from './timer-model';

type Row = CodeRow<TimerPara>;

const { AUTODOSING, MANUDOSING, STARTEVENT } = TIMER_SWITCHMODE;
const { INTERVAL } = TIMER_DAYMODE;

/** The parameters of each timer lie in one block. */
const block = { at: 'm_TimerResourceInfo' } as const;

/** The first day of a cycle is counted from it. */
export const TODAY: Row = { code: 'DATE', field: 'today', required: true };

export const PROPS: Row = {
  ...block,
  code: 'TIMER1_PROPS',
  required: true,
  fields: ['Reserved', 'switchMode', 'dayMode', 'dosingsPerDay', 'Switchtimes'],
  read({ data = 0 }) {
    const { Reserved, SwitchMode: switchMode, DayMode: dayMode, TimesCount } = ConvertTimerPropsWordToStruct(data);
    if (switchMode === AUTODOSING) return { Reserved, switchMode, dayMode, dosingsPerDay: TimesCount, Switchtimes: [] };
    // To be filled by the rows of the slots.
    const Switchtimes = Array.from({ length: Math.min(TimesCount, TIMERTIMESCOUNT) }, () => ({
      Start: 0,
      End_Duration: 0,
    }));
    return { Reserved, switchMode, dayMode, Switchtimes };
  },
  write: ({ Reserved, switchMode, dayMode, dosingsPerDay, Switchtimes }) =>
    ConvertTimerPropsStructToWord({
      Reserved,
      SwitchMode: switchMode,
      DayMode: dayMode,
      TimesCount: switchMode === AUTODOSING ? (dosingsPerDay ?? 0) : Switchtimes.length,
    }),
};

export const DESCRIPTION: Row = {
  code: 'TIMERDESCRIPTION1',
  at: (index) => index,
  type: CodeParaType.STRING,
  field: 'description',
};

/** An amount that travels in tenths, in the modes that know it. */
const amount = (
  code: 'TIMER1_RATEPERDOSING' | 'TIMER1_FLOWRATE',
  field: 'RatePerDosing' | 'Flowrate',
  modes: TIMER_SWITCHMODE[],
): Row => ({
  ...block,
  code,
  fields: [field],
  read: ({ data = 0 }, { switchMode }) => (modes.includes(switchMode) ? { [field]: UnscaleValue(data, 1) } : {}),
  write: (timer) => (timer[field] === null ? undefined : ScaleValue(timer[field], 1)),
});

/** All but the times, in the order in which they are written. */
export const SETTINGS: readonly Row[] = [
  PROPS,
  {
    ...block,
    code: 'TIMER1_DOW_INT',
    required: true,
    fields: ['dayMode', 'weekdays', 'timerInterval', 'DayOffset'],
    read: ({ data = 0 }, { dayMode }) =>
      dayMode === INTERVAL ? { timerInterval: data } : { weekdays: weekdaysOf(data) },
    write: ({ dayMode, weekdays, timerInterval }) =>
      dayMode === INTERVAL ? (timerInterval ?? undefined) : maskOf(weekdays),
  },
  {
    ...block,
    code: 'TIMER1_DAYOFFSET',
    fields: ['dayMode', 'timerInterval', 'DayOffset'],
    read: ({ data = 0 }, { dayMode, today, timerInterval }) =>
      dayMode === INTERVAL ? { DayOffset: dayOffsetOf(data, today, timerInterval) } : {},
    write: ({ dayMode, today, timerInterval, DayOffset }) =>
      dayMode === INTERVAL && timerInterval ? storedDayOffset(DayOffset ?? 0, today, timerInterval) : undefined,
  },
  amount('TIMER1_RATEPERDOSING', 'RatePerDosing', [AUTODOSING]),
  amount('TIMER1_FLOWRATE', 'Flowrate', [AUTODOSING, MANUDOSING]),
  DESCRIPTION,
];

const SLOTS: readonly Row[] = Array.from({ length: TIMERTIMESCOUNT }, (_, slot) => slotRows(slot)).flat();

/** The codes of the slots in use. */
export const slotsOf = ({ Switchtimes }: TimerPara): readonly Row[] => SLOTS.slice(0, 2 * Switchtimes.length);

function slotRows(slot: number): Row[] {
  const row = (code: 'TIMER1_START1' | 'TIMER1_END1', field: 'Start' | 'End_Duration'): Row => ({
    ...block,
    code,
    plus: 2 * slot,
    required: true,
    fields: ['Switchtimes'],
    read: ({ data = 0 }, { Switchtimes }) => ({
      Switchtimes: Switchtimes.with(slot, { ...Switchtimes[slot]!, [field]: data }),
    }),
    write: ({ Switchtimes, switchMode }) =>
      field === 'End_Duration' && switchMode === STARTEVENT ? undefined : Switchtimes[slot]?.[field],
  });
  return [row('TIMER1_START1', 'Start'), row('TIMER1_END1', 'End_Duration')];
}
