import type { Resource } from '@app/feature/bound-rows';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import { type CodePlan, planRows } from '../code-plan';
import { byDay, type SeasonalLightingPoint } from './season';

/** How the light changes over the year. What the device hasn't told is null. */
export interface SeasonalLightingPara extends Resource {
  /** When the sun stands highest. */
  readonly noonTime: string | null;
  /** In the order of the year. */
  readonly seasonalLightingPoints: readonly SeasonalLightingPoint[] | null;
}

export const SEASONS: CodePlan<SeasonalLightingPara, SeasonalLightingPoint> = {
  field: 'seasonalLightingPoints',
  count: 'SEASONALLIGHTING_POINTCOINT',
  most: 24,
  codes: [
    { code: 'SEASONALLIGHTING_DAY1', ...packed<SeasonalLightingPoint>({ day: [0, 16] }, 'cleared') },
    {
      code: 'SEASONALLIGHTING_BRIGHTNESS1_SUNDURATION1',
      ...packed<SeasonalLightingPoint>({ brightness: [0, 8], sunDuration: [8, 8] }, 'cleared'),
    },
  ],
  order: byDay,
};

export const SEASONAL_LIGHTING: Table<SeasonalLightingPara> = {
  empty: { resourceIndex: 0, noonTime: null, seasonalLightingPoints: null },
  rows: [{ code: 'SEASONALLIGHTING_NOONTIME', field: 'noonTime', as: 'time' }, ...planRows(SEASONS)],
};
