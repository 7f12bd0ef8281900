import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ESPChipModel } from '@core/model/wifi-module';
import { Http } from '@platform/http';
import { KeyValueStore } from '@platform/key-value-store';
import { BUILTIN_FIRMWARE_COLLECTION } from './builtin-firmware';
import { FirmwareCollection } from './firmware-collection';

const MINUTE = 60_000;
const NOW = 1_800_000_000_000;
const medrix4 = (Version: number) => ({ DeviceClass: 8, ProductID: [23], Version });
const reply = (body: unknown, init?: ResponseInit) => new Response(JSON.stringify(body), init);
const newer = () => reply({ ...BUILTIN_FIRMWARE_COLLECTION, QuarvDevice: [medrix4(800)] });

const send = vi.fn(async () => newer());
let stored: Record<string, unknown> | undefined;

beforeEach(() => {
  vi.useFakeTimers({ now: NOW });
  send.mockClear();
  const store = {
    get: async () => stored,
    set: async (_: string, value: Record<string, unknown>) => (stored = value),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: KeyValueStore, useValue: store },
      { provide: Http, useValue: { send } },
    ],
  });
});
afterEach(() => vi.useRealTimers());

async function startWith(minutesSinceDownload: number): Promise<FirmwareCollection> {
  stored = { QuarvFirmwareCollectionDownloadTimestamp: (NOW - minutesSinceDownload * MINUTE) / 1000 };
  const firmware = TestBed.inject(FirmwareCollection);
  await vi.advanceTimersByTimeAsync(0);
  return firmware;
}

it.each([
  // minutes since the last download, minutes until the next one
  [59, 1],
  [60, 0],
  [-5, 0],
])('renews a catalogue of %s minutes ago in %s minutes, and then daily', async (age, due) => {
  const firmware = await startWith(age);
  await firmware.renew();
  expect(send).toHaveBeenCalledTimes(due ? 0 : 1);
  await vi.advanceTimersByTimeAsync(due * MINUTE);
  expect(send).toHaveBeenCalledTimes(1);
  await vi.advanceTimersByTimeAsync(24 * 60 * MINUTE);
  expect(send).toHaveBeenCalledTimes(2);
});

it('uses of a damaged catalogue what is sound in it', async () => {
  const firmware = await startWith(60);
  const QuarvDevice = [null, 7, { Version: '9' }, { ...medrix4(800), ProductID: [23, null] }, { Version: 801 }];
  const EspModule = { Firmware: { ESP32: null, ESP8266: { Version: 9000, DownloadUrl: [null, {}] } }, Filesystem: 1 };
  send.mockImplementationOnce(async () => reply({ QuarvDevice, EspModule }));
  await firmware.renew();
  expect([firmware.latestVersion(23), firmware.ofModule(ESPChipModel.CHIP_ESP32).Version]).toEqual([800, 7613]);
  expect(firmware.ofModule(ESPChipModel.CHIP_ESP8266)).toMatchObject({ Version: 9000, DownloadUrl: [], Checksum: [] });
});

it('uses a download from then on, over restarts too', async () => {
  const firmware = await startWith(60);
  expect([firmware.latestVersion(23), firmware.latestVersion(999)]).toEqual([754, 0]);
  await firmware.renew();
  expect([firmware.latestVersion(23), firmware.latestVersion(63)]).toEqual([800, 800]);
  expect(stored).toMatchObject({ QuarvFirmwareCollectionDownloadTimestamp: NOW / 1000 });
});

it.each([
  ['404: gone', () => reply({}, { status: 404, statusText: 'gone' })],
  ['Received JSON has wrong type', () => reply({ QuarvDevice: [] })],
  ['no host', () => Promise.reject(new Error('no host'))],
])('keeps its catalogue when the download fails with "%s", and tries again in an hour', async (message, answer) => {
  const firmware = await startWith(60);
  send.mockImplementationOnce(async () => answer());
  await expect(firmware.renew()).rejects.toThrow(message);
  expect(firmware.catalogue()).toBe(BUILTIN_FIRMWARE_COLLECTION);
  await vi.advanceTimersByTimeAsync(60 * MINUTE);
  expect(firmware.latestVersion(23)).toBe(800);
});
