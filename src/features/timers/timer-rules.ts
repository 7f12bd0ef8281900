import { schema } from '@angular/forms/signals';
import { runDaysRules } from '@app/feature/run-days-rows';
import { deviceText, editableIf, limitsOf, shownIf, wholeNumber, within } from '@app/forms';
import { isDosingPump, isLargeController } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import type { ValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import { TIMER_SWITCHMODE as MODE, type TimerPara } from './timer-model';

/** What the device knows of its timers. */
export interface Offered {
  modes: readonly MODE[];
  dosing: boolean;
  description: boolean;
}

export function offeredBy(device: QuarvDevice): Offered {
  const isPump = isDosingPump(device);
  const dosing = isLargeController(device);
  return {
    modes: [
      MODE.NORMAL,
      ...(isPump ? [] : [MODE.SHORT]),
      ...(dosing ? [MODE.AUTODOSING, MODE.MANUDOSING] : []),
      MODE.STARTEVENT,
      ...(isPump ? [] : [MODE.CYCLIC]),
      ...(supports(device, 'timer', 'feederModeMinFirmware') ? [MODE.FEEDER] : []),
    ],
    dosing,
    description: isPump || dosing,
  };
}

type Limits = ValidationParas['timer'];

/** On which days the timer runs. */
export const planRules = (limits: Limits) => schema<TimerPara>((row) => runDaysRules(row, limits));

/** What the timer does, and what the device must know of the pump to dose by it. */
export const modeRules = (limits: Limits, offered: Offered) =>
  schema<TimerPara>((row) => {
    const automatic = [row.dosingsPerDay, row.RatePerDosing];
    deviceText(row.description, () => limits.descriptionMaxLength);
    within(row.Flowrate, () => ({ ...limitsOf(limits, 'flowrate'), step: 0.1 }));
    within(row.dosingsPerDay, () => limitsOf(limits, 'dosingsPerDay'));
    wholeNumber(row.dosingsPerDay);
    within(row.RatePerDosing, () => ({ ...limitsOf(limits, 'ratePerDosingAuto'), step: 0.1 }));
    shownIf(row, () => offered.description, [row.description]);
    shownIf(row, () => offered.dosing, [row.Flowrate, ...automatic]);
    editableIf(row, ({ switchMode }) => switchMode === MODE.AUTODOSING, automatic);
    editableIf(row, ({ switchMode }) => [MODE.AUTODOSING, MODE.MANUDOSING].includes(switchMode), [row.Flowrate]);
  });
