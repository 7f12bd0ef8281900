import type { CodeDataPair } from '@core/link/code-data-pair';
import type { End, Request } from '@core/link/request';
import type { Family } from '@core/model/family';

declare global {
  /** Set to true in the browser's console, it lists there what is read from devices and written to them. */
  var traceDevices: boolean | undefined;
}

/** Prints what became of a request, as "write TIMER1_PROPS of 3 = 128: taken". */
export async function traceDevice(family: Family, { code, busDevice, kind, write }: Request, end: End): Promise<void> {
  if (!globalThis.traceDevices) return;
  const { describeValue } = await import('@core/model/codes/name-of-code');
  const { data, stringData, bytesData }: CodeDataPair = typeof end === 'object' ? end : { ...write };
  const value = describeValue(family, code, { number: data, text: stringData, bytes: bytesData }[kind]);
  const place = busDevice === undefined ? '' : `bus device ${busDevice}, `;
  console.info(`${write ? 'write' : 'read'} ${place}${value}${typeof end === 'string' ? `: ${end}` : ''}`);
}
