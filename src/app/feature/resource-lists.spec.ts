import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { Loader } from '@app/services/loader';
import * as simulated from '@simulator/features';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { resourcesOf } from './feature';
import { type ResourceKindName, ResourceLists } from './resource-lists';

/** The lists of a device. What a feature gives is loaded before, since that takes real time. */
async function listsOf(model: Parameters<typeof connect>[0], firmwareVersion?: number) {
  TestBed.configureTestingModule({ providers: [provideTranslateService({ lang: 'en' })] });
  const loader = TestBed.inject(Loader);
  const features = await import('@features/index');
  await Promise.all(resourcesOf(features).map((kind) => loader.load<unknown>(kind)));
  const options = { features: Object.values(simulated), ...(firmwareVersion && { firmwareVersion }) };
  const { device, outcome } = await connect(model, options);
  device.sensorDescriptionTranslations = { TEMPERATURE: { NAME: 'Temperature' }, COND_S: { NAME: 'Conductivity' } };
  return (kind: ResourceKindName, index?: number) => outcome(TestBed.inject(ResourceLists).of(device, kind, index));
}

it('tells other features what a device has, and where it keeps what it measures', async () => {
  const list = await listsOf('Medrix4');
  const [refugium, second] = await list('timers');
  expect([refugium, second]).toEqual([
    { index: 0, name: 'Timer 1', description: 'Refugium' },
    { index: 1, name: 'Timer 2', description: '' },
  ]);
  expect(await list('timers', 1)).toEqual([second]);
  expect((await list('switches')).slice(1, 3)).toMatchObject([
    { name: 'Switch 2', description: 'Heater' },
    { name: 'Switch 3', description: 'Chiller' },
  ]);
  const sensors = await list('sensors');
  expect(sensors[3]).toEqual({
    index: 3,
    name: 'Conductivity 1',
    description: '',
    measured: {
      source: 104,
      units: ['mS', 'PSU', 'kg/L'],
      decimals: [1, 1, 4],
      shownDecimals: [1, 1, 3],
      shownUnit: 0,
      color: '#f7a35c',
    },
  });
  // A virtual one.
  expect(sensors[5]).toMatchObject({ name: 'Temperature 2', measured: undefined });
  expect((await list('feeders')).slice(0, 2)).toMatchObject([
    { name: 'Feeder 1', description: 'Flakes' },
    { name: 'Feeder 2', description: '' },
  ]);
  expect((await list('reminders'))[1]).toMatchObject({ name: 'Reminder 2', description: 'Change the water' });
  expect(await list('webcams' as ResourceKindName)).toEqual([]);
});

it.each([
  [134, undefined],
  [135, { source: 0, shownUnit: 0, color: '#93c2ef' }],
])('tells that a dosing pump with firmware %i keeps of its temperature: %o', async (firmware, measured) => {
  const list = await listsOf('Roder2', firmware);
  expect(await list('sensors')).toMatchObject([{ index: 0, measured }]);
});

it('translates what luminaires call their LEDs', async () => {
  const list = await listsOf('KQ8');
  TestBed.inject(TranslateService).setTranslation(
    'en',
    { MAINTENANCE: { LIRRA_COLORS: { COLOR9: 'Deep blue' } } },
    true,
  );
  const [first] = await list('illumination');
  expect(first).toMatchObject({ name: 'ILLUMINATION.ILLUMINATION 1', description: 'Deep blue' });
  expect(await list('variableIlluminations')).toEqual([]);
});
