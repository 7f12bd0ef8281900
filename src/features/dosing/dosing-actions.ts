import { commandTo } from '@app/feature/command-to';
import type { HeldCommand } from '@app/feature/held-command';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { Observable } from 'rxjs';

const state = { at: 'dosingPumpStateResourceInfo' } as const;
const STATE = { ...state, code: 'DOSINGPUMP1_STATE' } as const;
const AMOUNT = { ...state, code: 'DOSINGPUMP1_DOSESPECIFICAMOUNT' } as const;
const CALIBRATION = { ...state, code: 'DOSINGPUMP1_CALIBRATION' } as const;

const MANU_ON = 16;
const DIR_REVERSE = 4;

/** Pumps know no smaller part of a mL. */
export const inTenths = (amount: number): number => Math.round(10 * amount) / 10;

/** Doses for as long as somebody holds it: by itself the pump wouldn't stop. */
export const setManuDosing = (device: QuarvDevice, index: number, reverse = false): HeldCommand => ({
  run: commandTo(device, STATE, index, MANU_ON + (reverse ? DIR_REVERSE : 0)),
  every: 500,
  stop: setManuDosingWithSpecificAmount(device, index, 0),
});

/** Doses an amount in mL, below 0 in reverse. With 0 it ends what was begun by hand. */
export const setManuDosingWithSpecificAmount = (device: QuarvDevice, index: number, amount: number): Observable<true> =>
  commandTo(device, AMOUNT, index, Math.round(10 * amount), amount ? 'start' : 'stop');

/** The pump runs for a minute, in which people measure its flow. */
export const setCalibration = (device: QuarvDevice, index: number, on: boolean): Observable<true> =>
  commandTo(device, CALIBRATION, index, on ? 1 : 0, on ? 'start' : 'stop');
