import { expect, it } from 'vitest';
import { page } from '@app/navigation/page';
import { alertTarget } from './alert-target';
import type { AppAlert } from './app-alert';

const nothing = async () => class {};
for (const name of ['sensors', 'sensor-tabs', 'app-settings']) page(name, nothing);

it.each<[string, Partial<AppAlert>, unknown]>([
  [
    'a sensor, above the list of sensors',
    { type: 'sensor', resourceIndex: 2 },
    [
      ['sensors', {}],
      ['sensor-tabs', { index: 2 }],
    ],
  ],
  ['nothing, since there is no such page', { type: 'syncFailed', linkPage: 'castle-in-the-air' }, undefined],
  ['the page of an alert of the app', { type: 'syncFailed', linkPage: 'app-settings' }, [['app-settings', {}]]],
  ['nothing', { type: 'powercut' }, undefined],
])('leads to %s', (_, alert, expected) => {
  const target = alertTarget({ color: 'danger', title: '', message: '', type: '', ...alert });
  expect(target?.visits.map(({ page, inputs }) => [page.name, inputs])).toEqual(expected);
});
