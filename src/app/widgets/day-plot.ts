import type { DayAxis } from './day-axis';
import { type CurveEntry, lineOf, piecesOf, type Place } from './day-curve';
import type { Pixel } from './finger';

/** The edges of the screen are the phone's own: a swipe from there goes back, or opens the menu. */
const MARGIN = { left: 44, right: 32 };
/** Of a letter, in parts of its size. */
const WIDTH = 0.6;

export interface PlotSize {
  readonly width: number;
  readonly height: number;
  /** Of the letters. */
  readonly letter: number;
}

/** Where things lie within a day chart, in pixels. */
export class DayPlot {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;

  /** Of the longest text below the plot. */
  private readonly textWidth: number;

  constructor(
    readonly axis: DayAxis,
    { width, height, letter }: PlotSize,
  ) {
    this.textWidth = Math.max(...axis.ticks.map(({ text }) => text.length)) * WIDTH * letter;
    this.left = Math.max(MARGIN.left, 3.5 * letter);
    this.top = letter;
    this.right = Math.max(this.left + 1, width - Math.max(MARGIN.right, this.textWidth / 2));
    this.bottom = Math.max(this.top + 1, height - 2 * letter);
  }

  pixel({ at, value }: Place): Pixel {
    const { from, length } = this.axis;
    const height = Math.min(Math.max(value / 100, 0), 1);
    return {
      x: this.left + ((at - from) / length) * (this.right - this.left),
      y: this.bottom - height * (this.bottom - this.top),
    };
  }

  /** How far a way on the screen leads on the axes. */
  distance({ x, y }: Pixel): Place {
    return {
      at: (x / (this.right - this.left)) * this.axis.length,
      value: -(y / (this.bottom - this.top)) * 100,
    };
  }

  /** Nothing outside the axes. */
  placeAt({ x, y }: Pixel): Place | undefined {
    const { left, right, top, bottom } = this;
    if (x < left || x > right || y < top || y > bottom) return undefined;
    const { at, value } = this.distance({ x: x - left, y: y - bottom });
    return { at: Math.min(Math.round(at), this.axis.length - 1), value: Math.round(value) };
  }

  /** As many of the ticks as there is room for their texts. */
  ticks(): { x: number; text: string }[] {
    const { ticks } = this.axis;
    const room = (this.right - this.left) / ticks.length;
    const every = [1, 2, 3, 4, 6].find((step) => room * step >= 1.3 * this.textWidth) ?? 12;
    return ticks.filter((_, i) => i % every === 0).map(({ at, text }) => ({ x: this.pixel({ at, value: 0 }).x, text }));
  }

  /** What is drawn of a curve: its line, with the colours along it where its points have their own, and its blocks. */
  shape(entries: readonly CurveEntry[]) {
    const { from, length, isRound } = this.axis;
    const points = isRound ? lineOf(entries, length) : entries;
    const pixels = points.map((point) => this.pixel(point));
    const line = pixels.length ? `M${pixels.map(({ x, y }) => `${x} ${y}`).join('L')}` : '';
    const blocks = entries
      .filter(({ until }) => until !== undefined)
      .map((block) => ({ colour: block.colour, path: this.block(block) }));
    const stops = points.flatMap(({ at, colour }) => (colour ? [{ offset: (at - from) / length, colour }] : []));
    return { line, area: line && `${line}V${this.bottom}H${pixels[0]!.x}`, blocks, stops };
  }

  private block(block: CurveEntry): string {
    return piecesOf(block, this.axis.length)
      .map(([from, to]) => {
        const [start, end] = [this.pixel({ at: from, value: block.value }), this.pixel({ at: to, value: 0 })];
        return `M${start.x} ${end.y}V${start.y}H${end.x}V${end.y}`;
      })
      .join('');
  }
}
