/*
 * Draws series over a span of time and translates pointer positions back into times and entries.
 * The options are derived from the inputs and the measured width, so the chart follows whichever
 * of them changes. The component registers itself with `followFinger`; a press starts either a tap
 * or a drag, and the first real movement decides for the drag. A drag never changes the span here:
 * it emits seconds, and the parent has to pass in a new span. The texts beside the pointer live in
 * `pointed`, apart from the options.
 */
import { Component, computed, DestroyRef, ElementRef, inject, input, output, signal, viewChild } from '@angular/core';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { Chart } from '@app/widgets/chart';
import { chartTexts } from '@app/widgets/chart-texts';
import { Drag, followFinger, type Pixel, type Touched } from '@app/widgets/finger';
import { type Period, placeOf } from '@core/model/logbook-readings';
import type { ListedEvent } from '../logbook-model';
import type { LogbookSeries } from '../logbook-series';
import { chartOptions } from './chart-options';
import { PointTexts } from './point-texts';

/** How far a finger may be away from what it means, in pixels. */
const NEAR = 24;
const SLACK = 8;

/** Draws entries in a span of time. A finger moves it through time, and opens what it taps. */
@Component({
  selector: 'app-logbook-plot',
  imports: [Chart, LocaleDateFormatPipe],
  template: `
    <app-chart [label]="label()" [options]="options()" />
    @if (pointed(); as pointed) {
      <div class="line" [style.left.px]="pointed.x"></div>
      <div class="texts" [class.before]="pointed.x > width() / 2" [style.--x]="pointed.x + 'px'">
        <time>{{ pointed.time | localeDateFormat: 'lll' }}</time>
        @for (point of pointed.points; track $index) {
          <div>
            <span class="dot" [style.background-color]="point.color"></span>{{ point.name }}
            <strong>{{ point.text }}</strong>
            @for (line of point.more; track $index) {
              <small>{{ line }}</small>
            }
          </div>
        }
      </div>
    }
  `,
  styleUrl: './logbook-plot.css',
  host: { '(pointermove)': 'hover($event)', '(pointerleave)': 'leave($event)' },
})
export class LogbookPlot implements Touched {
  readonly series = input.required<readonly LogbookSeries[]>();
  /** By the tank's wall clock. */
  readonly span = input.required<Period>();
  readonly label = input.required<string>();
  /**
   * One colour for each series, found by the same index.
   */
  readonly colors = input.required<readonly string[]>();
  /** The places of the series with an axis, and the one that stands out. */
  readonly withAxis = input<readonly number[]>([]);
  readonly highlighted = input<number>();
  /** By how many seconds the span is to move on. */
  readonly moved = output<number>();
  readonly tapped = output<ListedEvent>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly chart = viewChild.required(Chart);
  /**
   * Injects in its own fields, so it has to be made while this component is being constructed.
   */
  private readonly texts = new PointTexts();
  private readonly tick = chartTexts().tick;
  /**
   * An element without a layout has a width of 0; 390 stands in, because drags and reaches are
   * divided by the width.
   */
  protected readonly width = signal(this.host.clientWidth || 390);
  protected readonly pointed = signal<ReturnType<typeof this.pointsAt>>(undefined);
  private start: Pixel = { x: 0, y: 0 };
  private drag?: Drag;
  /**
   * Pixels of the current drag that are already emitted, so that each move reports only what has
   * been added since the last one.
   */
  private dragged = 0;
  private isTap = false;

  /**
   * Doesn't read `pointed`, so moving a mouse across the chart doesn't build the options again.
   */
  protected readonly options = computed(() =>
    chartOptions(this.series(), {
      span: this.span(),
      width: this.width(),
      withAxis: this.withAxis(),
      highlighted: this.highlighted(),
      colors: this.colors(),
      tick: this.tick,
    }),
  );

  constructor() {
    followFinger(this);
    const resized = new ResizeObserver(() => this.width.set(this.host.clientWidth || 390));
    resized.observe(this.host);
    // Without this the observer would go on setting the width of a component that is gone.
    inject(DestroyRef).onDestroy(() => resized.disconnect());
  }

  press(at: Pixel, isMouse: boolean): boolean {
    this.start = at;
    this.drag = new Drag(at, SLACK);
    this.dragged = 0;
    this.isTap = true;
    // A finger has no hover before it presses, so its texts are shown now; a mouse has them from
    // `hover`.
    if (!isMouse) this.pointed.set(this.pointsAt(at));
    return isMouse;
  }

  move(at: Pixel): void {
    // As long as the drag reports no way, the press still counts as a tap.
    const way = this.drag?.to(at);
    if (!way) return;
    this.isTap = false;
    // The entries are about to shift under the finger, so texts for the old place would be wrong.
    this.pointed.set(undefined);
    const { from, to } = this.span();
    // Pulling to the left leads to later times. With a width of 390 and a span of 1000 seconds, a
    // way of -39 emits 100; going on to -78 emits another 100, not 200.
    this.moved.emit(((this.dragged - way.x) / this.width()) * (to - from));
    this.dragged = way.x;
  }

  lift(): void {
    this.drag = undefined;
    // Looks where the press began, not where it ended. If no entry is there, the texts from the
    // press stay.
    const event = this.isTap && this.eventAt(this.start);
    if (!event) return;
    this.pointed.set(undefined);
    this.tapped.emit(event);
  }

  cancel(): void {
    this.drag = undefined;
    this.pointed.set(undefined);
  }

  /** A mouse shows what lies below it without a press. */
  protected hover({ pointerType, buttons, offsetX: x, offsetY: y }: PointerEvent): void {
    // While a button is held the pointer may be dragging, and texts set here would undo the
    // clearing in `move`.
    if (pointerType === 'mouse' && !buttons) this.pointed.set(this.pointsAt({ x, y }));
  }

  /** What a finger has asked for stays to be read when it is lifted. */
  protected leave({ pointerType }: PointerEvent): void {
    if (pointerType === 'mouse') this.pointed.set(undefined);
  }

  /** Of each series the entry that is next to a time, if it is near. */
  private pointsAt({ x }: Pixel) {
    const time = this.timeAt(x);
    if (time === undefined) return undefined;
    // Half of NEAR, 12 pixels, as seconds: at a width of 360 and a span of 3600 seconds that is
    // 120.
    const reach = (NEAR / 2 / this.width()) * (this.span().to - this.span().from);
    const points = this.series().flatMap((series, at) => {
      const next = placeOf(series.times, time);
      // The infinities let the only neighbour win at either end. In an empty series no place has a
      // time, so the distance stays infinite and nothing is near.
      const [before = -Infinity, after = Infinity] = [series.times[next - 1], series.times[next]];
      const place = time - before < after - time ? next - 1 : next;
      const isNear = Math.abs((series.times[place] ?? Infinity) - time) <= reach;
      return isNear
        ? [{ ...this.texts.of(series, place), color: this.colors()[at], time: series.event(place).time_ISO8601 }]
        : [];
    });
    // The heading takes the time of the first series with a near entry; those of the others may
    // differ a little.
    return points.length ? { x, time: points[0]!.time, points } : undefined;
  }

  private eventAt({ x, y }: Pixel): ListedEvent | undefined {
    const [from, to] = [this.timeAt(x - NEAR), this.timeAt(x + NEAR)];
    if (from === undefined || to === undefined) return undefined;
    // Distances are compared as squares, which spares the roots. Starting at 24 squared, 576,
    // leaves out whatever isn't closer than 24 pixels.
    let [nearest, found]: [number, ListedEvent | undefined] = [NEAR ** 2, undefined];
    this.series().forEach((series, axis) => {
      // The index of a series is also that of its value axis, so the options must keep the axes in
      // the order of the series.
      const toPixel = this.pixels(axis);
      for (
        let place = placeOf(series.times, from);
        place < series.times.length && series.times[place]! <= to;
        place++
      ) {
        const pixel = toPixel(series.times[place]!, series.values[place]!);
        // A dose reaches down to the axis.
        const down = series.durations ? Math.max(0, pixel.y - y) : pixel.y - y;
        // An entry 15 pixels aside and 10 above gives 325 and is found; 20 and 15 give 625 and are
        // not.
        const distance = (pixel.x - x) ** 2 + down ** 2;
        if (distance >= nearest) continue;
        nearest = distance;
        found = { event: series.event(place), category: series.category };
      }
    });
    return found;
  }

  private timeAt(x: number): number | undefined {
    // The chart counts in milliseconds, the series in seconds. There is no time until the chart
    // exists.
    const time = this.chart().chart()?.convertFromPixel({ xAxisIndex: 0 }, x);
    return typeof time === 'number' ? time / 1000 : undefined;
  }

  /** Both axes are even, so that two places tell all others: asking the library for each would take too long. */
  private pixels(yAxisIndex: number): (time: number, value: number) => Pixel {
    const { from, to } = this.span();
    const place = (time: number, value: number) =>
      this.chart()
        .chart()!
        .convertToPixel({ xAxisIndex: 0, yAxisIndex }, [time * 1000, value]) as [number, number];
    // Measures the corners for value 0 and value 1. If these lie at heights 200 and 180, a value
    // of 3 is at 200 + 3 * (180 - 200) = 140.
    const [[left, zero], [right, one]] = [place(from, 0), place(to, 1)];
    return (time, value) => ({
      x: left + ((time - from) / (to - from)) * (right - left),
      y: zero + value * (one - zero),
    });
  }
}
