/*
 * Holds a list of partial overrides for the input limits, each tied to a family and, where needed,
 * to a first firmware version. An entry names just the values that differ, so a reader has to lay
 * the matching entries over INPUT_LIMITS in list order. For Medrix4 742 that gives five layers,
 * which touch lightscene, dosingPump, mxb and sensor.
 */
import { Family } from '../family';
import { SensorType } from '../sensor-type';
import type { INPUT_LIMITS } from './input-limits';
import type { SensorLimits } from './sensor-limits';

/**
 * Makes the keys optional at every depth, so an entry can change one nested value, such as
 * mxb.CaspoController.isSupported, without repeating its neighbours. An unknown key still fails to
 * compile.
 */
type Changes<T> = { [Key in keyof T]?: T[Key] extends object ? Changes<T[Key]> : T[Key] };

/**
 * A family may have several entries. Order matters: Roder2 sets level.descriptionMaxLength to 16
 * first and to 8 from 137, so the later version must stand below.
 */
interface FamilyLimits {
  family: Family;
  /** The first firmware version with these limits. */
  from?: number;
  /**
   * INPUT_LIMITS has no sensor group, so it is added here, keyed by the number of the sensor type.
   */
  limits: Changes<typeof INPUT_LIMITS & { sensor: Record<number, SensorLimits> }>;
}

/**
 * Replaces the 32 characters of NAME; descriptionMinLength stays as it was.
 */
const DODEV_NAME = { descriptionMaxLength: 8 };
/**
 * Narrows the pump's 0.1 to 3000 mL a minute.
 */
const DODEV_FLOW = { flowrateMin: 1, flowrateMax: 1000 };

/** Where the input limits of a family differ from the others'. Of two entries the later one holds. */
export const FAMILY_LIMITS: FamilyLimits[] = [
  { family: Family.Medrix4, limits: { lightscene: { descriptionMaxLength: 32 } } },
  { family: Family.Medrix4, from: 716, limits: { dosingPump: { capacityMin: 1 } } },
  { family: Family.Medrix4, from: 724, limits: { dosingPump: { dosingPumpCount: 32, dosingPumpTimesCount: 24 } } },
  { family: Family.Medrix4, from: 730, limits: { mxb: { CaspoController: { isSupported: true } } } },
  { family: Family.Medrix4, from: 742, limits: { sensor: { [SensorType.REDOX]: { desiredMin: -900 } } } },
  {
    family: Family.Medrix3,
    limits: {
      network: { webinterfacePasswordMaxLength: 8 },
      illumination: { illuminationPointsCount: 12 },
      progLogic: { timeMax: 28800 },
    },
  },
  { family: Family.Medrix3, from: 638, limits: { dosingPump: { capacityMin: 1 } } },
  {
    family: Family.MedrixMini,
    limits: { illumination: { illuminationPointsCount: 12 }, level: { descriptionMaxLength: 16 } },
  },
  { family: Family.KQ7, from: 114, limits: { energyOptions: { maxHeatsinkTempMax: 72 } } },
  {
    family: Family.KQ8,
    limits: { energyOptions: { maxHeatsinkTempMin: 64, maxHeatsinkTempMax: 70, maxFanSpeedMin: 60 } },
  },
  {
    family: Family.Roder2,
    limits: {
      dosingPump: { ...DODEV_FLOW, ratePerDosingAutoMin: 0.1, ratePerDosingAutoMax: 200 },
      level: { descriptionMaxLength: 16 },
    },
  },
  { family: Family.Roder2, from: 130, limits: { dosingPump: { capacityMin: 1 } } },
  {
    family: Family.Roder2,
    from: 134,
    limits: { dosingPump: { ratePerDosingAutoMin: -3000, ratePerDosingAutoMax: 3000 } },
  },
  { family: Family.Roder2, from: 137, limits: { dosingPump: DODEV_NAME, timer: DODEV_NAME, level: DODEV_NAME } },
  {
    family: Family.Zuzud3,
    limits: {
      dosingPump: {
        ...DODEV_NAME,
        ...DODEV_FLOW,
        capacityMin: 1,
        ratePerDosingAutoMin: -3000,
        ratePerDosingAutoMax: 3000,
        dosingsPerDayMax: 250,
        dosingPumpTimesCount: 12,
      },
      timer: DODEV_NAME,
      level: DODEV_NAME,
    },
  },
];
