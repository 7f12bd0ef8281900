// @vitest-environment node

import { expect, it } from 'vitest';
import { makeEnquiry, makeSelect, makeSelectStringdata, parseMessage } from './swm-bus';

const bytes = (text: string) => Uint8Array.from(text.split(' '), (byte) => parseInt(byte, 16));

it.each([
  ['an enquiry', makeEnquiry(1000, 112), '01 51 70 C2 02 48 4E 43 05 03 67 04'],
  ['a number', makeSelect(1000, 300, 112), '01 51 70 C2 02 48 4E 43 3C 32 31 03 21 04'],
  ['a negative number', makeSelect(1000, -1, 112), '01 51 70 C2 02 48 4E 43 3F 3F 3F 3F 3F 3F 3F 3F 03 5A 04'],
  ['a text', makeSelectStringdata(1000, 'abc', 112), '01 51 70 C2 02 48 4E 43 31 36 32 36 33 36 03 9A 04'],
  ['code 0 and value 0', makeSelect(0, 0, 112), '01 51 70 C2 02 40 30 03 F9 04'],
])('frames %s', (_, frame, expected) => {
  expect(frame).toEqual(bytes(expected));
});

const value = { kind: 'data', pair: { code: 1000, data: 300, dataUnsigned: 300, stringData: '', bytesData: [] } };

it.each([
  ['a value', '01 70 51 C2 02 48 4E 43 3C 32 31 03 21 04', value],
  ['an acknowledgement', '01 70 51 C2 02 06 03 8F 04', { kind: 'ack' }],
  ['a refusal', '01 70 51 C2 02 15 39 03 D7 04', { kind: 'nak', error: 57 }],
  ['a changed digit', '01 70 51 C2 02 48 4E 43 3D 32 31 03 21 04', { kind: 'damaged' }],
  ['a refusal that has lost a byte', '01 70 51 C2 02 15 03 D7 04', { kind: 'damaged' }],
  ['a frame without its end', '01 70 51 C2 02 48 4E 43 3C 32 31 03 21', { kind: 'damaged' }],
  ['an enquiry', '01 51 70 C2 02 48 4E 43 05 03 67 04', { kind: 'damaged' }],
])('reads %s', (_, frame, expected) => {
  expect(parseMessage(bytes(frame))).toEqual(expected);
});

/** What the device answers differs from a write only in the order of the addresses, which the check doesn't see. */
it.each([
  [
    'a text up to its first NUL',
    makeSelectStringdata(5, 'AB\0C', 112),
    { stringData: 'AB', bytesData: [65, 66, 0, 67] },
  ],
  ['the sign of eight digits', makeSelect(5, -2, 112), { data: -2, dataUnsigned: 4294967294 }],
  ['the sign of four digits', makeSelect(5, 0xfffe, 112), { data: -2, dataUnsigned: 65534 }],
  ['one digit', makeSelect(5, 7, 112), { code: 5, data: 7, dataUnsigned: 7 }],
])('reads %s', (_, frame, expected) => {
  expect(parseMessage(frame)).toMatchObject({ kind: 'data', pair: expected });
});
