import type { HeldCommand } from '@app/feature/held-command';
import { NotSavedError } from '@core/link/errors';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import { Family } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import { defer, throwError } from 'rxjs';

// What a lamp shows for as long as somebody tries it out. Each renewal brings the values as they are by then.

const RENEWAL = 500;
const TEST = 0x8000;

/** Lets the moonlight shine in a colour, given as the device's word. */
export function moonColorTest(device: QuarvDevice, word: () => number): HeldCommand {
  const code = codeOfParameter(device.family, device.family === Family.KQ8 ? 'TESTMOONCOLOR' : 'MOON_TESTCOLOR');
  if (code < 0) return { run: throwError(() => new NotSavedError()), every: RENEWAL };
  return {
    run: defer(() => device.command(code, TEST | word(), 'repeat')),
    every: RENEWAL,
    stop: device.command(code, 0, 'stop'),
  };
}
