import { defer, of } from 'rxjs';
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

/** How an analyser's outputs are driven by hand. */
export interface Driving {
  /** Where its state is written. */
  readonly code: Parameter;
  /** Milliseconds after which it is written again: by itself the analyser lets go of its outputs. */
  readonly every: number;
  /** It is written too while no output is to run. */
  readonly tellsRest: boolean;
}

/** Drives the outputs whose bits are in the list, as it is by then. Nothing stops them but that their state is no longer written. */
export const drivenOutputs = (
  device: QuarvDevice,
  { code, every, tellsRest }: Driving,
  bits: () => readonly number[],
): HeldCommand => ({
  run: defer(() => {
    const word = bits().reduce((word, bit) => word | bit, 0);
    return word || tellsRest ? commandTo(device, { code }, 0, word) : of(true);
  }),
  every,
});
