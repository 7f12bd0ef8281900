import type { Browser, Page } from '@playwright/test';

/** How much slower a phone is than this machine. */
const SLOWER = 4;

/**
 * How many milliseconds a slow phone works for an action: in its longest script task, and in all that the page does meanwhile.
 * Reckoned from the time of the page's own thread, so that other work on this machine doesn't count; the browser's own slowing
 * down would multiply it.
 */
export async function threadTimes(
  browser: Browser,
  page: Page,
  action: () => Promise<unknown>,
): Promise<{ longest: number; all: number }> {
  await browser.startTracing(page, { categories: ['disabled-by-default-devtools.timeline', 'devtools.timeline'] });
  await action();
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString()) as { traceEvents: TraceEvent[] };
  const main = traceEvents.filter(({ name, args }) => name === 'thread_name' && args?.name === 'CrRendererMain');
  const events = traceEvents.filter(({ pid, tid }) => main.some((thread) => thread.pid === pid && thread.tid === tid));
  const scripts = events.filter(({ name }) => name === 'FunctionCall');
  const runsScript = ({ ts, dur }: TraceEvent) => scripts.some((script) => script.ts >= ts && script.ts < ts + dur);
  const tasks = events.filter(({ name }) => name === 'RunTask');
  const slowed = ({ tdur = 0 }: TraceEvent) => (SLOWER * tdur) / 1000;
  return {
    // Tasks without script are the browser's.
    longest: Math.max(...tasks.filter(runsScript).map(slowed)),
    all: tasks.map(slowed).reduce((sum, time) => sum + time, 0),
  };
}

/** Times in microseconds: by the clock, and those of the thread alone. */
interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  ts: number;
  dur: number;
  /** Missing where the recording has begun or ended within. */
  tdur?: number;
  args?: { name?: string };
}
