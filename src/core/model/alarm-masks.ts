import { bitsOf } from './bits';

/** Alarms of a device that belong to no list of resources. */
export interface MiscAlarms {
  /** A device on the bus doesn't answer. */
  MXBStatus_IsAliveError: boolean;
  KhWarden_IsLeakageAlarm: boolean;
  KhWarden_IsRangeAlarm: boolean;
  Powercut_IsPowercut: boolean;
  IonWarden_IsLeakageAlarm: boolean;
  IonWarden_IsRangeAlarm: boolean;
  Flowsensors_AlarmIndexes: number[];
}

export function readMiscAlarms(mask: number, flowSensorCount: number): MiscAlarms {
  return {
    MXBStatus_IsAliveError: !!(mask & 1),
    KhWarden_IsLeakageAlarm: !!(mask & 2),
    KhWarden_IsRangeAlarm: !!(mask & 4),
    Powercut_IsPowercut: !!(mask & 8),
    IonWarden_IsLeakageAlarm: !!(mask & 16),
    IonWarden_IsRangeAlarm: !!(mask & 32),
    Flowsensors_AlarmIndexes: bitsOf(mask >>> 8).filter((i) => i < flowSensorCount),
  };
}

export interface FeederAlarm {
  resourceIndex: number;
  IsAlarm: boolean;
  /** The light barrier sees no food: the container is empty. */
  IsIRBarrierAlarm: boolean;
}

/** Eight bits tell of the filling levels, eight more of the light barriers. */
export function readFeederAlarms(mask: number, feederCount: number): FeederAlarm[] {
  const [levels, barriers] = [bitsOf(mask & 255), bitsOf((mask >>> 8) & 255)];
  return Array.from({ length: feederCount }, (_, resourceIndex) => ({
    resourceIndex,
    IsAlarm: levels.includes(resourceIndex),
    IsIRBarrierAlarm: barriers.includes(resourceIndex),
  })).filter(({ IsAlarm, IsIRBarrierAlarm }) => IsAlarm || IsIRBarrierAlarm);
}
