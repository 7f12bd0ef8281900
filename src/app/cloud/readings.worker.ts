import { buffersOf } from '@core/model/logbook-readings';
import { readingsIn } from './unpack-readings';

const page = globalThis as unknown as Worker;

page.onmessage = ({ data }: MessageEvent<string>) => {
  const readings = readingsIn(data);
  page.postMessage(readings, buffersOf(readings));
};
