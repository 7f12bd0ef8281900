// @vitest-environment node

import { describe, expect, it } from 'vitest';
import { BinaryHelpers as h } from './byte-helpers';

describe('BinaryHelpers', () => {
  it('converts addresses and halves of words without losing the sign bit', () => {
    expect(h.ip2long('192.168.1.1')).toBe(3232235777);
    expect(h.long2ip(3232235777)).toBe('192.168.1.1');
    expect([h.ip2long(''), h.long2ip(0)]).toEqual([0, '']);
    expect([h.hiWord(4294901765), h.loWord(4294901765), h.hiWord(3 * 65536 + 5)]).toEqual([-1, 5, 3]);
    expect([h.makeLong(22136, 4660), h.makeLong(0, 65535)]).toEqual([305419896, 4294901760]);
    expect([h.setBit(0, 31, 1), h.setBit(2 ** 32 - 1, 0, 0), h.getBit(2 ** 31, 31)]).toEqual([2 ** 31, 2 ** 32 - 2, 1]);
    expect(h.buf2hex(new Uint8Array([10, 255]))).toBe('0aff');
  });

  it('tells numbers from other texts and values', () => {
    const numbers = [0, -1.5, '12', ' 1e3 ', '0x1F'];
    const others = ['12a', '', ' ', null, undefined, true, [1], NaN, Infinity];
    expect(numbers.filter((value) => !h.isNumeric(value))).toEqual([]);
    expect(others.filter((value) => h.isNumeric(value))).toEqual([]);
  });

  it('accepts only plausible serial numbers of sensors', () => {
    expect([2103123456, '2103123456'].every((number) => h.analyzeSerialnumber(number))).toBe(true);
    const wrong = [undefined, 0, 2113123456, 2103000456, 2103123000, 4103123456, 210312345, 12103123456];
    expect(wrong.filter((number) => h.analyzeSerialnumber(number))).toEqual([]);
  });
});
