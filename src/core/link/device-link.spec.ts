import { Family } from '@core/model/family';
import { ManagedDevice } from '@core/model/managed-device';
import { startDevice } from '@simulator/device';
import type { DeviceOptions } from '@simulator/device-types';
import { MemoryLinks } from '@simulator/memory-links';
import { afterEach, expect, it, vi } from 'vitest';
import type { CodeDataPair } from './code-data-pair';
import { CurrentDevice } from './current-device';
import { QuarvDeviceProvider } from './quarv-device-provider';

const [DEVICE_BUS, TCP, LOCAL_CLOUD_BUS, RELAY] = [0, 1, 2, 3];

class Controller extends QuarvDeviceProvider {
  override readonly family = Family.Medrix4;
  override m_MXBStandardCodesStart = 58000;
  override m_MXBSpecialCodesStart = 60000;
}

afterEach(() => void vi.useRealTimers());

async function connect(ConnectionType: number | undefined, options: DeviceOptions) {
  const simulated = await startDevice(options);
  vi.useFakeTimers();
  const links = new MemoryLinks(simulated);
  const record = Object.assign(new ManagedDevice(), { ConnectionType, Host: 'device', Port: '80' });
  const services = { log: vi.fn(), currentDevice: new CurrentDevice(), openLink: links.openLink, features: {} };
  const device = new Controller(record, services);
  return { simulated, links, device, services };
}

it.each([
  ['the device bus over a WebSocket', DEVICE_BUS],
  ['a link of no type', undefined],
  ['the device bus over TCP', TCP],
  ['the cloud bus over a WebSocket', LOCAL_CLOUD_BUS],
  ['the relay', RELAY],
])('reads and writes numbers and texts over %s, and leaves nothing behind', async (_, connectionType) => {
  const { simulated, links, device } = await connect(connectionType, {
    values: { 100: -5, 101: 'abc' },
    faults: { refuse: new Set([99]) },
  });
  const answers: CodeDataPair[] = [];
  const codes = [{ code: 101, isStringData: true }, { code: 99 }, { code: -1 }, { code: 100 }];
  device.EnqueueCodesForEnquiryAsync(codes).subscribe((read) => answers.push(...read));
  await vi.advanceTimersByTimeAsync(500);
  expect(answers).toEqual([
    expect.objectContaining({ code: 101, stringData: 'abc' }),
    {},
    {},
    expect.objectContaining({ code: 100, data: -5, dataUnsigned: 0xfffffffb }),
  ]);

  const writes = [
    { code: 100, data: 7.9 },
    { code: 101, stringData: 'd€' },
  ];
  device.EnqueueCodesForSelectAsync(writes).subscribe((written) => answers.push(...written));
  await vi.advanceTimersByTimeAsync(500);
  expect(answers.slice(4)).toEqual([{ code: 100 }, { code: 101 }]);
  expect([simulated.get(100), simulated.get(101)]).toEqual([7, 'd?']);

  device.destroy();
  await vi.advanceTimersByTimeAsync(10);
  expect([vi.getTimerCount(), links.count]).toEqual([0, 0]);
  vi.useRealTimers();
  await simulated.stop();
});
