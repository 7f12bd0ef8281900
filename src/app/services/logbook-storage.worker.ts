import { buffersOf, type Readings } from '@core/model/logbook-readings';
import { Records } from '@platform/records';
import type { StorageCall } from './logbook-storage';
import { StoredReadings, warn } from './stored-readings';

const page = globalThis as unknown as Worker;
/** Takes one change of a source after the other. */
const stored = new StoredReadings(new Records());

page.onmessage = async ({ data: call, ports }: MessageEvent<StorageCall>) => {
  const [method, ...values] = call;
  const work = stored[method] as (...values: unknown[]) => Promise<Readings>;
  const readings = await work.apply(stored, values).catch(warn);
  ports[0]!.postMessage(readings, readings ? buffersOf(readings) : []);
};
