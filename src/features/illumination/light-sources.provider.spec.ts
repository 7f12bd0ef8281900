import { TestBed } from '@angular/core/testing';
import { ApiResult, CloudClient, CloudError } from '@app/cloud/cloud-client';
import { LoggingProvider } from '@app/services/logging';
import { SettingsProvider } from '@app/services/settings';
import { RecordStore } from '@platform/record-store';
import { expect, it } from 'vitest';
import { LightSourceList } from './light-sources.provider';

const [HOUR, OLD, NEW] = [3600, [{ ID: 1 }], [{ ID: 2 }]];
const nothing = new CloudError('getLightsources', ApiResult.NODATA);
const lost = new CloudError('getLightsources', ApiResult.ERROR);

/** What the cloud answers, one request after the other; the stored copy is so many hours old. */
it.each<[what: string, age: number, firmware: number, answers: unknown[], shown: object[], asked: number]>([
  ['asks nobody for two days', 47, 730, [], OLD, 0],
  ['then asks the cloud', 49, 730, [NEW], NEW, 1],
  ['asks for other firmware', 1, 731, [NEW], NEW, 1],
  ['asks once more after a lost answer', 49, 730, [lost, NEW], NEW, 2],
  ['keeps an old list without an answer', 900, 730, [lost, lost], OLD, 2],
  ['takes no list of other firmware for it', 1, 731, [lost, lost], [], 2],
  ['asks no more when the cloud has none', 49, 730, [nothing], OLD, 1],
  ['believes an empty list', 49, 730, [[]], [], 1],
])('%s', async (_, age, firmware, answers, shown, asked) => {
  let [requests, stored] = [0, undefined as unknown];
  const copy = { lastUpdate: Date.now() / 1000 - age * HOUR, firmwareVersion: 730, lightSources: OLD };
  const send = () => {
    const answer = answers[requests++];
    return answer instanceof Error ? Promise.reject(answer) : Promise.resolve({ data: { apiLightsources: answer } });
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: CloudClient, useValue: { send } },
      { provide: LoggingProvider, useValue: { log: () => undefined } },
      { provide: SettingsProvider, useValue: { allSettings: () => ({}) } },
      {
        provide: RecordStore,
        useValue: { getAll: () => Promise.resolve([copy]), setAll: (all: object) => Promise.resolve((stored = all)) },
      },
    ],
  });
  expect(await TestBed.inject(LightSourceList).getLightsourcesArray(firmware)).toEqual(shown);
  expect([requests, !!stored]).toEqual([asked, shown === NEW]);
});
