import { lightbarColorsCount } from '@core/model/device-abilities';
import { getLightbarColorNameKeyFromColorCode } from '@core/model/light-colors';
import type { QuarvDevice } from '@core/model/quarv-device';
import { LIGHTBAR_TYPE } from './lightbar-codes';

/** One colour of a lightbar, or one output of a splitter. */
export interface LightbarChannel {
  /** Its place among the assignments and factors. */
  readonly index: number;
  /** The key of a colour's name. */
  readonly color?: string;
  /** Counted from 1, as printed on it. */
  readonly splitter?: readonly [output: number, channel: number];
}

const colors = (count: number): LightbarChannel[] =>
  Array.from({ length: count }, (_, index) => ({ index, color: getLightbarColorNameKeyFromColorCode(index) }));

/** Each output has eight places, of which the last one isn't used. */
const splitterOutputs = [1, 2].flatMap((output) =>
  Array.from({ length: 7 }, (_, i): LightbarChannel => ({ index: 8 * (output - 1) + i, splitter: [output, i + 1] })),
);

/** What can be assigned with a type of lightbar. */
export function channelsOf(device: QuarvDevice, type: number | null): readonly LightbarChannel[] {
  switch (type) {
    case null:
    case LIGHTBAR_TYPE.LIGHTBAR1AND2:
      return colors(10);
    case LIGHTBAR_TYPE.CORVANE:
      return splitterOutputs;
    case LIGHTBAR_TYPE.LIGHTBAR3:
      return colors(lightbarColorsCount(device));
    default:
      return [];
  }
}
