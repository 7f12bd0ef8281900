import { type Access, bytesOf, textOf } from './access';
import type { Value } from './device-types';

const [SOH, STX, ETX, EOT, ENQ, ACK, NAK] = [1, 2, 3, 4, 5, 6, 21];
const DEVICE_ADDRESS = 81;
const CODE_MARKERS = [64, 96];
const DATA_MARKER = 48;

/** The errors of a refused frame. */
const BCA_ERROR = 43;
const DATA_EXPECTED = 54;
const BCC_ERROR = 55;
const WRONG_CODE = 57;

/** Answers a frame of the device bus, which reads or writes one code; not at all when it isn't for this device. */
export function answerFrame(access: Access, frame: Uint8Array): Uint8Array[] {
  const [start, receiver, sender, headerCheck, payloadStart] = frame;
  if (start !== SOH || receiver !== DEVICE_ADDRESS || sender === undefined || payloadStart !== STX) return [];
  const reply = (...payload: number[]) => [seal([SOH, sender, DEVICE_ADDRESS], payload)];

  if (headerCheck !== check(frame.subarray(0, 3))) return reply(NAK, BCA_ERROR);
  const end = frame.length - 3;
  if (frame[end] !== ETX || frame[end + 1] !== check(frame.subarray(0, end + 1))) return reply(NAK, BCC_ERROR);

  const body = frame.subarray(5, end);
  const marker = body[0]! & 0xf0;
  const isCodeDigit = (byte: number) => CODE_MARKERS.includes(marker) && (byte & 0xf0) === marker;
  const codeLength = body.findIndex((byte) => !isCodeDigit(byte));
  if (codeLength < 1) return reply(NAK, DATA_EXPECTED);
  const [codeDigits, data] = [body.subarray(0, codeLength), body.subarray(codeLength)];
  const code = numberOf(codeDigits);
  if (access.isMuted(code)) return [];

  if (data[0] === ENQ) return reply(...codeDigits, ...dataDigits(access.read(code)));
  if (data.some((byte) => (byte & 0xf0) !== DATA_MARKER)) return reply(NAK, DATA_EXPECTED);
  const isTaken = access.write(code, (current) => valueOf(data, current));
  if (isTaken === undefined) return [];
  return isTaken ? reply(ACK) : reply(NAK, WRONG_CODE);
}

/** Cuts the frames out of a stream of bytes that may end anywhere. */
export function frameCutter(found: (frame: Uint8Array) => void): (bytes: Uint8Array) => void {
  let frame: number[] = [];
  return (bytes) => {
    for (const byte of bytes) {
      if (byte === SOH) frame = [];
      frame.push(byte);
      if (byte !== EOT) continue;
      found(new Uint8Array(frame));
      frame = [];
    }
  };
}

function seal(header: number[], payload: number[]): Uint8Array {
  const bytes = [...header, check(header), STX, ...payload, ETX];
  return new Uint8Array([...bytes, check(bytes), EOT]);
}

/** A check byte never looks like one of the control bytes, which are all below 32. */
function check(bytes: Iterable<number>): number {
  let sum = 0;
  for (const byte of bytes) sum = (sum + byte) % 256;
  return sum < 32 ? sum + 32 : sum;
}

function dataDigits(value: Value): number[] {
  if (typeof value === 'number') return hexDigits(value).map((digit) => digit | DATA_MARKER);
  const bytes = value.length ? bytesOf(value) : [0];
  return [...bytes].flatMap((byte) => [(byte & 15) | DATA_MARKER, (byte >> 4) | DATA_MARKER]);
}

/** Lowest digit first. A reader takes a highest digit of 8 or more for a minus sign, so a positive value gets a 0. */
function hexDigits(value: number): number[] {
  const digits = [...(value >>> 0).toString(16)].reverse().map((digit) => parseInt(digit, 16));
  return digits.length < 8 && digits.at(-1)! >= 8 ? [...digits, 0] : digits;
}

/** Only the low nibbles count, the last one being the highest digit. */
function numberOf(digits: Uint8Array): number {
  return digits.reduceRight((value, digit) => ((value << 4) | (digit & 15)) >>> 0, 0);
}

function valueOf(digits: Uint8Array, current: Value): Value | undefined {
  if (typeof current === 'number') return numberOf(digits) | 0;
  if (digits.length % 2) return undefined;
  const bytes = new Uint8Array(digits.length / 2);
  bytes.forEach((_, i) => (bytes[i] = (digits[2 * i]! & 15) | ((digits[2 * i + 1]! & 15) << 4)));
  return typeof current === 'string' ? textOf(bytes) : bytes;
}
