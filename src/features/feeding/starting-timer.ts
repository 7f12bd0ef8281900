import { DEVICE_DEFS } from '@core/model/codes/device-defs';

// Feed pauses and feeders name the timer that starts them in the same bits of their words. Counted from 0; -1 stands for none.

export const timerOf = (word: number): number =>
  word & DEVICE_DEFS.FEEDER_ACTIVATEDBYTIMER ? (word & DEVICE_DEFS.FEEDER_TIMERMASK) >> 8 : -1;

export const bitsOfTimer = (timer: number): number =>
  timer < 0 ? 0 : DEVICE_DEFS.FEEDER_ACTIVATEDBYTIMER | (timer << 8);
