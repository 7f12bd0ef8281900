/*
 * Checks which sensors the charts tile reports while the device has named only some of its
 * sources, and which once it has named them all. The tile runs on a fake clock with a small
 * logbook object whose first answer is incomplete and whose second, a minute later, is whole.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { AccountManagementProvider } from '@app/cloud/account/account-management.provider';
import { SettingsProvider } from '@app/services/settings';
import type { TileItem } from '@core/model/dashboard-layout';
import { of } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { NEW_CATEGORY } from '../logbook-model';
import { type DeviceSources, LogbookProvider } from '../logbook.provider';
import { ChartsTile } from './charts-tile';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const source = (SourceID: number, SourceName: string) => ({ ...NEW_CATEGORY, SourceID, SourceName });
const item = (index: number, name: string, visible: boolean): TileItem => ({ index, name, visible });

it('keeps the choice of a sensor that a slow device has yet to name, and drops it once the device no longer has it', async () => {
  // Read anew at each call of getSensorCategories, so assigning it later changes the next answer.
  let device: DeviceSources = { categories: [], isWhole: false };
  const logbook = {
    getCategories: async () => [source(32768, 'Diary')],
    getSensorCategories: async () => device,
    readings: () => of(new Map()),
  };
  const settings = { usesCloud: signal(true), allSettings: () => ({ ChartDefaultRange: 1 }) };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService({ lang: 'en' }),
      { provide: SettingsProvider, useValue: settings },
      { provide: AccountManagementProvider, useValue: {} },
    ],
  });
  // The tile lists LogbookProvider among its own providers, which win over those of the testing
  // module, so it has to be replaced on the component.
  TestBed.overrideComponent(ChartsTile, {
    set: { template: '', imports: [], providers: [{ provide: LogbookProvider, useValue: logbook }] },
  });
  const fixture = TestBed.createComponent(ChartsTile);
  const list = vi.fn<(items: readonly TileItem[]) => void>();
  fixture.componentRef.setInput('items', { 101: item(101, 'Temperature', true), 104: item(104, 'pH', true) });
  fixture.componentRef.setInput('list', list);
  const listed = () => list.mock.lastCall?.[0].map(({ index }) => index);

  fixture.detectChanges();
  // Lets the timer that starts at 0 fire and the promises of the first listing settle.
  await vi.advanceTimersByTimeAsync(10);
  // The diary is the only source named so far; 101 and 104 are kept from the items and follow it.
  expect(listed()).toEqual([32768, 101, 104]);
  device = { categories: [source(101, 'Temperature')], isWhole: true };
  await vi.advanceTimersByTimeAsync(60_000);
  // Sources of the device stand before the user's own, and 104 is gone because a whole list keeps
  // nothing that it doesn't name.
  expect(listed()).toEqual([101, 32768]);
});
