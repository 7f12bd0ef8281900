import { TestBed } from '@angular/core/testing';
import type { Link } from '@core/link/open-link';
import type { TcpSocketPlugin } from 'capacitor-tcp-socket';
import type { AddressInfo } from 'node:net';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { OPEN_LINK } from './open-link';
import { openTcp } from './tcp-link';

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] }));
afterEach(() => void vi.useRealTimers().unstubAllGlobals());

const soon = (check: () => void) => vi.waitFor(check, { interval: 5 });

it('carries bytes and texts over a WebSocket, and fails when it is closed or cannot be opened', async () => {
  vi.useRealTimers();
  vi.stubGlobal('WebSocket', WebSocket); // Node's own does not go with jsdom's events.
  const server = new WebSocketServer({ port: 0, host: '127.0.0.1' });
  server.on('connection', (socket) =>
    socket.on('message', (data, binary) => (String(data) === 'close' ? socket.close() : socket.send(data, { binary }))),
  );
  await new Promise((resolve) => server.once('listening', resolve));
  const open = TestBed.inject(OPEN_LINK);
  const url = `ws://127.0.0.1:${(server.address() as AddressInfo).port}/ws`;
  const events: string[] = [];
  let link: Link | undefined;
  open({ kind: 'websocket', url }).subscribe({
    next: (opened) => {
      link = opened;
      opened.received.subscribe({ next: (data) => events.push(data.join()), error: () => events.push('broken') });
    },
    error: () => events.push('failed'),
  });
  await soon(() => expect(link).toBeDefined());
  link!.send(new Uint8Array([1, 4]));
  link!.send('A');
  link!.send('close');
  await soon(() => expect(events).toEqual(['1,4', '65', 'broken', 'failed']));
  link!.send('lost');

  await new Promise((resolve) => server.close(resolve));
  open({ kind: 'websocket', url }).subscribe({ error: ({ kind }) => events.push(kind) });
  await soon(() => expect(events.at(-1)).toBe('failed'));
});

/** The phone's plug-in: reads end with the next chunk, or empty after a second. */
class FakePlugin implements TcpSocketPlugin {
  readonly calls: string[] = [];
  private readonly chunks: string[] = [];
  private waiting?: (result: string) => void;

  arrive(...bytes: number[]): void {
    const chunk = btoa(String.fromCharCode(...bytes));
    if (!this.waiting) this.chunks.push(chunk);
    this.waiting?.(chunk);
    this.waiting = undefined;
  }
  close(): void {
    this.waiting?.('');
  }
  connect = async () => ({ client: 7 });
  send = async ({ data }: { data: string }) => void this.calls.push(`send ${data}`);
  disconnect = async () => ({ client: this.calls.push('disconnect') });
  async read() {
    this.calls.push('read');
    const result =
      this.chunks.shift() ??
      (await new Promise<string>((resolve) => {
        this.waiting = resolve;
        setTimeout(resolve, 1000, '');
      }));
    return { result };
  }
}

const openFake = async () => {
  const plugin = new FakePlugin();
  const chunks: number[][] = [];
  const errors: string[] = [];
  let link!: Link;
  const subscription = openTcp('10.0.0.2', 10001, plugin).subscribe({
    next: (opened) => {
      link = opened;
      opened.received.subscribe({ next: (chunk) => chunks.push([...chunk]), error: () => errors.push('received') });
    },
    error: ({ message }) => errors.push(message),
  });
  await vi.advanceTimersByTimeAsync(0);
  return { plugin, chunks, errors, link, subscription };
};

it('reads the phone’s TCP connection only while an answer is due', async () => {
  const { plugin, chunks, link, subscription } = await openFake();
  link.send(new Uint8Array([1, 5, 4]));
  await vi.advanceTimersByTimeAsync(10);
  plugin.arrive(1, 6);
  await vi.advanceTimersByTimeAsync(10);
  plugin.arrive(7, 4);
  await vi.advanceTimersByTimeAsync(5000);
  expect(chunks).toEqual([
    [1, 6],
    [7, 4],
  ]);
  subscription.unsubscribe();
  await vi.advanceTimersByTimeAsync(0);
  expect(plugin.calls).toEqual(['send AQUE', 'read', 'read', 'disconnect']);
});

it('sends in order, although the phone may carry out what it is told later first', async () => {
  const { plugin, link, subscription } = await openFake();
  const arrived: string[] = [];
  const delays = [30, 10, 0];
  plugin.send = async ({ data }) => {
    await new Promise((resolve) => setTimeout(resolve, delays.shift()));
    arrived.push(atob(data));
  };
  plugin.disconnect = async () => ({ client: arrived.push('end') });
  for (const message of ['selection', 'request', 'check']) link.send(message);
  subscription.unsubscribe();
  await vi.advanceTimersByTimeAsync(100);
  expect(arrived).toEqual(['selection', 'request', 'check', 'end']);
});

it('catches up after a late answer, so that no later request waits for its own', async () => {
  const { plugin, chunks, link } = await openFake();
  link.send(new Uint8Array([1, 4]));
  await vi.advanceTimersByTimeAsync(1500);
  link.send(new Uint8Array([1, 4]));
  await vi.advanceTimersByTimeAsync(0);
  plugin.arrive(10, 4);
  plugin.arrive(11, 4);
  await vi.advanceTimersByTimeAsync(3000);
  expect(chunks).toHaveLength(2);
  expect(plugin.calls.at(-1)).toBe('read');
  const reads = plugin.calls.length;
  await vi.advanceTimersByTimeAsync(3000);
  expect(plugin.calls).toHaveLength(reads);
});

it('fails when the device closes the TCP connection', async () => {
  const { plugin, errors, link } = await openFake();
  link.send(new Uint8Array([1, 4]));
  await vi.advanceTimersByTimeAsync(100);
  plugin.close();
  await vi.advanceTimersByTimeAsync(0);
  expect(errors).toEqual(['received', '10.0.0.2:10001: closed by the device']);
  expect(plugin.calls.at(-1)).toBe('disconnect');
});
