import type { RunDays } from '@app/feature/run-days';
import { DAYMODE } from '@app/feature/run-days';
import { SensorType } from '@core/model/sensor-type';

/** When a pump doses. The numbers are the device's, here and below. */
export enum DOSINGPUMP_SWITCHMODE {
  OFF,
  CONTINUOUS,
  /** So many equal doses a day, which the device spreads. */
  AUTODOSING,
  /** At the times of a list. */
  MANUDOSING,
}

/** How an analyser's measurements change the doses. */
export enum DOSINGPUMP_CONTROLMODE {
  NONE,
  /** By a fixed amount. */
  ADDON,
  /** By a percentage. */
  ADAPTIVE,
}

/** What a pump does for the level control that drives it. */
export enum DOSINGPUMP_LEVELFUNCTION {
  FILL,
  FILLAWCONLY,
  FILLATOONLY,
  DRAIN,
  AWC,
}

export enum CONTAINER {
  /** Up to 30 L, told in mL. */
  SMALL,
  /** Up to 3000 L, told in tenths of a litre. */
  LARGE,
}

/** One dose of a list. */
export interface DosingTime {
  /** Minutes after midnight. */
  readonly start: number;
  /** mL; below 0 the pump runs in reverse. */
  readonly rate: number;
}

/** One dosing pump. Null stands for what isn't known. */
export interface DosingPumpPara extends RunDays {
  resourceIndex: number;
  description: string;

  SwitchMode: DOSINGPUMP_SWITCHMODE;
  /** The device has one number for this and for the length of the list. */
  dosingsPerDay: number | null;
  /** mL. */
  ratePerDosing: number | null;
  /** When one of the equal doses is always given. */
  alwaysDoseAt: string;
  /** Not known while the doses are equal. */
  dosingTimes: readonly DosingTime[];

  /** A switch channel or a level control drives the pump, and not its plan. */
  mode_SwitchIndex: boolean;
  switchIndex: number;
  levelControlIndex: number;
  levelControlFunction: DOSINGPUMP_LEVELFUNCTION;

  /** Steps from slow (0) to fast (3). */
  maxSpeed: number;
  /** mL a minute: at full speed, as calibration has found, and as wanted. */
  flowrate: number | null;
  flowrateAdjusted: number | null;
  /** By how many 1024ths the pump runs slower than it could. */
  slowdown: number;
  ManuAtSetSpeed: boolean;
  isRunning: boolean;
  isDosingByHand: boolean;
  isCalibrating: boolean;

  /** Each dose stands in the logbook. */
  RecordMeasurement: boolean;
  ContainerType: CONTAINER;
  /** 1 while doses empty the container, 0 while they fill it. */
  FillLevelCountDown: number;
  fillLevelMonitoringDisabled: boolean;
  /** All in mL, whatever the container. */
  capacity: number | null;
  minimum: number | null;
  fillLevel: number | null;
  /** The level has reached the threshold `minimum`: the device raises an alarm. */
  alarm: boolean;
  dailyDosingAmount: number | null;
  lastForDays: number | null;

  controlMode: DOSINGPUMP_CONTROLMODE;
  /** What is measured for it. */
  controllingValue: SensorType;
  controlAtDeviation: number | null;
  /** The change of each dose, and how far it may go up and down. */
  controlFactor: number | null;
  controlLimitUp: number | null;
  controlLimitDown: number | null;
  controlOutput: number | null;
}

export const EMPTY_PUMP: DosingPumpPara = {
  resourceIndex: 0,
  description: '',
  SwitchMode: DOSINGPUMP_SWITCHMODE.AUTODOSING,
  dosingsPerDay: null,
  ratePerDosing: null,
  alwaysDoseAt: '',
  dosingTimes: [],
  dayMode: DAYMODE.DOW,
  weekdays: [],
  interval: 1,
  startIntervalOffset: 0,
  today: 0,
  mode_SwitchIndex: false,
  switchIndex: 0,
  levelControlIndex: 0,
  levelControlFunction: DOSINGPUMP_LEVELFUNCTION.FILL,
  maxSpeed: 0,
  flowrate: null,
  flowrateAdjusted: null,
  slowdown: 0,
  ManuAtSetSpeed: true,
  isRunning: false,
  isDosingByHand: false,
  isCalibrating: false,
  RecordMeasurement: true,
  ContainerType: CONTAINER.SMALL,
  FillLevelCountDown: 1,
  fillLevelMonitoringDisabled: false,
  capacity: null,
  minimum: null,
  fillLevel: null,
  alarm: false,
  dailyDosingAmount: null,
  lastForDays: null,
  controlMode: DOSINGPUMP_CONTROLMODE.NONE,
  controllingValue: SensorType.CALCIUM,
  controlAtDeviation: null,
  controlFactor: null,
  controlLimitUp: null,
  controlLimitDown: null,
  controlOutput: null,
};

/** The plan decides, and it lets the pump stand or run without an end. */
export const dosesNothing = ({ SwitchMode, mode_SwitchIndex }: DosingPumpPara): boolean =>
  !mode_SwitchIndex && SwitchMode < DOSINGPUMP_SWITCHMODE.AUTODOSING;
