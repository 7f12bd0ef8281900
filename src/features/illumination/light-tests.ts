import type { HeldCommand } from '@app/feature/held-command';
import { ScaleValue } from '@core/link/scale-value';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import { Family } from '@core/model/family';
import { PRODUCT_IDS } from '@core/model/product-ids';
import type { QuarvDevice } from '@core/model/quarv-device';
import { defer, of, switchMap, tap } from 'rxjs';

// What a lamp shows for as long as somebody tries it out. Each renewal brings the values as they are by then.

const RENEWAL = 500;
const TEST = 0x8000;

/** Lets the moonlight shine in a colour, given as the device's word. */
export function moonColorTest(device: QuarvDevice, word: () => number): HeldCommand {
  const code = codeOfParameter(device.family, device.family === Family.KQ8 ? 'TESTMOONCOLOR' : 'MOON_TESTCOLOR');
  return {
    run: defer(() => device.command(code, TEST | word(), 'repeat')),
    every: RENEWAL,
    stop: device.command(code, 0, 'stop'),
  };
}

/** How bright a channel is to be. */
export interface Level {
  readonly index: number;
  /** Percent. */
  readonly brightness: number;
}

/** Lets all channels shine exactly so; those that aren't named go dark. */
export function manualIllumination(device: QuarvDevice, levels: () => readonly Level[]): HeldCommand {
  const [mode, all] = (['OPMODE', 'ILLUMINATIONALL_ACTPROMILLE'] as const).map((code) =>
    codeOfParameter(device.family, code),
  ) as [number, number];
  /** What the device was told last. */
  let shown = '';
  return {
    run: defer(() => {
      const bytesData = bytesOf(levels(), device.m_IlluminationCount);
      const isNew = `${bytesData}` !== shown;
      return device.command(mode, PRODUCT_IDS.OPMODE_MANUILLUMINATION, 'repeat').pipe(
        switchMap(() => (isNew ? device.save([{ code: all, bytesData }]) : of(true))),
        tap(() => (shown = `${bytesData}`)),
      );
    }),
    every: RENEWAL,
    stop: defer(() => {
      shown = '';
      return device.command(mode, PRODUCT_IDS.OPMODE_NORMAL, 'stop');
    }),
  };
}

/** Two for each channel, the lower one first: its brightness per mille. */
const bytesOf = (levels: readonly Level[], count: number): number[] =>
  Array.from({ length: count }, (_, channel) => {
    const permille = ScaleValue(levels.find(({ index }) => index === channel)?.brightness ?? 0, 1);
    return [permille & 255, permille >> 8];
  }).flat();
