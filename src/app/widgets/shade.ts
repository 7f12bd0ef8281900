import { RGBColor } from '@core/model/rgb-color';

/** A colour by what people change about it: where in the rainbow it lies, in degrees; how strong and how bright, in percent. */
export interface Shade {
  readonly hue: number;
  readonly saturation: number;
  readonly brightness: number;
}

/** "#" and six digits. */
export function hexOf({ hue, saturation, brightness }: Shade): string {
  const channel = (shift: number) => {
    const turn = (shift + hue / 60) % 6;
    return 2.55 * brightness * (1 - (saturation / 100) * Math.max(0, Math.min(turn, 4 - turn, 1)));
  };
  return new RGBColor([channel(5), channel(3), channel(1)]).toHex();
}

/** Grey has no hue and black no saturation either: there they stay what they were. */
export function shadeOf({ Red, Green, Blue }: RGBColor, before?: Shade): Shade {
  const highest = Math.max(Red, Green, Blue);
  const range = highest - Math.min(Red, Green, Blue);
  const turn =
    highest === Red ? (Green - Blue) / range : highest === Green ? (Blue - Red) / range + 2 : (Red - Green) / range + 4;
  return {
    hue: range ? (turn * 60 + 360) % 360 : (before?.hue ?? 0),
    saturation: highest ? (range / highest) * 100 : (before?.saturation ?? 0),
    brightness: highest / 2.55,
  };
}

/** From "#fff", "#ffffff" or "rgb(255,255,255)"; nothing from any other text. */
export function readColor(text: string): RGBColor | undefined {
  const channels = /^rgb\((\d+),\s*(\d+),\s*(\d+)\)$/.exec(text)?.slice(1).map(Number);
  const color = new RGBColor(channels ?? text);
  return color.Alpha ? color : undefined;
}
