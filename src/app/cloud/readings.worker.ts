import { readingsIn } from './unpack-readings';

const page = globalThis as unknown as Worker;

page.onmessage = ({ data }: MessageEvent<string>) => page.postMessage(readingsIn(data));
