import { expect, it } from 'vitest';
import { convertSwitchplugPropsStructToWord, convertSwitchplugPropsWordToStruct } from './switch-function-word';

it.each([
  { channel: 'not used', word: 61440, props: [30, 0, 0, false] },
  { channel: 'timer 3', word: 2176, props: [1, 2, 0, false] },
  { channel: 'timer 8 after a delay of 5', word: 2506, props: [1, 7, 5, false] },
  { channel: 'heater of sensor 1', word: 6144, props: [32, 3, 0, false] },
  { channel: 'alarm of sensor 3, the other way round', word: 10369, props: [34, 5, 0, true] },
  { channel: 'always on, the other way round', word: 59393, props: [29, 0, 0, true] },
  { channel: 'ion analyser, potassium', word: 53440, props: [26, 3, 0, false] },
])('packs what drives a channel into one word: $channel', ({ word, props }) => {
  const [selectedSwitchFunction, selectedSwitchSubFunction, BlackoutDelay, Inverse] = props;
  const read = convertSwitchplugPropsWordToStruct(word);
  expect(read).toEqual({ selectedSwitchFunction, selectedSwitchSubFunction, BlackoutDelay, Inverse });
  expect(convertSwitchplugPropsStructToWord(read)).toBe(word);
});

it('writes no resource for a function that has none', () => {
  const always = { ...convertSwitchplugPropsWordToStruct(59392), selectedSwitchSubFunction: 7 };
  expect(convertSwitchplugPropsStructToWord(always)).toBe(59392);
});
