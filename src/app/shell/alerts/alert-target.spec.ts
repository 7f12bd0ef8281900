import { expect, it } from 'vitest';
import { page } from '@app/navigation/page';
import { alertTarget } from './alert-target';
import type { AppAlert } from './app-alert';

const nothing = async () => class {};
for (const name of ['sensors', 'sensor-tabs', 'app-settings', 'feeding-tabs', 'reminder']) page(name, nothing);

it.each<[string, Partial<AppAlert>, unknown]>([
  [
    'a sensor, above the list of sensors',
    { type: 'sensor', resourceIndex: 2 },
    [
      ['sensors', {}],
      ['sensor-tabs', { index: 2 }],
    ],
  ],
  ['the page of an alert of the app', { type: 'syncFailed', linkPage: 'app-settings' }, [['app-settings', {}]]],
  ['the tab of the feeders', { type: 'feeder', resourceIndex: 1 }, [['feeding-tabs', { tab: 'feeder' }]]],
  ['the question about a reminder', { type: 'reminder', resourceIndex: 1 }, [['reminder', { confirm: 1 }]]],
  ['nothing', { type: 'powercut' }, undefined],
])('leads to %s', (_, alert, expected) => {
  const target = alertTarget({ color: 'danger', title: '', message: '', type: '', ...alert });
  expect(target?.visits.map(({ page, inputs }) => [page.name, inputs])).toEqual(expected);
});
