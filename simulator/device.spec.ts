// @vitest-environment node

import { once } from 'node:events';
import { connect } from 'node:net';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { startDevice } from './device';
import type { DeviceOptions, LinkKind, SimulatedDevice } from './device-types';
import { bytesOfMessage } from './servers';

const devices: SimulatedDevice[] = [];
afterEach(() => Promise.all(devices.splice(0).map((device) => device.stop())));

async function start(options: DeviceOptions = {}) {
  const device = await startDevice({ ...options, faults: { delay: 0, ...options.faults } });
  devices.push(device);
  return device;
}

const bytes = (hex: string) => Uint8Array.from(hex.split(' '), (digits) => parseInt(digits, 16));
const hex = (data: Uint8Array) => [...data].map((byte) => byte.toString(16).padStart(2, '0').toUpperCase()).join(' ');

/** An open connection with what it has received, chunk by chunk. */
async function open(device: SimulatedDevice, kind: LinkKind) {
  const received: string[] = [];
  const take = (data: Uint8Array) => void received.push(hex(data));
  if (kind === 'tcp') {
    const socket = connect(device.tcpPort, '127.0.0.1').on('data', take);
    await once(socket, 'connect');
    return { received, send: (data: Uint8Array) => void socket.write(data) };
  }
  if (kind === 'websocket') {
    const socket = new WebSocket(`ws://127.0.0.1:${device.webSocketPort}/ws`);
    socket.on('message', (data) => take(bytesOfMessage(data)));
    await once(socket, 'open');
    return { received, send: (data: Uint8Array) => socket.send(data) };
  }
  return { received, send: device.link(kind, take) };
}

const READ_1000 = '01 51 70 C2 02 48 4E 43 05 03 67 04';
const IS_300 = '01 70 51 C2 02 48 4E 43 3C 32 31 03 21 04';
const READ_FIRMWARE = '01 51 70 C2 02 40 05 03 CE 04';
const FIRMWARE_IS_753 = '01 70 51 C2 02 40 31 3F 32 03 6B 04';
const CLOUD_HEADER = '07 00 00 00 D2 02 96 49';

describe('simulated device', () => {
  test.each<[LinkKind, string, string, string]>([
    ['tcp', 'number', READ_1000, IS_300],
    ['tcp', 'firmware version', READ_FIRMWARE, FIRMWARE_IS_753],
    ['tcp', 'write', '01 51 70 C2 02 48 4E 43 3C 32 31 03 21 04', '01 70 51 C2 02 06 03 8F 04'],
    ['tcp', 'damaged frame', '01 51 70 C2 02 48 4E 43 05 03 68 04', '01 70 51 C2 02 15 37 03 D5 04'],
    ['websocket', 'firmware version', '01 51 92 E4 02 40 05 03 32 04', '01 92 51 E4 02 40 31 3F 32 03 AF 04'],
    [
      'websocket',
      'numbers in a bulk frame',
      `18 00 00 FE FF 0E 00 ${CLOUD_HEADER} 01 02 E8 03 E9 03 B7 19`,
      `${CLOUD_HEADER} 03 02 E8 03 04 2C 01 00 00 E9 03 04 FE FF FF FF`,
    ],
    ['relay', 'write', `${CLOUD_HEADER} 02 01 E8 03 04 2C 01 00 00`, `${CLOUD_HEADER} 04 01 E8 03 00`],
    ['relay', 'unknown code', `${CLOUD_HEADER} 01 01 0F 27`, `${CLOUD_HEADER} 03 01 0F 27 04 0D F0 AD DE`],
    ['relay', 'text', `${CLOUD_HEADER} 81 01 EA 03`, `${CLOUD_HEADER} 83 01 EA 03 40 61 62 63${' 00'.repeat(61)}`],
  ])('answers over %s: %s', async (kind, _, request, reply) => {
    const device = await start({ values: { 1000: 300, 1001: -2, 1002: 'abc' } });
    const link = await open(device, kind);
    link.send(bytes(request));
    await vi.waitFor(() => expect(link.received).toEqual([reply]));
  });

  test.each([
    ['number', 0, '3F 3F 3F 3F 3F 3F 3F 3F 03 5A', -1],
    ['text', '', '31 36 32 36 33 36 03 9A', 'abc'],
  ])('keeps a written %s when its link breaks', async (_, before, payload, after) => {
    const device = await start({ values: { 1000: before } });
    const link = await open(device, 'tcp');
    link.send(bytes(`01 51 70 C2 02 48 4E 43 ${payload} 04`));
    await vi.waitFor(() => expect(device.writes).toEqual([{ code: 1000, value: after }]));
    device.closeLinks();
    expect(device.get(1000)).toBe(after);
  });

  test('joins a request that arrives in pieces', async () => {
    const device = await start({ values: { 1000: 300 } });
    const received: string[] = [];
    const send = device.link('tcp', (data) => received.push(hex(data)));
    send(bytes(READ_1000).slice(0, 5));
    send(bytes(READ_1000).slice(5));
    await vi.waitFor(() => expect(received).toEqual([IS_300]));
  });

  // Each fault is set before the first of two readings and taken back before the second.
  test.each<[string, Partial<SimulatedDevice['faults']>, string[]]>([
    ['silence', { silent: true }, []],
    ['a lost reply', { dropReplies: 1 }, []],
    ['a code never answered', { mute: new Set([1000]) }, []],
    ['a reply in two pieces', { split: { after: 4, gap: 1 } }, [IS_300.slice(0, 11), IS_300.slice(12)]],
    ['a cut reply', { truncate: 2 }, ['01 70']],
    ['an unknown code', { refuse: new Set([1000]) }, ['01 70 51 C2 02 48 4E 43 3D 30 30 3F 3D 3A 3E 3D 03 30 04']],
  ])('can fail: %s', async (_, faults, replies) => {
    const device = await start({ values: { 1000: 300 } });
    const sound = { ...device.faults };
    const link = await open(device, 'websocket');
    Object.assign(device.faults, faults);
    link.send(bytes(READ_1000));
    await vi.waitFor(() => expect(device.log).toHaveLength(1 + replies.length));
    Object.assign(device.faults, { split: undefined, truncate: undefined }, sound);
    link.send(bytes(READ_FIRMWARE));
    await vi.waitFor(() => expect(link.received).toEqual([...replies, FIRMWARE_IS_753]));
  });
});
