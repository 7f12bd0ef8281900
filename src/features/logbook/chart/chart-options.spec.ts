/*
 * Calls the formatter of the time axis directly and checks when it replaces a day by its year.
 */
import { expect, it } from 'vitest';
import { chartOptions } from './chart-options';

it.each([
  ['a year', 2024, 2025, 'day'],
  ['several years', 2010, 2024, '2024'],
])('names the years below the chart of %s where days alone would look alike', (_, first, last, text) => {
  // 2024 to 2025 is 366 days, below the limit of 730; 2010 to 2024 is far above it.
  const span = { from: Date.UTC(first) / 1000, to: Date.UTC(last) / 1000 };
  const view = { span, width: 390, withAxis: [], colors: [], tick: () => 'day' };
  const { xAxis } = chartOptions([], view) as { xAxis: { axisLabel: { formatter(time: number): string } } };
  const { formatter } = xAxis.axisLabel;
  expect([formatter(Date.UTC(2024, 0)), formatter(Date.UTC(2024, 6))]).toEqual([text, 'day']);
});
