import { sampleLightSources } from '@simulator/cloud/light-sources';
import { expect, it } from 'vitest';
import { getLightMixProject, projectOfLuminaire, scaled } from './light-mix-project';
import { calcRGBFromWavelength, kelvinOf, lightOf, spectrumOf } from './light-spectrum';

const lights = new Map(sampleLightSources().map(({ ID, spectrum }) => [ID, lightOf(spectrum)]));

it.each(Array.from({ length: 21 }, (_, id) => [id]))('mixes what template %i is named after', (id) => {
  const { LightSources, LightMixes, Name } = getLightMixProject(id)!;
  const sources = LightSources.map((source) => scaled(source, 6));
  // As the channels keep it: watts or whole lumens.
  const temperatureOf = ({ LightSourceBrightnesses }: (typeof LightMixes)[number]) =>
    kelvinOf(
      sources.map((source, i) => {
        const light = lights.get(source.LightSourceID)!;
        const { BrightnessDefinitionIsWatt: isWatts, MaxBrightnessLumen, MaxBrightnessWatt } = source;
        const watts = isWatts ? MaxBrightnessWatt : Math.round(MaxBrightnessLumen) * light.wattsPerLumen;
        return { light, watts, brightness: LightSourceBrightnesses[i]!.Brightness };
      }),
    ) ?? 0;
  const noon = LightMixes[LightMixes.length / 2]!;
  expect(Name).toMatch(new RegExp(` ${noon.Name}$`));
  for (const mix of [LightMixes[0]!, noon]) {
    const named = parseInt(mix.Name);
    expect(Math.abs(temperatureOf(mix) - named)).toBeLessThanOrEqual(0.05 * named);
  }
});

it('hands out templates that nobody else changes, and scales those of luminaires by their length', () => {
  expect([getLightMixProject(-1), getLightMixProject(21), projectOfLuminaire(23)]).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
  expect(getLightMixProject(9)!.LightSources).not.toBe(getLightMixProject(9)!.LightSources);
  const watts = [9, 108, 104].map(
    (id) => (id === 9 ? getLightMixProject(9) : projectOfLuminaire(id))!.LightSources[0]!.MaxBrightnessWatt,
  );
  expect(watts.map((watt) => watt / watts[0]!)).toEqual([1, 4, 6]);
  const { LightMixes } = getLightMixProject(0)!;
  expect(LightMixes.map(({ Time }) => Time / 60)).toEqual([5, 6, 7, 9, 15, 17, 18, 19]);
  expect(LightMixes[1]!.LightSourceBrightnesses.map(({ Brightness }) => Brightness)).toEqual([0, 3, 13.5, 38.5, 100]);
});

it('knows no temperature of darkness, and nothing to see in light that nobody sees', () => {
  const infrared = lightOf([
    { x: 800, y: 0 },
    { x: 850, y: 1 },
    { x: 900, y: 0 },
  ]);
  const white = { light: lights.get(17)!, watts: 1 };
  const kelvins = [[], [{ ...white, brightness: 0 }], [{ light: infrared, watts: 1, brightness: 100 }]].map(kelvinOf);
  expect([...kelvins, infrared.wattsPerLumen, infrared.colour]).toEqual([null, null, null, 0, '#000000']);
  // However bright it is.
  expect([1, 45.5, 100].map((brightness) => kelvinOf([{ ...white, brightness }]))).toEqual(
    Array(3).fill(kelvinOf([{ ...white, brightness: 7 }])),
  );
  const curve = spectrumOf([{ light: lights.get(54)!, watts: 3, brightness: 2 }]);
  const strongest = curve.indexOf(Math.max(...curve));
  expect([Math.max(...curve), 360 + 2 * strongest]).toEqual([1, 462]);
});

it.each([
  [379.5, '#000000'],
  [380, '#4d004d'],
  [450, '#0033ff'],
  [500, '#00ff80'],
  [600, '#ffb100'],
  [780, '#4d0000'],
])('shows %f nm as %s', (wavelength, colour) => expect(calcRGBFromWavelength(wavelength).toHex()).toBe(colour));
