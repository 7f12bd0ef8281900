import { expect, it } from 'vitest';
import { ConvertSwitchplugProps2StructToWord, ConvertSwitchplugProps2WordToStruct } from './switch-model';

it('keeps the other bits beside those of the feeders', () => {
  const read = ConvertSwitchplugProps2WordToStruct(0x5abc);
  expect(read).toEqual({ feedingShutOff: [0, 2], Reserved: 0xabc });
  expect(ConvertSwitchplugProps2StructToWord({ ...read, feedingShutOff: [1] })).toBe(0x2abc);
});
