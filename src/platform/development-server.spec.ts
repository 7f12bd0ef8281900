import { afterEach, expect, it, vi } from 'vitest';
import { reachable } from './development-server';

afterEach(() => void vi.unstubAllGlobals());

it('leads WebSockets to simulated devices and to the hosts that the server was started with, and nowhere else', async () => {
  const fleet = { devices: [], addresses: { '192.168.4.1:81': 5000, 'cloud.test:443': 5001 }, hosts: ['10.0.0.9'] };
  vi.stubGlobal('fetch', async () => Response.json(fleet));
  expect(await reachable('ws://192.168.4.1:81/ws')).toBe('ws://localhost:5000/ws');
  expect(await reachable('wss://cloud.test/relay?id=1')).toBe('ws://localhost:5001/relay?id=1');
  expect(await reachable('ws://10.0.0.9:81/ws')).toBe('ws://10.0.0.9:81/ws');
  await expect(reachable('ws://192.168.4.1:82/ws')).rejects.toThrow('no simulated device');
});
