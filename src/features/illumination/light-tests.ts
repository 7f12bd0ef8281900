import type { HeldCommand } from '@app/feature/held-command';
import type { CodeSelect } from '@core/link/code-data-pair';
import { scaleValue } from '@core/link/scale-value';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import { Family } from '@core/model/family';
import { PRODUCT_IDS } from '@core/model/product-ids';
import type { QuarvDevice } from '@core/model/quarv-device';
import { defer, of, switchMap, tap } from 'rxjs';

// What a lamp shows for as long as somebody tries it out. Each renewal brings the values as they are by then.

const RENEWAL = 500;
/** Milliseconds: a slow device takes seconds for each answer, and too much light for so long does no harm. */
const LONGEST_SILENCE = 10_000;
const TEST = 0x8000;

/** Lets the moonlight shine in a colour, given as the device's word. */
export function moonColorTest(device: QuarvDevice, word: () => number): HeldCommand {
  const code = codeOfParameter(device.family, device.family === Family.KQ8 ? 'TESTMOONCOLOR' : 'MOON_TESTCOLOR');
  return {
    run: defer(() => device.command(code, TEST | word(), 'repeat')),
    every: RENEWAL,
    longestSilence: LONGEST_SILENCE,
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
export const manualIllumination = (device: QuarvDevice, levels: () => readonly Level[]): HeldCommand =>
  inMode(device, PRODUCT_IDS.OPMODE_MANUILLUMINATION, () => ({
    code: codeOfParameter(device.family, 'ILLUMINATIONALL_ACTPROMILLE'),
    bytesData: bytesOf(levels(), device.illuminationCount),
  }));

/** Lets the lamps shine as their day has it at another time, in minutes after midnight. Without one they stay as they are. */
export function dayTest(device: QuarvDevice, time: () => number | undefined): HeldCommand {
  const code = codeOfParameter(device.family, 'LIGHTSCENETESTTIME');
  const test = inMode(device, PRODUCT_IDS.OPMODE_LIGHTSCENETEST, () => ({ code, data: time() }));
  return { ...test, run: defer(() => (time() === undefined ? of(true) : test.run)) };
}

/** Keeps the device in a mode, and tells it what to show there whenever that changes. */
function inMode(device: QuarvDevice, mode: number, content: () => CodeSelect): HeldCommand {
  const code = codeOfParameter(device.family, 'OPMODE');
  /** What the device was told last. */
  let shown = '';
  return {
    run: defer(() => {
      const select = content();
      const text = JSON.stringify(select);
      return device.command(code, mode, 'repeat').pipe(
        switchMap(() => (text === shown ? of(true) : device.save([select]))),
        tap(() => (shown = text)),
      );
    }),
    every: RENEWAL,
    longestSilence: LONGEST_SILENCE,
    stop: defer(() => {
      shown = '';
      return device.command(code, PRODUCT_IDS.OPMODE_NORMAL, 'stop');
    }),
  };
}

/** Two for each channel, the lower one first: its brightness per mille. */
const bytesOf = (levels: readonly Level[], count: number): number[] =>
  Array.from({ length: count }, (_, channel) => {
    const permille = scaleValue(levels.find(({ index }) => index === channel)?.brightness ?? 0, 1);
    return [permille & 255, permille >> 8];
  }).flat();
