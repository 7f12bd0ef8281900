import type { Browser, Page } from '@playwright/test';

/** In milliseconds of the page's own thread, so that other work on the machine doesn't count. Tasks without script are the browser's. */
export async function longestTask(browser: Browser, page: Page, action: () => Promise<void>): Promise<number> {
  await browser.startTracing(page, { categories: ['disabled-by-default-devtools.timeline', 'devtools.timeline'] });
  await action();
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString()) as { traceEvents: TraceEvent[] };
  const main = traceEvents.filter(({ name, args }) => name === 'thread_name' && args?.name === 'CrRendererMain');
  const events = traceEvents.filter(({ pid, tid }) => main.some((thread) => thread.pid === pid && thread.tid === tid));
  const scripts = events.filter(({ name }) => name === 'FunctionCall');
  const runsScript = ({ ts, dur }: TraceEvent) => scripts.some((script) => script.ts >= ts && script.ts < ts + dur);
  const tasks = events.filter((event) => event.name === 'RunTask' && runsScript(event));
  return Math.max(...tasks.map(({ tdur }) => tdur / 1000));
}

/** Times in microseconds: by the clock, and those of the thread alone. */
interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  ts: number;
  dur: number;
  tdur: number;
  args?: { name?: string };
}
