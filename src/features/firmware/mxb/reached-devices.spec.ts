import { expect, it } from 'vitest';
import { mayStart, reachedDevices } from './reached-devices';

const [POWER_BAR, EXPANSION_BOX, DISPLAY, POWER_HUB] = [2, 3, 6, 7];
const CONTROLLER = { isOutdoor: false, isBuiltIn: false };
const OUTDOOR = { isOutdoor: true, isBuiltIn: false };
const BUILT_IN = { isOutdoor: true, isBuiltIn: true };
const [FOR_BARS, FOR_DISPLAYS] = ['MXBFILE-06', 'MXBFILE-05'];

it.each([
  [[], CONTROLLER, FOR_BARS, 0, true],
  [[POWER_BAR], CONTROLLER, FOR_BARS, 1, true],
  [[POWER_HUB], CONTROLLER, FOR_BARS, 1, true],
  [[EXPANSION_BOX], CONTROLLER, FOR_BARS, 1, false],
  [[undefined], CONTROLLER, FOR_BARS, 1, false],
  [[POWER_BAR, POWER_BAR], CONTROLLER, FOR_BARS, 2, false],
  [[DISPLAY], CONTROLLER, FOR_BARS, 1, false],
  [[DISPLAY], OUTDOOR, FOR_BARS, 0, true],
  [[DISPLAY, POWER_BAR], OUTDOOR, FOR_BARS, 1, true],
  [[DISPLAY, DISPLAY], OUTDOOR, FOR_DISPLAYS, 1, true],
  [[DISPLAY], BUILT_IN, FOR_DISPLAYS, 1, true],
  [[DISPLAY, POWER_BAR], BUILT_IN, FOR_DISPLAYS, 2, false],
])('with the types %s on the bus of %o, a file %s reaches %s: may start %s', (types, master, name, count, starts) => {
  const found = types.map((Type) => ({ Type }));
  const reached = reachedDevices(found, { ...master, name });
  expect([reached.length, mayStart(reached, { name })]).toEqual([count, starts]);
});
