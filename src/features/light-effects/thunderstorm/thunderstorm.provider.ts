import { commandTo } from '@app/feature/command-to';
import { Countdowns } from '@app/feature/countdowns';
import { perDevice } from '@app/feature/per-device';
import { NotSavedError } from '@core/link/errors';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import { isInteger } from '@core/model/validation-predicates';
import { type Observable, throwError } from 'rxjs';
import { PlannedEffect } from '../code-plan';
import { THUNDERSTORM, THUNDERSTORM_PLAN } from './thunderstorm-codes';

export const thunderstormOf = (device: QuarvDevice) => new PlannedEffect(device, THUNDERSTORM, THUNDERSTORM_PLAN);

/** Starts and stops a thunderstorm by hand. No device tells whether one runs: the app knows of those that it has started. */
export const runningThunderstormOf = perDevice((device) => {
  const { durationMin, durationMax } = getValidationParas(device).thunderstorm;
  const send = (minutes: number) =>
    device.invokeSpecialFunction(DEVICE_DEFS.SF_THUNDERSTORM, minutes, 0, 0, minutes ? 'repeat' : 'stop');
  return new Countdowns(device, {
    name: 'thunderstorm',
    unit: 'seconds',
    texts: {
      start: { loading: 'THUNDERSTORM.MANU_LOADING_START', failed: 'THUNDERSTORM.ALERT_MANU_FAILED.MESSAGE_START' },
      stop: { loading: 'THUNDERSTORM.MANU_LOADING_STOP', failed: 'THUNDERSTORM.ALERT_MANU_FAILED.MESSAGE_STOP' },
    },
    // No minutes would be the command to stop.
    start: (_, minutes = 0) =>
      isInteger(minutes) && minutes >= durationMin && minutes <= durationMax
        ? send(minutes)
        : throwError(() => new NotSavedError()),
    stop: () => send(0),
  });
});

/** The first, the second, or all. */
export type Flash = 1 | 2 | 3;

export const triggerFlash = (device: QuarvDevice, flash: Flash): Observable<true> =>
  commandTo(device, { code: 'THUNDERSTORM_MANUFLASH' }, 0, flash);
