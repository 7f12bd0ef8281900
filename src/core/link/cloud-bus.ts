import type { Answer, Request, Written } from './request';
import type { WireFormat } from './wire-format';

// The messages of the cloud bus: up to 35 codes in plain little-endian bytes, addressed to a device.

const MYQUARV_MAXCODESINREQUEST = 35;
const WS_COMMAND_ENQ_REQ = 1;
const WS_COMMAND_SEL_REQ = 2;
const WS_COMMAND_ENQ_RES = 3;
const WS_COMMAND_SEL_RES = 4;
const MYQUARV_COMMAND_IS_STRINGDATA = 128;
/** Cloud id, serial number, command and number of items. */
const HEADER_LENGTH = 10;
const SMBUS_MAXSTRINGLENGTH = 64;

const SOH_BULKDATATRANSFER = 24;
const EOT_BULKDATATRANSFER = 25;
const BULKDATATRANSFER_MESSAGETYPE_MYQUARV = 0;
const BULKDATATRANSFER_TOKEN_TAVENDO = 65534;

/** Whom a message is for. Either number is 0 while it isn't known. */
export interface CloudAddress {
  readonly myQuarvID: number;
  readonly serialNumber: number;
}

/** The cloud bus over the relay, which serves many devices, so that messages of others are left alone. */
export function relayBus(device: CloudAddress): WireFormat {
  return {
    capacity: MYQUARV_MAXCODESINREQUEST,
    encode: (message) => encode(device, message),
    decoder: () => (message) => (isFrom(device, message) ? decode(message) : []),
  };
}

/** The cloud bus over the device's own WebSocket: requests go out in a frame, answers come without. */
export function localCloudBus(device: CloudAddress): WireFormat {
  return {
    capacity: MYQUARV_MAXCODESINREQUEST,
    encode: (message) => makeFrame(encode(device, message)),
    decoder: () => decode,
  };
}

function encode({ myQuarvID, serialNumber }: CloudAddress, message: readonly Request[]): Uint8Array {
  const command = message[0]!.write ? WS_COMMAND_SEL_REQ : WS_COMMAND_ENQ_REQ;
  const flag = message[0]!.kind === 'number' ? 0 : MYQUARV_COMMAND_IS_STRINGDATA;
  const bytes = [...doubleWord(myQuarvID), ...doubleWord(serialNumber), command | flag, message.length];
  for (const { code, write } of message) {
    bytes.push(...word(code));
    if (!write) continue;
    const data = dataOf(write);
    bytes.push(data.length, ...data);
  }
  return Uint8Array.from(bytes);
}

function dataOf({ data, stringData, bytesData }: Written): number[] {
  if (stringData === undefined) return bytesData ?? doubleWord(data!);
  return Array.from(stringData.padEnd(SMBUS_MAXSTRINGLENGTH, '\0'), (character) => character.charCodeAt(0));
}

export function makeFrame(message: Uint8Array): Uint8Array {
  const header = [SOH_BULKDATATRANSFER, BULKDATATRANSFER_MESSAGETYPE_MYQUARV, 0];
  const frame = [...header, ...word(BULKDATATRANSFER_TOKEN_TAVENDO), ...word(message.length), ...message];
  const sum = frame.reduce((sum, byte) => sum + byte, 0);
  return Uint8Array.from([...frame, sum, EOT_BULKDATATRANSFER]);
}

function isFrom(device: CloudAddress, message: Uint8Array): boolean {
  if (message.length < HEADER_LENGTH) return false;
  const view = viewOf(message);
  const fits = (sent: number, known: number) => !sent || !known || sent === known;
  return fits(view.getUint32(0, true), device.myQuarvID) && fits(view.getUint32(4, true), device.serialNumber);
}

/** The answers of one message; of one that was cut off, those that are complete. */
function decode(message: Uint8Array): Answer[] {
  if (message.length < HEADER_LENGTH) return [];
  const isText = !!(message[8]! & MYQUARV_COMMAND_IS_STRINGDATA);
  const command = message[8]! & ~MYQUARV_COMMAND_IS_STRINGDATA;
  const readItem = { [WS_COMMAND_ENQ_RES]: isText ? textItem : numberItem, [WS_COMMAND_SEL_RES]: resultItem }[command];
  if (!readItem) return [];

  const view = viewOf(message);
  const answers: Answer[] = [];
  let position = HEADER_LENGTH;
  while (answers.length < message[9]!) {
    const item = readItem(view, position);
    if (!item) break;
    answers.push(item.answer);
    position = item.end;
  }
  return answers;
}

type Item = { answer: Answer; end: number } | undefined;

function resultItem(view: DataView, start: number): Item {
  const end = start + 3;
  if (end > view.byteLength) return undefined;
  const kind = view.getUint8(start + 2) ? 'refused' : 'taken';
  return { answer: { kind, code: view.getUint16(start, true) }, end };
}

/** A number always has four bytes, whatever its length byte says. */
function numberItem(view: DataView, start: number): Item {
  const end = start + 7;
  if (end > view.byteLength) return undefined;
  const data = view.getInt32(start + 3, true);
  return {
    answer: { kind: 'value', pair: { code: view.getUint16(start, true), data, dataUnsigned: data >>> 0 } },
    end,
  };
}

function textItem(view: DataView, start: number): Item {
  const dataStart = start + 3;
  if (dataStart > view.byteLength) return undefined;
  const end = dataStart + view.getUint8(start + 2);
  if (end > view.byteLength) return undefined;
  const bytesData = [...new Uint8Array(view.buffer, view.byteOffset + dataStart, end - dataStart)];
  const [characters] = String.fromCharCode(...bytesData).split('\0', 1);
  return {
    answer: { kind: 'value', pair: { code: view.getUint16(start, true), stringData: characters, bytesData } },
    end,
  };
}

function word(value: number): number[] {
  return [value & 255, (value >> 8) & 255];
}

function doubleWord(value: number): number[] {
  return [...word(value), ...word(value >> 16)];
}

function viewOf(bytes: Uint8Array): DataView {
  return new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
}
