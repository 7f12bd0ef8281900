import type { Resource } from '@app/feature/bound-rows';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import { Family } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';

export const MOON_PHASE_MODE_BASIC = 0;
export const MOON_PHASE_MODE_ADVANCED = 1;

/** The clouds, the moon and the rain that a device imitates. What it lacks is null. Brightness and darkening are percentages. */
export interface SimulationPara extends Resource {
  /** The longest time until the next cloud. */
  readonly cloudPauseMax: number | null;
  readonly cloudDurationMin: number | null;
  readonly cloudDurationMax: number | null;
  readonly cloudDarkeningMax: number | null;
  /** How much later than other luminaires this one sees a cloud. */
  readonly cloudTimeOffset: number | null;

  /** In the basic mode the moon shines from one time of day to another. */
  readonly moonPhaseStartTime: string | null;
  readonly moonPhaseEndTime: string | null;
  readonly moonPhaseMode: number | null;
  /** In the advanced mode it shines for so long around its zenith, which may come later from day to day. */
  readonly moonPhaseDuration: string | null;
  readonly moonPhaseFullMoonCenit: string | null;
  readonly moonPhaseFullMoonShiftCenit: boolean | null;
  readonly moonPhaseMinBrightness: number | null;
  readonly moonPhaseMaxBrightness: number | null;
  /** One of its full moons, and the days from one to the next. */
  readonly moonPhaseDateOfFullMoon: string | null;
  readonly moonPhaseDays: number | null;
  readonly moonPhaseActBrightness: number | null;
  /** From 0 for the new moon to 100 for the full one, whether it waxes or wanes. Old firmware only tells the brightness. */
  readonly moonPhaseActPhase: number | null;

  readonly rainyDaysWeekdays: readonly number[] | null;
  readonly rainyDaysDarkening: number | null;
}

const advanced = {
  when: (device: QuarvDevice) => supports(device, 'simulation', 'moonAdvancedModeMinFirmware'),
} as const;
/** Changes from day to day. */
const live = { live: { every: 60_000 } } as const;

export const SIMULATION: Table<SimulationPara> = {
  empty: {
    resourceIndex: 0,
    cloudPauseMax: null,
    cloudDurationMin: null,
    cloudDurationMax: null,
    cloudDarkeningMax: null,
    cloudTimeOffset: null,
    moonPhaseStartTime: null,
    moonPhaseEndTime: null,
    moonPhaseMode: null,
    moonPhaseDuration: null,
    moonPhaseFullMoonCenit: null,
    moonPhaseFullMoonShiftCenit: null,
    moonPhaseMinBrightness: null,
    moonPhaseMaxBrightness: null,
    moonPhaseDateOfFullMoon: null,
    moonPhaseDays: null,
    moonPhaseActBrightness: null,
    moonPhaseActPhase: null,
    rainyDaysWeekdays: null,
    rainyDaysDarkening: null,
  },
  rows: [
    { code: 'CLOUD_MAXNEXTCLOUDWAITINGTIME', field: 'cloudPauseMax' },
    { code: 'CLOUD_MINDURATION', field: 'cloudDurationMin' },
    { code: 'CLOUD_MAXDURATION', field: 'cloudDurationMax' },
    { code: 'CLOUD_MAXDARKENING', field: 'cloudDarkeningMax' },
    { code: 'CLOUD_TIMEOFFSETMASTER', field: 'cloudTimeOffset' },
    { code: 'MOON_START', field: 'moonPhaseStartTime', as: 'time' },
    { code: 'MOON_END', field: 'moonPhaseEndTime', as: 'time' },
    {
      code: 'RAININGDAYS_DOW',
      ...packed<SimulationPara>({ rainyDaysWeekdays: { from: 0, count: 7 } }, 'cleared'),
    },
    { code: 'RAININGDAYS_DARKENING', field: 'rainyDaysDarkening' },
    { ...live, code: 'MOON_ACTBRIGHTNESS', field: 'moonPhaseActBrightness' },
    // There it is the only thing that the device tells of its moon.
    {
      ...live,
      code: 'MOON_ACTPHASE',
      when: ({ family }) => family === Family.KQ7,
      field: 'moonPhaseActBrightness',
    },
    {
      ...advanced,
      ...live,
      code: 'MOON_ACTPHASE',
      fields: ['moonPhaseActPhase'],
      // The device counts on after the full moon, to 100.
      read: ({ data = 0 }) => ({ moonPhaseActPhase: 100 - 2 * Math.abs(50 - data) }),
    },
    { ...advanced, code: 'MOON_MINBRIGHTNESS', field: 'moonPhaseMinBrightness' },
    { ...advanced, code: 'MOON_MAXBRIGHTNESS', field: 'moonPhaseMaxBrightness' },
    { ...advanced, code: 'MOON_DAYSOFMOONPHASE', field: 'moonPhaseDays', decimals: () => 3 },
    {
      ...advanced,
      code: 'MOON_PROPERTIES',
      meanwhile: {},
      ...packed<SimulationPara>({ moonPhaseMode: [0, 1], moonPhaseFullMoonShiftCenit: 1 }, 'cleared'),
    },
    { ...advanced, code: 'MOON_MOONSHINEDURATION', field: 'moonPhaseDuration', as: 'time' },
    { ...advanced, code: 'MOON_FULLMOONCENITTIME', field: 'moonPhaseFullMoonCenit', as: 'time' },
    { ...advanced, code: 'MOON_DATEOFFULLMOON', field: 'moonPhaseDateOfFullMoon', as: 'date' },
  ],
};
