import { expect, it } from 'vitest';
import { joined } from '../apply-project';
import { LAMP_TYPES, type LampType, OTHER_LAMP } from './lamp-models';
import { type Outputs, projectOf, sourcesOf } from './lamp-project';

const { LIGHTBAR_CORVANE, LIRRA_KQ, ONETOTENV, LIGHTBAR_MIX } = LAMP_TYPES;

/** The third and fourth interface drive something else; the colours of the lightbar follow the channels backwards. */
const outputs: Outputs = {
  channelsCount: 32,
  interfacesCount: 8,
  channelOf: (output) => (output > 5 ? -1 : 9 - output),
  isFree: (output) => output !== 2 && output !== 3,
};

const lamp = (type: LampType, models: number[], isOnBus = false) => ({
  type,
  parts: models.map((model) => ({ model, length: 5, count: 1 })),
  isOnBus,
});

it.each<[what: string, lamp: ReturnType<typeof lamp>, keepsCurrent: boolean, channels: string]>([
  ['a lightbar', lamp(LIGHTBAR_CORVANE, [0]), false, '0:0 1:1 2:2 4:4 5:5'],
  ['a lightbar as it is', lamp(LIGHTBAR_CORVANE, [0]), true, '5:4 4:5 2:7 1:8 0:9'],
  ['a colour without a channel of its own', lamp(LIGHTBAR_CORVANE, [3]), true, '7:-1 6:-1 5:4 4:5 2:7 1:8 0:9'],
  ['a lightbar on the bus', lamp(LIGHTBAR_CORVANE, [0], true), false, '0:19 1:20 2:21 4:23 5:24'],
  ['no channel that the device lacks', lamp(LIGHTBAR_CORVANE, [17], true), false, '14:-1 17:-1 11:30'],
  ['the outputs of the RGB lightbar', lamp(LIGHTBAR_CORVANE, [7]), false, '4:4 5:5 6:6'],
  ['several lightbars, by colours', lamp(LIGHTBAR_MIX, [0, 17]), false, '0:0 1:1 2:2 4:4 5:5 11:11 14:14 17:17'],
  ['a luminaire', lamp(LIRRA_KQ, [12]), true, '0:0 1:1 2:2 3:3 4:4 5:5 6:6 7:7 8:8'],
  [
    'another lamp only where none else hangs',
    lamp(ONETOTENV, [OTHER_LAMP]),
    false,
    '0:0 1:1 2:-1 3:-1 4:4 5:5 6:-1 7:-1',
  ],
])('proposes channels for %s', (_, lamp, keepsCurrent, channels) => {
  const sources = sourcesOf(lamp, outputs, keepsCurrent);
  expect(sources.map((source) => `${source.output}:${source.AssignedIlluminationChannel}`).join(' ')).toBe(channels);
});

it('adds up what is driven together, and names it after the strongest', () => {
  const single = projectOf(lamp(LIGHTBAR_CORVANE, [0]), sourcesOf(lamp(LIGHTBAR_CORVANE, [0]), outputs, false));
  expect(single.LightMixes).toHaveLength(8);
  const twice = lamp(LIGHTBAR_MIX, [0, 0]);
  const mix = projectOf(twice, sourcesOf(twice, outputs, false));
  expect(mix.LightMixes).toEqual([]);
  const lumens = [single, mix].map(({ LightSources }) => LightSources.at(-1)!.MaxBrightnessLumen);
  expect(lumens).toEqual([1202, 2404]);

  const together = joined(single.LightSources.map((source) => ({ ...source, AssignedIlluminationChannel: 3 })));
  expect(together).toMatchObject([{ LightSourceID: 19, AssignedIlluminationChannel: 3 }]);
  expect(together[0]!.MaxBrightnessLumen).toBeCloseTo(5 * (5.6 + 22.8 + 240.4 + 224.2 + 11.6));
});
