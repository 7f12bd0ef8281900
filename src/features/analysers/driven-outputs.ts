import { defer } from 'rxjs';
import { commandTo } from '@app/feature/command-to';
import type { HeldCommand } from '@app/feature/held-command';
import type { Parameter } from '@core/model/codes/parameter';
import type { QuarvDevice } from '@core/model/quarv-device';

/** An output of an analyser that can be driven by hand. */
export interface Output {
  /** A text's key. */
  readonly text: string;
  /** Its bit in the analyser's state. */
  readonly bit: number;
}

/**
 * Drives the outputs whose bits are in the list, as it is by then. Nothing stops them: the analyser lets go by itself once its state
 * is no longer written, every so many milliseconds.
 */
export const drivenOutputs = (
  device: QuarvDevice,
  state: Parameter,
  every: number,
  bits: () => readonly number[],
): HeldCommand => ({
  run: defer(() =>
    commandTo(
      device,
      { code: state },
      0,
      bits().reduce((word, bit) => word | bit, 0),
    ),
  ),
  every,
});
