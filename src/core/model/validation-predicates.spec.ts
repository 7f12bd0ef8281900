// @vitest-environment node

import { expect, it } from 'vitest';
import { isInteger, isNumber, isValidHostname, isValidIp } from './validation-predicates';

it.each([
  [isNumber, ['0', '-0.5', '1e5', 12.5], ['', '.5', '5.', '+1', '1,000', ' 1', '0x10']],
  [isInteger, ['-3', '1e-5'], ['1.0', '']],
  [isValidIp, ['192.168.001.010', '0.0.0.0'], ['256.1.1.1', '1.2.3', '1.2.3.4.5', '1.2.3.4:80']],
  [
    isValidHostname,
    ['mail.example.org', 'pool-1.example.org:123', 'a', '1.2.3.4:80'],
    [
      '1.2.3.4',
      '1.2.3.4:99999',
      'a:0',
      'my_host',
      'example.org.',
      '-a.org',
      'a..b',
      '',
      `${'a'.repeat(64)}.org`,
      `a${'.a'.repeat(128)}`,
    ],
  ],
])('%o tells what is valid', (is, valid, invalid) => {
  const check = is as (value: string | number) => boolean;
  expect([valid.filter((value) => !check(value)), invalid.filter((value) => check(value))]).toEqual([[], []]);
});
