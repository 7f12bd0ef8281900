import { type Access, bytesOf, textOf } from './access';
import type { Value } from './device-types';

const READ = 1;
const WRITE = 2;
const VALUES = 3;
const RESULTS = 4;
const KEEP_ALIVE = 5;
/** Marks a command whose items are texts or bytes. */
const TEXT = 128;

const HEADER_LENGTH = 10;
const TEXT_LENGTH = 64;
const REFUSED = 57;

/** Whom a message is for, or from. */
export interface Address {
  cloudId: number;
  serialNumber: number;
}

/** Who doesn't know the serial number may leave it out. */
export function isFor(device: Address, message: Uint8Array): boolean {
  if (message.length < HEADER_LENGTH) return false;
  const view = viewOf(message);
  const serialNumber = view.getUint32(4, true);
  return view.getUint32(0, true) === device.cloudId && (!serialNumber || serialNumber === device.serialNumber);
}

/** Answers a message of the cloud bus, which reads or writes up to 35 codes. */
export function answerMessage(access: Access, sender: Address, message: Uint8Array): Uint8Array[] {
  if (message.length < HEADER_LENGTH) return [];
  const command = message[8]! & ~TEXT;

  if (command === WRITE) {
    // The first ones may select the device on the bus that the next ones are for.
    const results = itemsOf(message).flatMap(({ code, data }) => {
      const isTaken = access.isMuted(code) ? undefined : access.write(code, (current) => valueOf(data, current));
      return isTaken === undefined ? [] : [[...word(code), isTaken ? 0 : REFUSED]];
    });
    return results.length ? [compose(sender, RESULTS, results)] : [];
  }
  if (command !== READ) return [];

  // A message carries either numbers or texts, and a code that the device doesn't know is always answered by a number.
  const items = itemsOf(message).filter(({ code }) => !access.isMuted(code));
  const values = items.map(({ code }) => ({ code, value: access.read(code) }));
  const answers = [
    { command: VALUES, items: values.filter(({ value }) => typeof value === 'number') },
    { command: VALUES | TEXT, items: values.filter(({ value }) => typeof value !== 'number') },
  ];
  return answers
    .filter(({ items }) => items.length)
    .map(({ command, items }) => compose(sender, command, items.map(valueItem)));
}

/** What the relay sends to keep a connection open. */
export function keepAlive(device: Address): Uint8Array {
  return compose(device, KEEP_ALIVE, []);
}

/** Takes a message out of the frame in which it travels over the device's own WebSocket. */
export function unwrapBulkFrame(frame: Uint8Array): Uint8Array | undefined {
  const [start, type, reserved, , , low = 0, high = 0] = frame;
  const end = 7 + low + 256 * high;
  const sum = frame.subarray(0, end).reduce((sum, byte) => (sum + byte) % 256, 0);
  const isSound = frame.length === end + 2 && frame[end] === sum && frame[end + 1] === 25;
  return start === 24 && type === 0 && reserved === 0 && isSound ? frame.slice(7, end) : undefined;
}

function itemsOf(message: Uint8Array): { code: number; data: Uint8Array }[] {
  const view = viewOf(message);
  const carriesData = (message[8]! & ~TEXT) === WRITE;
  const items: { code: number; data: Uint8Array }[] = [];
  let position = HEADER_LENGTH;
  while (items.length < message[9]!) {
    const end = position + (carriesData ? 3 + (message[position + 2] ?? 0) : 2);
    if (end > message.length) break;
    items.push({ code: view.getUint16(position, true), data: message.slice(position + 3, end) });
    position = end;
  }
  return items;
}

function compose({ cloudId, serialNumber }: Address, command: number, items: number[][]): Uint8Array {
  return new Uint8Array([...double(cloudId), ...double(serialNumber), command, items.length, ...items.flat()]);
}

function valueItem({ code, value }: { code: number; value: Value }): number[] {
  const data = typeof value === 'number' ? double(value) : [...bytesOf(value)];
  if (typeof value === 'string') while (data.length < TEXT_LENGTH) data.push(0);
  return [...word(code), data.length, ...data];
}

function valueOf(data: Uint8Array, current: Value): Value | undefined {
  if (typeof current === 'string') return textOf(data);
  if (typeof current !== 'number') return data;
  return data.length === 4 ? viewOf(data).getInt32(0, true) : undefined;
}

function word(value: number): number[] {
  return [value & 255, (value >> 8) & 255];
}

function double(value: number): number[] {
  return [...word(value), ...word(value >> 16)];
}

function viewOf(bytes: Uint8Array): DataView {
  return new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
}
