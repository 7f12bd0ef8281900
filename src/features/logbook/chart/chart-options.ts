import type { CustomSeriesRenderItemAPI, CustomSeriesRenderItemParams } from 'echarts';
import type { EChartsCoreOption } from 'echarts/core';
import { chartLine } from '@app/widgets/chart-look';
import type { Period } from '@core/model/logbook-readings';
import { typeOf } from '../logbook-model';
import { type LogbookSeries, placesToDraw } from '../logbook-series';
import { markOf } from './marks';

export interface ChartView {
  /** By the tank's wall clock. */
  readonly span: Period;
  /** Pixels. */
  readonly width: number;
  /** The places of the series that have an axis: the first one's is on the left. */
  readonly withAxis: readonly number[];
  readonly highlighted?: number;
  /** Of each series. */
  readonly colors: readonly string[];
  /** Of a time in milliseconds, below the axis. */
  readonly tick: (time: number) => string;
}

/** Marks that stand closer would hide each other. */
const ROOM = 12;

/** Seconds from which on a day without its year could be any. */
const TWO_YEARS = 2 * 365 * 86_400;

/** At the beginning of a year stands that alone. */
function withYear(time: number, tick: ChartView['tick']): string {
  const [year, day] = [new Date(time).toISOString().slice(0, 4), new Date(time).toISOString().slice(5)];
  return day.startsWith('01-01T00:00') ? year : tick(time);
}

/** What the charts library draws of the entries in a span of time: of each column of pixels no more than people can see. */
export function chartOptions(series: readonly LogbookSeries[], view: ChartView): EChartsCoreOption {
  const { from, to } = view.span;
  const formatter = to - from < TWO_YEARS ? view.tick : (time: number) => withYear(time, view.tick);
  return {
    animation: false,
    legend: { show: false },
    tooltip: { show: false },
    // Half of the last time stands behind the end of the axis.
    grid: { left: 8, right: 28, top: 12, bottom: 4 },
    xAxis: {
      min: from * 1000,
      max: to * 1000,
      splitNumber: Math.max(2, Math.round(view.width / 70)),
      axisLabel: { formatter },
    },
    yAxis: series.length ? series.map((one, i) => axisOf(one, i, view)) : { show: false },
    series: series.map((one, i) => drawn(one, i, view)),
  };
}

function axisOf(series: LogbookSeries, index: number, { withAxis, colors }: ChartView): object {
  const { Value, ChartType } = typeOf(series.category).ChartOptions;
  const isLeft = withAxis[0] === index;
  const isShown = Value === undefined && withAxis.includes(index);
  const limits = Value !== undefined ? { min: 0, max: 4 } : ChartType === 'variwide' ? { min: 0 } : {};
  return {
    type: 'value',
    show: isShown,
    position: isLeft ? 'left' : 'right',
    scale: ChartType !== 'variwide',
    // Doses stand below the lines.
    boundaryGap: ChartType === 'variwide' ? [0, '150%'] : ['10%', '5%'],
    splitNumber: 4,
    splitLine: { show: isLeft },
    axisLabel: withAxis.length > 1 ? { color: colors[index] } : {},
    ...limits,
  };
}

function drawn(series: LogbookSeries, index: number, { span, width, highlighted, colors }: ChartView): object {
  const { category, times, values, durations } = series;
  const { ChartType, ShowIcon } = typeOf(category).ChartOptions;
  const places = placesToDraw(series, span, width);
  const color = colors[index]!;
  const isHighlighted = highlighted === index;
  const common = { id: `${category.SourceID}`, yAxisIndex: index, color, z: isHighlighted ? 5 : 3, silent: true };
  if (durations) {
    const data = places.map((place) => [times[place]! * 1000, values[place], durations[place]! * 1000]);
    return { ...common, z: 2, type: 'custom', renderItem: doseOf(color), clip: true, data };
  }
  const data = places.map((place) => [times[place]! * 1000, values[place]]);
  const mark = ShowIcon ? { symbol: markOf(category, color), symbolSize: 20 } : { symbol: 'circle', symbolSize: 6 };
  if (ChartType === 'scatter') return { ...common, ...mark, type: 'scatter', data };
  const hasRoom = width / places.length >= ROOM;
  // Of a line that goes up and down in each column of pixels, dashes would leave nothing but dots.
  const { lineStyle, ...line } = chartLine(places.length < width / 2 ? index : 0) as { lineStyle: object };
  return {
    ...line,
    ...common,
    ...mark,
    showSymbol: places.length < 2 || hasRoom,
    showAllSymbol: true,
    lineStyle: { ...lineStyle, width: isHighlighted ? 4 : 2 },
    data,
  };
}

/** A dose ends at its time, and is as wide as it took. */
const doseOf =
  (fill: string) =>
  (_: CustomSeriesRenderItemParams, { coord, value }: CustomSeriesRenderItemAPI) => {
    const [time, amount, duration] = [value(0), value(1), value(2)].map(Number) as [number, number, number];
    const [end, top] = coord([time, amount]) as [number, number];
    const [start, bottom] = coord([time - duration, 0]) as [number, number];
    const width = Math.max(2, end - start);
    return {
      type: 'rect',
      shape: { x: end - width, y: top, width, height: bottom - top },
      style: { fill, opacity: 0.6 },
    };
  };
