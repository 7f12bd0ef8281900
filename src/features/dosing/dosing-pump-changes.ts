import { DOSINGPUMP_SWITCHMODE, type DosingPumpPara } from './dosing-pump-model';
import { slowdownFor } from './pump-flow';

type Changes = Partial<DosingPumpPara>;

const { AUTODOSING, MANUDOSING } = DOSINGPUMP_SWITCHMODE;

/** A user's changes as the device keeps them. Its lists have a fixed number of entries. */
export const asKept = (pump: DosingPumpPara, changes: Changes, entryCount: number): Changes => ({
  ...plan(pump, changes, entryCount),
  ...flow(pump, changes),
  // Without monitoring the level would go on from where it was.
  ...(changes.fillLevelMonitoringDisabled && { fillLevel: 0 }),
});

/**
 * One number says how many doses an automatic plan has, or how many stand in the list. What gives it its meaning goes along as the
 * user saw it: another phone may have chosen the other kind of plan meanwhile, or larger doses.
 */
function plan(pump: DosingPumpPara, changes: Changes, entryCount: number): Changes {
  const { dosingsPerDay, dosingTimes, ...others } = changes;
  const { SwitchMode, ratePerDosing } = { ...pump, ...changes };
  const isOtherMode = SwitchMode !== pump.SwitchMode;
  if (SwitchMode === AUTODOSING) {
    const isAmountSaved = isOtherMode || dosingsPerDay !== undefined || 'ratePerDosing' in changes;
    if (!isAmountSaved) return others;
    return { ...others, SwitchMode, ratePerDosing, dosingsPerDay: dosingsPerDay ?? pump.dosingsPerDay };
  }
  // What the pump begins with is what people see: behind that may lie entries of long ago.
  const times = dosingTimes ?? (isOtherMode && SwitchMode === MANUDOSING ? pump.dosingTimes : undefined);
  if (!times) return others;
  const entries = Array.from({ length: entryCount }, (_, place) => times[place] ?? { start: 0, rate: 0 });
  const isListed = dosingTimes !== undefined || times.length > 0;
  return { ...others, SwitchMode, dosingsPerDay: times.length, ...(isListed && { dosingTimes: entries }) };
}

/** The wanted flow is kept as a share of the full one. */
function flow(pump: DosingPumpPara, changes: Changes): Changes {
  if (!('flowrate' in changes) && !('flowrateAdjusted' in changes)) return {};
  const { flowrate, flowrateAdjusted } = { ...pump, ...changes };
  return { flowrate, slowdown: slowdownFor(flowrateAdjusted ?? 0, flowrate ?? 0) };
}
