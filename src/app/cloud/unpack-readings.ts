import { type Readings, readingsOf } from '@core/model/logbook-readings';
import { decompressFromEncodedURIComponent } from 'lz-string';

/** Characters of an answer that is unpacked before anybody notices. */
const SMALL = 20_000;

/** Entries as the cloud sends them: compressed JSON. */
export function readingsIn(data: string): Readings {
  return readingsOf(JSON.parse(decompressFromEncodedURIComponent(data)));
}

/** Unpacks months of readings beside the page, which would else stand still for half a second. */
export async function unpackReadings(data: string): Promise<Readings> {
  if (data.length < SMALL || typeof Worker === 'undefined') return readingsIn(data);
  const worker = new Worker(new URL('./readings.worker', import.meta.url), { type: 'module' });
  const unpacked = new Promise<Readings>((resolve, reject) => {
    worker.onmessage = (message: MessageEvent<Readings>) => resolve(message.data);
    worker.onerror = ({ message }) => reject(new Error(message));
  });
  worker.postMessage(data);
  return unpacked.finally(() => worker.terminate());
}
