/*
 * Gathers what talks to the device about thunderstorms: the editable record, the countdown of a
 * storm started by hand, and the single flashes. Starting and stopping share one special function
 * and differ in the minutes and the mode. As the device doesn't report a running storm, the end of
 * the countdown is kept in storage and loaded from there.
 */
import { inject, Injectable } from '@angular/core';
import { commandTo } from '@app/feature/command-to';
import { Countdowns } from '@app/feature/countdowns';
import { perDevice } from '@app/feature/per-device';
import { QuarvStorage } from '@app/services/storage';
import { NotSavedError } from '@core/link/errors';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import { isInteger } from '@core/model/validation-predicates';
import { type Observable, throwError } from 'rxjs';
import { PlannedEffect } from '../code-plan';
import { THUNDERSTORM, THUNDERSTORM_PLAN } from './thunderstorm-codes';

/**
 * Joins the code table with the plan, so that the planned times are handled along with the plain
 * fields.
 */
export const thunderstormOf = (device: QuarvDevice) => new PlannedEffect(device, THUNDERSTORM, THUNDERSTORM_PLAN);

/** Starts and stops thunderstorms by hand. No device tells whether one runs: the phone remembers those that it has started. */
@Injectable({ providedIn: 'root' })
export class RunningThunderstorms {
  private readonly storage = inject(QuarvStorage);

  /**
   * Builds the countdown for a device from its own limits and serial number.
   */
  readonly of = perDevice((device) => {
    const { durationMin, durationMax } = getValidationParas(device).thunderstorm;
    // The minutes choose the mode: 5 sends `repeat`, 0 sends `stop`. The range is checked in
    // `start` and not here, because stopping has to pass 0.
    const send = (minutes: number) =>
      device.invokeSpecialFunction(DEVICE_DEFS.SF_THUNDERSTORM, minutes, 0, 0, minutes ? 'repeat' : 'stop');
    // The serial number keeps the remembered storms of several devices apart.
    const key = `thunderstorm.${device.serialNumber}`;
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
      // Skips the range check on purpose, as 0 is the command itself.
      stop: () => send(0),
      // One that doesn't tell its number would show what another one does.
      memory: device.serialNumber
        ? {
            load: () => this.storage.get<number>(key),
            // An end that is missing or 0 removes the entry, so no finished storm stays behind in
            // storage.
            keep: (end) => (end ? this.storage.set(key, end) : this.storage.remove(key)),
          }
        : undefined,
    });
  });
}

/** The first, the second, or all. */
export type Flash = 1 | 2 | 3;

/**
 * The flash is the value of the command, sent to index 0. What is returned has to be subscribed to
 * by the caller, who also deals with failures.
 */
export const triggerFlash = (device: QuarvDevice, flash: Flash): Observable<true> =>
  commandTo(device, { code: 'THUNDERSTORM_MANUFLASH' }, 0, flash);
