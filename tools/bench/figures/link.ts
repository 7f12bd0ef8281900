import { CurrentDevice } from '@core/link/current-device';
import type { LinkAddress, OpenLink } from '@core/link/open-link';
import { CONSTANTS } from '@core/model/constants';
import { createQuarvDevice } from '@core/model/families';
import { ManagedDevice } from '@core/model/managed-device';
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { firstValueFrom, map } from 'rxjs';
import { openLink } from '../node-links';
import type { Measure } from '../run';

const CODES = Array.from({ length: 1000 }, (_, i) => ({ code: 1000 + i }));

/** Reads 1,000 numbers through the device object, beside a bare exchange of the same messages. */
export const measure: Measure = async () => {
  const device = fork(new URL('../simulated-device.ts', import.meta.url));
  const [{ cloudId, webSocketPort, tcpPort }] = (await once(device, 'message')) as [Record<string, number>];
  const recordOf = (ConnectionType: number, Port?: number) =>
    Object.assign(new ManagedDevice(), { ConnectionType, Host: '127.0.0.1', Port: `${Port}`, MyQuarvID: cloudId });
  const answerAfter = (milliseconds: number) => void device.send(milliseconds);
  const figures = {
    ...(await readOver('cloud bus', recordOf(2, webSocketPort), 10, answerAfter)),
    ...(await readOver('device bus', recordOf(1, tcpPort), 2, answerAfter)),
  };
  device.kill();
  return figures;
};

async function readOver(
  bus: string,
  record: ManagedDevice,
  runs: number,
  answerAfter: (milliseconds: number) => void,
): Promise<Record<string, string>> {
  let address!: LinkAddress;
  const sent: (Uint8Array | string)[] = [];
  const recording: OpenLink = (opened) => {
    address = opened;
    return openLink(opened).pipe(
      map(({ received, send }) => ({ received, send: (data) => void (sent.push(data), send(data)) })),
    );
  };
  record.DeviceModel = CONSTANTS.DEVICEMODEL_MEDRIX4;
  const services = { log: console.error, currentDevice: new CurrentDevice(), openLink: recording };
  const app = createQuarvDevice(record, true, services);
  const read = async () => {
    sent.length = 0;
    await firstValueFrom(app.enqueueCodesForEnquiryAsync(CODES, 0));
  };

  answerAfter(0);
  const processor = await best(10, () => processorTime(read));
  answerAfter(5);
  const time = await best(runs, () => duration(read));
  const messages = [...sent];
  app.destroy();
  const bare = await best(runs, () => duration(() => exchange(address, messages)));

  return {
    [`1,000 codes read over the ${bus} from a device that answers after 5 ms, in ${messages.length} messages`]: `${time.toFixed()} ms`,
    [`the same messages over the ${bus} without the app`]: `${bare.toFixed()} ms`,
    [`processor time for a code read over the ${bus}`]: `${(processor / CODES.length).toFixed(3)} ms`,
  };
}

/** What else the machine does only adds to a figure. */
async function best(runs: number, measure: () => Promise<number>): Promise<number> {
  const results: number[] = [];
  for (let run = 0; run < runs; run++) results.push(await measure());
  return Math.min(...results);
}

async function duration(action: () => Promise<void>): Promise<number> {
  const start = performance.now();
  await action();
  return performance.now() - start;
}

async function processorTime(action: () => Promise<void>): Promise<number> {
  const start = process.cpuUsage();
  await action();
  const { user, system } = process.cpuUsage(start);
  return (user + system) / 1000;
}

/** Sends each message after the answer to the one before. */
function exchange(address: LinkAddress, messages: readonly (Uint8Array | string)[]): Promise<void> {
  return new Promise((resolve) => {
    const link = openLink(address).subscribe(({ received, send }) => {
      let next = 0;
      const step = () => {
        if (next < messages.length) return send(messages[next++]!);
        link.unsubscribe();
        resolve();
      };
      received.subscribe(step);
      step();
    });
  });
}
