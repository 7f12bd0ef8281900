import type { CodeDataPair } from './code-data-pair';

// The frames of the device bus: one code each, numbers and texts as hexadecimal digits in marked bytes, so that between
// SOH and EOT no byte takes the value of either.

export const SOH = 1;
export const STX = 2;
export const ETX = 3;
export const EOT = 4;
export const ENQ = 5;
export const ACK = 6;
export const NAK = 21;

/** The error of a NAK that refuses the code; the other errors report a damaged frame. */
export const WRONG_CODE = 57;

const ADDR_OFFSET = 80;
const CODE_OFFSET_SAVE = 64;
const CODE_OFFSET_NOSAVE = 96;
const DATA_OFFSET = 48;
const DEVICE_ADDRESS = 1 + ADDR_OFFSET;

/** A request that reads a code. `appAddress` is the app's own address byte. */
export function makeEnquiry(code: number, appAddress: number): Uint8Array {
  return makeFrame(appAddress, [...digits(code, CODE_OFFSET_SAVE), ENQ]);
}

/** A request that writes a number. */
export function makeSelect(code: number, value: number, appAddress: number): Uint8Array {
  return makeFrame(appAddress, [...digits(code, CODE_OFFSET_SAVE), ...digits(value, DATA_OFFSET)]);
}

/** A request that writes a text of 8-bit characters. */
export function makeSelectStringdata(code: number, text: string, appAddress: number): Uint8Array {
  return makeSelectBytesdata(
    code,
    Array.from(text, (character) => character.charCodeAt(0)),
    appAddress,
  );
}

/** A request that writes bytes. */
export function makeSelectBytesdata(code: number, bytes: number[], appAddress: number): Uint8Array {
  const data = bytes.flatMap((byte) => [(byte & 15) | DATA_OFFSET, (byte >> 4) | DATA_OFFSET]);
  return makeFrame(appAddress, [...digits(code, CODE_OFFSET_SAVE), ...data]);
}

export type Reply =
  | { kind: 'data'; pair: CodeDataPair & { code: number } }
  | { kind: 'ack' }
  | { kind: 'nak'; error: number }
  | { kind: 'damaged' };

/** Reads one frame of the device, from SOH to EOT. */
export function parseMessage(frame: Uint8Array): Reply {
  const content = contentOf(frame);
  if (content.length === 1 && content[0] === ACK) return { kind: 'ack' };
  if (content.length === 2 && content[0] === NAK) return { kind: 'nak', error: content[1]! };
  const pair = parseData(content);
  return pair ? { kind: 'data', pair } : { kind: 'damaged' };
}

/** What stands between STX and ETX; nothing in a frame that has changed on its way. */
function contentOf(frame: Uint8Array): Uint8Array {
  const end = frame.length - 3;
  const isSound =
    frame[0] === SOH &&
    frame[1]! >= ADDR_OFFSET &&
    frame[2]! >= ADDR_OFFSET &&
    frame[3] === blockCheck(frame, 3) &&
    frame[4] === STX &&
    frame[end] === ETX &&
    frame[end + 1] === blockCheck(frame, end + 1) &&
    frame[end + 2] === EOT;
  return isSound ? frame.subarray(5, end) : new Uint8Array();
}

function parseData(content: Uint8Array): (CodeDataPair & { code: number }) | undefined {
  const marker = (content[0] ?? 0) & 0xf0;
  if (marker !== CODE_OFFSET_SAVE && marker !== CODE_OFFSET_NOSAVE) return undefined;
  const dataStart = endOfRun(content, 0, marker);
  const data = content.subarray(dataStart);
  if (!data.length || endOfRun(data, 0, DATA_OFFSET) < data.length) return undefined;

  const bytesData = data.length % 2 ? [] : bytesOf(data);
  const end = bytesData.indexOf(0);
  return {
    code: unsigned(content.subarray(0, dataStart)),
    data: signed(data),
    dataUnsigned: unsigned(data),
    stringData: String.fromCharCode(...(end < 0 ? bytesData : bytesData.slice(0, end))),
    bytesData,
  };
}

function makeFrame(appAddress: number, payload: number[]): Uint8Array {
  const frame = Uint8Array.from([SOH, DEVICE_ADDRESS, appAddress, 0, STX, ...payload, ETX, 0, EOT]);
  frame[3] = blockCheck(frame, 3);
  frame[frame.length - 2] = blockCheck(frame, frame.length - 2);
  return frame;
}

function blockCheck(bytes: Uint8Array, count: number): number {
  let sum = 0;
  for (let i = 0; i < count; i++) sum += bytes[i]!;
  sum &= 255;
  return sum < 32 ? sum + 32 : sum;
}

/** The digits of a 32-bit number, the least significant first; a negative number has all eight. */
function digits(value: number, marker: number): number[] {
  const result: number[] = [];
  let rest = value >>> 0;
  do {
    result.push((rest & 15) | marker);
    rest >>>= 4;
  } while (rest);
  return result;
}

function unsigned(digits: Uint8Array): number {
  let value = 0;
  for (let i = digits.length - 1; i >= 0; i--) value = (value << 4) | (digits[i]! & 15);
  return value >>> 0;
}

/** The highest digit present carries the sign: the device sends no more digits than the value needs. */
function signed(digits: Uint8Array): number {
  const unusedBits = Math.max(0, 32 - 4 * digits.length);
  return (unsigned(digits) << unusedBits) >> unusedBits;
}

function bytesOf(digits: Uint8Array): number[] {
  const bytes: number[] = [];
  for (let i = 0; i < digits.length; i += 2) bytes.push((digits[i]! & 15) | ((digits[i + 1]! & 15) << 4));
  return bytes;
}

/** Where the bytes that carry the marker end. */
function endOfRun(bytes: Uint8Array, start: number, marker: number): number {
  let end = start;
  while (end < bytes.length && (bytes[end]! & marker) === marker) end++;
  return end;
}
