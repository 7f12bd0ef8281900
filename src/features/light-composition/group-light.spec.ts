import { lightOf } from '@core/model/light-spectrum';
import type { IlluminationChannelPara } from '@features/illumination/multichannel.provider';
import { sampleLightSources } from '@simulator/cloud/light-sources';
import { expect, it } from 'vitest';
import { coloursOf, lampsOf, withShiftedColour } from './group-light';

/** One that shines at a single wavelength. */
const lamp = (at: number) => ({
  light: lightOf([-1, 0, 1].map((distance) => ({ x: at + distance, y: distance ? 0 : 1 }))),
  watts: 1,
});

it.each([
  ['makes it bluer', [450, 650], [20, 50], 700, [94, 0]],
  ['makes nothing brighter than full', [450, 555], [40, 50], 700, [100, 27]],
  ['makes it redder', [450, 650], [20, 50], -100, [10, 74]],
])('%s', (_, wavelengths, levels, shift, moved) =>
  expect(withShiftedColour(wavelengths.map(lamp), levels, shift)).toEqual(moved),
);

it('gives a dark point the colour of the nearest light, also across midnight', () => {
  const points = [60, 600, 1200].map((time, i) => ({ time, levels: [i % 2 ? 50 : 0, i === 2 ? 50 : 0] }));
  const colours = coloursOf(points, [lamp(450), lamp(600)]);
  expect(colours[0]).toBe(colours[2]);
  expect(new Set(colours).size).toBe(2);
  expect(coloursOf([{ time: 0, levels: [0] }], [lamp(450)])).toEqual([undefined]);
});

it('knows the light of a group only when it knows all that shine in it', () => {
  const sources = sampleLightSources();
  const channel = (LightSourceID: number, RadiationPower: number | null, RadiationIsmWperW = false) =>
    ({ LightSourceID, RadiationPower, RadiationIsmWperW }) as IlluminationChannelPara;
  const watts = (...members: IlluminationChannelPara[]) =>
    lampsOf(members, sources)?.map(({ watts }) => Number(watts.toPrecision(2)));
  expect(watts(channel(19, 272), channel(13, 4.92, true), channel(255, 0))).toEqual([0.78, 4.9, 0]);
  expect(watts(channel(19, 272), channel(99, 5))).toBeUndefined();
  expect(watts(channel(19, 0))).toBeUndefined();
  expect(lampsOf([channel(19, 272)], [])).toBeUndefined();
});
