import type { Limits } from '@app/forms';
import type { ValidationParas } from '@core/model/limits/validation-paras';
import type { SlotEnd } from './timer-times';

export type TimerLimits = ValidationParas['timer'];

interface Amount {
  /** The keys of its names in the plan and where it is edited, and of its unit. */
  column: string;
  label: string;
  unit: string;
  limits(paras: TimerLimits): Limits;
}

const PLAN = 'TIMERS.VIEW_TIMER_PLAN';

/** What a time of the plan can hold beside its start, as people see it. The device keeps whole numbers of all. */
export const AMOUNTS: Record<Exclude<SlotEnd, 'time' | 'nothing'>, Amount> = {
  duration: {
    column: `${PLAN}.TABLE_TIMER_TIMES.DURATION`,
    label: `${PLAN}.MODAL_ADD_EDIT.DURATION`,
    unit: `${PLAN}.DURATION_UNIT`,
    limits: ({ durationMin: min, durationMax: max }) => ({ min, max }),
  },
  dose: {
    column: 'DOSAGE.VIEW_DOSING_PLAN.TABLE_DOSING_TIMES.RATE_PER_DOSING',
    label: 'DOSAGE.VIEW_DOSING_PLAN.MODAL_ADD_EDIT.DOSING_AMOUNT',
    unit: 'DOSAGE.UNIT.ML',
    limits: ({ ratePerDosingManuMin: min, ratePerDosingManuMax: max }) => ({ min, max }),
  },
  portions: {
    column: `${PLAN}.TABLE_TIMER_TIMES.FEED_PORTIONS`,
    label: `${PLAN}.TABLE_TIMER_TIMES.FEED_PORTIONS`,
    unit: '',
    limits: ({ feedPortionsMin: min, feedPortionsMax: max }) => ({ min, max }),
  },
};
