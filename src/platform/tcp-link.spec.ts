import type { Link } from '@core/link/open-link';
import type { TcpSocketPlugin } from 'capacitor-tcp-socket';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { connectOnAndroid, type TcpPlugin } from './tcp-android';
import type { Connect } from './tcp-connection';
import { connectOnIPhone } from './tcp-iphone';
import { openTcpWith } from './tcp-link';

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] }));
afterEach(() => void vi.useRealTimers());

const wait = (delay: number) => new Promise<void>((resolve) => setTimeout(resolve, delay));
const pass = (time: number) => vi.advanceTimersByTimeAsync(time);

/** Opens a link and keeps what it tells. */
const open = async (connect: Connect) => {
  const chunks: string[] = [];
  const errors: string[] = [];
  let link: Link | undefined;
  const subscription = openTcpWith(connect)('10.0.0.2', 10001).subscribe({
    next: (opened) => {
      link = opened;
      opened.received.subscribe({ next: (data) => chunks.push(data.join()), error: () => errors.push('received') });
    },
    error: ({ message }) => errors.push(message),
  });
  await pass(0);
  return { chunks, errors, link: link!, subscription };
};

/** Carries out one call after the other. A read ends with the next data, or empty after a second. */
class FakeIPhone implements TcpSocketPlugin {
  readonly calls: string[] = [];
  /** Milliseconds until a device takes the connection; without it none does. */
  connectsIn?: number = 0;
  private readonly chunks: string[] = [];
  private waiting?: (result: string) => void;
  private last: Promise<unknown> = Promise.resolve();

  arrive(...bytes: number[]): void {
    const chunk = btoa(String.fromCharCode(...bytes));
    if (!this.waiting) this.chunks.push(chunk);
    this.waiting?.(chunk);
    this.waiting = undefined;
  }
  closeByDevice(): void {
    this.waiting?.('');
  }

  call<T>(name: string, work: () => T | Promise<T>): Promise<T> {
    const done = this.last.then(() => {
      this.calls.push(name);
      return work();
    });
    this.last = done.catch(() => undefined);
    return done;
  }
  connect = () =>
    this.call('connect', async () => {
      await wait(this.connectsIn ?? 10_000);
      if (this.connectsIn === undefined) throw new Error('unreachable');
      return { client: 7 };
    });
  send = ({ data }: { data: string }) => this.call(`send ${atob(data)}`, () => undefined);
  disconnect = () => this.call('disconnect', () => ({ client: 7 }));
  read = () =>
    this.call('read', async () => {
      const next = new Promise<string>((resolve) => {
        this.waiting = resolve;
        setTimeout(resolve, 1000, '');
      });
      return { result: this.chunks.shift() ?? (await next) };
    });
}

it('reads an iPhone’s connection only while an answer is due', async () => {
  const phone = new FakeIPhone();
  const { chunks, link, subscription } = await open(connectOnIPhone(phone));
  link.send('A');
  await pass(10);
  phone.arrive(1, 6);
  await pass(10);
  phone.arrive(7, 4);
  await pass(5000);
  expect(chunks).toEqual(['1,6', '7,4']);
  subscription.unsubscribe();
  await pass(0);
  link.send('lost');
  await pass(0);
  expect(phone.calls).toEqual(['connect', 'send A', 'read', 'read', 'disconnect']);
});

it('catches up after a late answer, so that no later request waits for its own', async () => {
  const phone = new FakeIPhone();
  const { chunks, link } = await open(connectOnIPhone(phone));
  link.send('A');
  await pass(1500);
  link.send('B');
  await pass(0);
  phone.arrive(10, 4);
  phone.arrive(11, 4);
  await pass(3000);
  expect(chunks).toHaveLength(2);
  const reads = phone.calls.length;
  await pass(3000);
  expect(phone.calls).toHaveLength(reads);
});

it('fails when the device closes an iPhone’s connection', async () => {
  const phone = new FakeIPhone();
  const { errors, link } = await open(connectOnIPhone(phone));
  link.send('A');
  await pass(100);
  phone.closeByDevice();
  await pass(0);
  expect(errors).toEqual(['received', '10.0.0.2:10001: closed by the device']);
  expect(phone.calls.at(-1)).toBe('disconnect');
});

it('sends in order before it closes, although a plug-in may carry out what it is told later first', async () => {
  const phone = new FakeIPhone();
  const arrived: string[] = [];
  const delays = [30, 10, 0];
  phone.send = async ({ data }) => {
    await wait(delays.shift()!);
    arrived.push(atob(data));
  };
  phone.disconnect = async () => ({ client: arrived.push('end') });
  const { link, subscription } = await open(connectOnIPhone(phone));
  for (const message of ['selection', 'request', 'check']) link.send(message);
  subscription.unsubscribe();
  await pass(100);
  expect(arrived).toEqual(['selection', 'request', 'check', 'end']);
});

it('sends what an answer leads to before an iPhone reads on', async () => {
  const phone = new FakeIPhone();
  const { link } = await open(connectOnIPhone(phone));
  // A boot loader's answers hold no end of a message: the next one seems to be due still.
  link.received.subscribe(async () => {
    for (let step = 0; step < 10; step++) await undefined;
    link.send('line');
  });
  link.send('line');
  for (let line = 0; line < 20; line++) {
    await pass(5);
    phone.arrive(1);
  }
  await pass(5);
  expect(phone.calls.filter((call) => call === 'send line')).toHaveLength(21);
});

it('leaves an iPhone time for other calls while a device can’t be reached', async () => {
  const phone = new FakeIPhone();
  phone.connectsIn = undefined;
  const connect = connectOnIPhone(phone);
  const waits: number[] = [];
  // Each stored value follows from the one before.
  const store = async () => {
    for (let i = 0; i < 8; i++) {
      const asked = Date.now();
      await phone.call('store', () => wait(5));
      waits.push(Date.now() - asked);
    }
  };
  const storing = wait(1000).then(store);
  for (let attempt = 0; attempt < 7; attempt++) {
    const { subscription } = await open(connect);
    await pass(7500);
    subscription.unsubscribe();
    await pass(1000);
  }
  await storing;
  expect(waits.filter((time) => time > 100)).toHaveLength(1);
  expect(Math.max(...waits)).toBeLessThan(10_000);

  phone.connectsIn = 200;
  let isOpen = false;
  openTcpWith(connect)('10.0.0.2', 10001).subscribe(() => (isOpen = true));
  await pass(11_000);
  expect(isOpen).toBe(true);
});

/** Tells what its connections are told to do, and lets the test answer. */
class FakeAndroid implements TcpPlugin {
  readonly calls: string[] = [];
  readonly told: Parameters<TcpPlugin['open']>[1][] = [];

  open: TcpPlugin['open'] = async ({ host, port }, told) => {
    this.calls.push(`open ${host}:${port}`);
    return `${this.told.push(told)}`;
  };
  send = async ({ connection, data }: { connection: string; data: string }) =>
    void this.calls.push(`${connection} ${atob(data)}`);
  close = async ({ connection }: { connection: string }) => void this.calls.push(`${connection} close`);
}

it('keeps several connections of an Android phone apart, also while one can’t be opened', async () => {
  const phone = new FakeAndroid();
  const connect = connectOnAndroid(phone);
  const hanging = await open(connect);
  const opening = openTcpWith(connect)('10.0.0.3', 10001);
  const chunks: string[] = [];
  const errors: string[] = [];
  opening.subscribe({
    next: (link) => {
      link.received.subscribe({ next: (data) => chunks.push(data.join()), error: () => undefined });
      for (const message of ['selection', 'request', 'check']) link.send(message);
    },
    error: ({ message }) => errors.push(message),
  });
  phone.told[1]!({});
  phone.told[1]!({ data: btoa('A') });
  hanging.subscription.unsubscribe();
  await pass(0);
  phone.told[1]!(null, new Error('closed by the device'));
  await pass(0);
  expect(chunks).toEqual(['65']);
  expect(errors).toEqual(['10.0.0.3:10001: closed by the device']);
  expect(phone.calls).toEqual([
    'open 10.0.0.2:10001',
    'open 10.0.0.3:10001',
    '2 selection',
    '2 request',
    '2 check',
    '1 close',
    '2 close',
  ]);
});

it('fails where an Android phone has no plug-in', async () => {
  const phone = new FakeAndroid();
  phone.open = () => Promise.reject(new Error('not implemented'));
  const { errors } = await open(connectOnAndroid(phone));
  expect(errors).toEqual(['10.0.0.2:10001: not implemented']);
});
