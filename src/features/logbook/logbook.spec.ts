/*
 * Tests the logbook from its page down to its storage against a simulated cloud. Each test starts
 * with a new cloud and a fixed date, and opens the logbook on one or two phones, which have their
 * own store and providers but share the cloud. Changes are made through the tabs' provider, and
 * the results are compared with what the cloud holds, with the requests it got and with what the
 * user was told. Queued faults by name of request make the cloud fail, wait or stay silent.
 */
import { createEnvironmentInjector, EnvironmentInjector, runInInjectionContext } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { ResourceLists } from '@app/feature/resource-lists';
import { WriteAccess } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { DEVICE } from '@app/services/current-device';
import { LoggingProvider } from '@app/services/logging';
import { LogbookStorage } from '@app/services/logbook-storage';
import { OverlaysProvider } from '@app/services/overlays';
import { SettingsProvider } from '@app/services/settings';
import { Family } from '@core/model/family';
import { DeviceTime } from '@core/model/device-time';
import { readingsOf } from '@core/model/logbook-readings';
import { RecordStore } from '@platform/record-store';
import { Cloud, encipher } from '@simulator/cloud';
import type { SimulatedDevice } from '@simulator/device-types';
import { of } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { cloudBeside } from '../../../tests/cloud-beside';
import { NEW_CATEGORY, NEW_EVENT } from './logbook-model';
import { LogbookTabsProvider } from './logbook-tabs.provider';
import { LogbookProvider } from './logbook.provider';
import { LogbookEventsPage } from './pages/logbook-events';

/** Milliseconds, since a busy machine takes its time. */
const PATIENCE = 20_000;
const CLOUD_ID = 7;
/**
 * Seconds ahead of UTC, the same for every day of a test, as the device gives a single offset.
 */
const BERLIN = 3600;
const MINUTE = 60;
const [ALKALINITY, DIARY] = [32768, 32769];

let cloud: Cloud;
/**
 * What the user was told, in order: 'saved' for the toast, otherwise the second part of an alert's
 * key, such as ALERT_READ_FAILED.
 */
let told: string[];
/** In the modal. */
let entered: typeof NEW_EVENT;
/** To the question whether to try again. */
let answers: { retry(): void; giveUp(): void }[];

beforeEach(() => {
  // Only the date is faked. It stands still until a test moves it, while the timeouts of delayed
  // answers and of waitFor run in real time. Noon UTC is 13:00 at the tank.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2027, 0, 20, 12) });
  cloud = new Cloud();
  cloud.add({ name: 'Reef tank', cloudId: CLOUD_ID } as SimulatedDevice, 23);
  told = [];
  answers = [];
  const settings = { MyQuarvUser: 'anna@example.com', MyQuarvPassphrase: encipher('Reef2025') };
  const present = () => () => undefined;
  const overlays = {
    loadingMessage: { present, showAlert: (answer: (typeof answers)[0]) => answers.push(answer) },
    saveChangesMessage: { present },
    changesSavedToast: () => told.push('saved'),
  };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService({ lang: 'en' }),
      cloudBeside(cloud),
      { provide: SettingsProvider, useValue: { allSettings: () => settings, accept: () => undefined } },
      { provide: LoggingProvider, useValue: { log: () => true } },
      { provide: OverlaysProvider, useValue: overlays },
      { provide: Modals, useValue: { open: async () => entered } },
      { provide: WriteAccess, useValue: { granted: () => true } },
      { provide: Alerts, useValue: { tell: async (text: string) => told.push(text.split('.')[1]!) } },
    ],
  });
  TestBed.inject(TranslateService).setTranslation('en', { LOGBOOK: { EXAMPLE_DATA: {} } });
});
// One test fakes the timers as well, so this must bring back more than the date.
afterEach(() => void vi.useRealTimers());

/** A phone with a store of its own, on which the logbook is open. */
async function phone() {
  const records = new Map<string, unknown>();
  // Keys are compared as text and both ends belong to the range. Reading and removing share this,
  // so a removal hits just what a reading of the same range would give.
  const within = (first: string, last: string) =>
    [...records.keys()].sort().filter((key) => key >= first && key <= last);
  const store = {
    getAll: async (first: string, last: string) => within(first, last).map((key) => records.get(key)),
    setAll: async (added: object) => Object.entries(added).forEach(([key, record]) => records.set(key, record)),
    removeAll: async (first: string, last: string) => within(first, last).forEach((key) => records.delete(key)),
  };
  // The provider shows a sensor only if the cloud has a source with this id, 101. With one
  // decimal, a value of 1.5 is 15 in the cloud.
  const temperature = {
    source: 101,
    units: ['°C', '°F'],
    decimals: [1, 1],
    shownDecimals: [1, 1],
    shownUnit: 0,
    color: '#000000',
  };
  const sensors = [{ index: 0, name: 'Temperature 1', description: '', measured: temperature }];
  // Family and firmware must be ones for which the device keeps measurements; otherwise the
  // provider gives no sensor categories and phone() would wait in vain.
  const device = { family: Family.Medrix4, firmwareVersion: 753, myQuarvID: CLOUD_ID, utcOffsetInSeconds: BERLIN };
  // Provided here and not in the TestBed, so that each call makes new instances and two phones
  // know of each other only through the cloud. The kinds besides sensors answer with empty lists,
  // which counts as an answer: nothing is missing.
  const injector = createEnvironmentInjector(
    [
      LogbookProvider,
      LogbookStorage,
      LogbookTabsProvider,
      { provide: RecordStore, useValue: store },
      { provide: DEVICE, useValue: device },
      { provide: ResourceLists, useValue: { of: (_: unknown, kind: string) => of(kind === 'sensors' ? sensors : []) } },
    ],
    TestBed.inject(EnvironmentInjector),
  );
  const tabs = injector.get(LogbookTabsProvider);
  await tabs.readPage();
  // The sensor's category can come later than the page, and recorded() relies on it being there,
  // as it takes the first series.
  await vi.waitFor(() => expect(tabs.sensorCategories()).toHaveLength(1), PATIENCE);
  return { tabs, records, injector, storage: injector.get(LogbookStorage) };
}

const pass = (minutes: number) => vi.setSystemTime(Date.now() + minutes * MINUTE * 1000);
/**
 * As text in the tank's time: at the start of a test, time(2) is 13:00 on 18 January.
 */
const time = (daysAgo: number) => DeviceTime.unixToIso8601(Date.now() / 1000 - daysAgo * 86_400, BERLIN);
/**
 * Read directly and not through a phone, so that a check sees what was really stored.
 */
const logbook = () => cloud.devices[0]!.logbook;
const entries = (sourceIDs: number[]) =>
  logbook()
    .get({ sourceIDs })
    .filter(({ Status }) => Status !== 4);
const asked = (name: string) =>
  cloud.requests.filter((request) => request['X-ActionType'] === name).map((request) => request['X-ActionParams']!);

/** Reads what a sensor has recorded in the period shown, and tells it as the cloud has it. */
async function recorded({ tabs }: Awaited<ReturnType<typeof phone>>) {
  // The shown period and the times of a series are in the tank's wall clock, but reading and the
  // cloud's timestamps use UTC. Hence the offset is taken off here and again from each time below.
  const { from, to } = tabs.shownPeriod();
  void tabs.recorded.read([101], { from: from - BERLIN, to: to - BERLIN });
  await vi.waitFor(() => expect(tabs.recorded.loading()).toBe(false), PATIENCE);
  const [series] = tabs.recorded.series(tabs.sensorCategories());
  // Brings the values to the whole numbers of the cloud, 1.5 to 15; rounding removes what floating
  // point leaves over.
  return Array.from(series!.times, (time, i) => [time - BERLIN, Math.round(series!.values[i]! * 10)]);
}

it('shows on two phones what the cloud has, after a hundred changes in turns', async () => {
  const phones = [await phone(), await phone()];
  for (let turn = 0; turn < 100; turn++) {
    const { tabs } = phones[turn % 2]!;
    // A hundred turns of 17 minutes are 28 hours and 20 minutes, so the logbook also passes
    // midnight on the way.
    pass(17);
    // The other phone has written in the turn before, so this one must learn of it before it
    // changes anything.
    await tabs.readPage();
    const own = tabs.events().filter(({ SourceID }) => SourceID === ALKALINITY);
    const one = own[turn % own.length]!;
    // Of five turns one removes, one changes a value, one moves an entry and two add. That is 40
    // added and 20 removed in all, which keeps entries at hand to choose from. Five is odd, so
    // each phone comes to make every kind of change.
    if (turn % 5 === 0) tabs.removeEvent(one);
    else if (turn % 5 === 1) tabs.changeEvent({ ...one, floatValue1: turn / 10 });
    // Also out of the last month.
    else if (turn % 5 === 2) tabs.changeEvent({ ...one, time_ISO8601: time(turn) });
    else tabs.addEvent({ ...NEW_EVENT, SourceID: ALKALINITY, time_ISO8601: time(turn % 20), floatValue1: 7 });
    // Turns 3, 13, 23 and so on are all odd, so only the second phone touches the sensor's
    // readings, by turns removing and correcting one. The first can know of that only from the
    // cloud.
    if (turn % 10 === 3) {
      await recorded(phones[turn % 2]!);
      const [series] = tabs.recorded.series(tabs.sensorCategories());
      const reading = series!.event(series!.times.length - turn);
      if (turn % 20 === 3) tabs.recorded.remove(reading);
      else tabs.recorded.correct({ ...reading, floatValue1: 1.5 }, series!.category);
    }
    await tabs.writePage();
  }
  expect(new Set(told)).toEqual(new Set(['saved']));

  for (const phone of phones) {
    await phone.tabs.readPage();
    const { from, to } = phone.tabs.shownPeriod();
    // The cloud also holds entries that were moved or added outside the shown period, which the
    // phones rightly don't list.
    const isShown = ({ Timestamp }: { Timestamp: number }) => Timestamp >= from - BERLIN && Timestamp <= to - BERLIN;
    const ofCloud = entries([ALKALINITY]).filter(isShown);
    const known = phone.tabs.events().filter(({ SourceID }) => SourceID === ALKALINITY);
    // Sorted text makes the order irrelevant, while the ids in it show that no entry still has a
    // temporary one.
    const content = (all: readonly { ID: number | null; Timestamp: number; Value1?: number }[]) =>
      all.map(({ ID, Timestamp, Value1 }) => `${ID} ${Timestamp} ${Value1}`).sort();
    expect(content(known)).toEqual(content(ofCloud));
    const readings = entries([101]).filter(isShown);
    expect(await recorded(phone)).toEqual(
      readings.map(({ Timestamp, Value1 }) => [Timestamp, Value1]).sort(([one], [other]) => one! - other!),
    );
  }
}, 60_000);

it.each(['fails', 'lost'])('saves everything once when each answer %s at first', async (fault) => {
  const { tabs } = await phone();
  const before = entries([ALKALINITY, DIARY]).length;
  // The provider repeats only reading by itself. The three writing requests are sent once, so
  // their faults reach the page, and the next save must find out what the cloud already has.
  for (const name of ['setSourcedetails', 'removeSourcedetails', 'setMeasurementValues', 'getSourcedetails'])
    cloud.faults[name] = [{ [fault]: true }];
  tabs.addCategory({ ...NEW_CATEGORY, SourceName: 'Calcium', SensorType: 1 });
  const added = tabs.categories().at(-1)!;
  // The category has only a temporary id yet. The comparison and the entry below refer to it, and
  // both must follow when the cloud gives the real one.
  tabs.compares.set([added.SourceID]);
  tabs.removeCategory(tabs.categories().find(({ SourceName }) => SourceName === 'Water change')!);
  tabs.addEvent({ ...NEW_EVENT, SourceID: added.SourceID, time_ISO8601: time(1), floatValue1: 420 });
  tabs.addEvent({ ...NEW_EVENT, SourceID: DIARY, time_ISO8601: time(2), extendedPara: { Title: 'New coral' } });
  while (tabs.savable()) await tabs.writePage();

  expect(told).toEqual(['ALERT_WRITE_FAILED', 'ALERT_WRITE_FAILED', 'saved']);
  const names = logbook()
    .getSources(true, false)
    .map(({ SourceName }) => SourceName);
  expect(names).toEqual(['Alkalinity', 'Diary', 'Never shown', 'Calcium']);
  const calcium = tabs.categories().at(-1)!.SourceID;
  expect(tabs.compares()).toEqual([calcium]);
  // Two decimals make 420 into 42000. The list must match in length too, so an entry stored twice
  // would fail here.
  expect(entries([calcium])).toMatchObject([{ Value1: 42000 }]);
  // Only the diary's entry is added to these two sources; the other new one is under Calcium.
  expect(entries([ALKALINITY, DIARY])).toHaveLength(before + 1);
  // Entries that the cloud hasn't numbered have ids below zero, which the provider sends as null.
  expect(tabs.events().every(({ ID }) => ID > 0)).toBe(true);
});

it('changes and removes what was saved although it could not be read again since', async () => {
  const { tabs } = await phone();
  tabs.addEvent({ ...NEW_EVENT, SourceID: ALKALINITY, time_ISO8601: time(1), floatValue1: 7 });
  tabs.addEvent({ ...NEW_EVENT, SourceID: ALKALINITY, time_ISO8601: time(2), floatValue1: 8 });
  // The save itself looks at the categories first.
  cloud.faults['getSourcedetails'] = [{}, ...Array(6).fill({ fails: true })];
  await tabs.writePage();
  expect([tabs.savable(), told]).toEqual([false, ['saved']]);
  // Changing and removing them works only if the phone has learned their ids from the cloud,
  // although the reading after the save failed. Otherwise the change would arrive as a further
  // entry.
  const [first, second] = tabs.events().slice(-2);
  tabs.changeEvent({ ...first!, floatValue1: 9 });
  tabs.removeEvent(second!);
  await tabs.writePage();
  // What is left is the first entry with its new value, 9 stored as 900; the second is gone.
  expect(entries([ALKALINITY]).filter(({ ID }) => ID! < 1000)).toMatchObject([{ Value1: 900 }]);
});

it('keeps what it has, and says so, when one source can’t be read, and reads the wider period with the next try', async () => {
  const { tabs } = await phone();
  const { from, to } = tabs.shownPeriod();
  const [entry] = tabs.events();
  // Not saved in this test, so the removal exists only on the phone and has to outlast both the
  // failed and the successful reading.
  tabs.removeEvent(entry!);
  const before = tabs.events();
  const wider = { from: from - 90 * 86_400, to };
  cloud.faults['getMeasurementValuesLogbook'] = [{ status: 400, source: DIARY }, ...Array(5).fill({ status: 400 })];
  // Unlike 901, which the provider takes for an empty answer, 902 is passed on as a failure.
  cloud.faults['getMeasurementValuesLogbook'].push({ status: 902, source: DIARY });
  // Entries and period must stay together: a new period with the old entries would look as if
  // nothing had been recorded in the added days.
  expect([await tabs.changeRange(wider), told, tabs.events(), tabs.shownPeriod().from]).toEqual([
    false,
    ['ALERT_READ_FAILED'],
    before,
    from,
  ]);
  cloud.faults['getMeasurementValuesLogbook'] = [];
  expect(await tabs.changeRange(wider)).toBe(true);
  expect(tabs.events().length).toBeGreaterThan(before.length + 10);
  // What was deleted stays so.
  expect(tabs.events()).not.toContainEqual(expect.objectContaining({ ID: entry!.ID }));
  // From here on only new requests count. The narrower period lies within the one just read, so
  // going back needs none.
  cloud.requests.length = 0;
  expect(await tabs.changeRange({ from, to })).toBe(true);
  expect(cloud.requests).toEqual([]);
});

it('asks only for days that it doesn’t know and for what has changed since', async () => {
  const one = await phone();
  await recorded(one);
  pass(24 * 60);
  cloud.requests.length = 0;
  await one.tabs.readPage();
  await recorded(one);
  const [request] = asked('getMeasurementValuesLogbook').filter(({ sourceIDs }) => sourceIDs![0] === 101);
  const yesterday = Date.UTC(2027, 0, 20, 12) / 1000;
  const today = DeviceTime.days({ from: Date.now() / 1000, to: Date.now() / 1000 }, BERLIN);
  const missingPeriods = [{ From: today.from, To: today.to }];
  // The provider asks from one second after the last change it knows of. Here that is 11:00:00 UTC
  // of the day before, so 11:00:01 is sent, and of the days only today is missing.
  expect(request).toMatchObject({ lastModified: yesterday - 3600 + 1, missingPeriods });
  await one.storage.remove(CLOUD_ID);
  // Nothing may remain under a key that the removal doesn't reach.
  expect(one.records.size).toBe(0);
});

/** So many days until now, by the time of the world. */
const lastDays = (days: number) => {
  const to = Math.floor(Date.now() / 1000);
  return { from: to - days * 86_400, to };
};

it('stores the comment that another phone has changed', async () => {
  const { storage } = await phone();
  // An id that this file uses nowhere else, so that the storage starts without entries for it.
  const source = { cloudId: CLOUD_ID, utcOffset: BERLIN, source: DIARY + 100 };
  const now = Date.now() / 1000;
  const period = DeviceTime.days({ from: now, to: now }, BERLIN);
  // Id and time stay the same and only the comment differs, so a merge that keeps the entry it
  // already has would fail.
  for (const Comment of ['new pump', 'new filter']) {
    const entry = { ID: 1, SourceID: source.source, Timestamp: now, Details: 0, Comment };
    await storage.updateData(source, period, readingsOf([entry]), now);
  }
  expect((await storage.getData(source, period)).others.get(1)).toEqual({ Comment: 'new filter' });
});

it('shows a correction that the cloud has, also before it has told it again', async () => {
  const { recorded, sensorCategories } = (await phone()).tabs;
  const readings = () => recorded.series(sensorCategories())[0]!;
  const answered = () => vi.waitFor(() => expect(recorded.loading()).toBe(false), PATIENCE);
  recorded.need([101], lastDays(2));
  await answered();
  const reading = readings().event(readings().times.length - 1);
  recorded.correct({ ...reading, floatValue1: 1.5 }, readings().category);
  cloud.faults['setMeasurementValues'] = [{ status: 902 }];
  // Writing isn't repeated by the provider, so one fault is enough to make the save fail. The
  // correction must then remain, or the second save would have nothing to send.
  await expect(recorded.save()).rejects.toThrow();
  expect(recorded.changes()).toHaveLength(1);
  await recorded.save();
  expect(recorded.changes()).toEqual([]);
  expect(entries([101]).find(({ ID }) => ID === reading.ID)).toMatchObject({ Value1: 15 });

  // Collects each newest value that was visible while the wider period is read. The answer comes
  // 100 ms late and is polled every 5 ms, so an old value that shows up only for a moment is
  // caught as well.
  const seen = new Set([readings().values.at(-1)]);
  cloud.faults['getMeasurementValuesLogbook'] = [{ delay: 100 }];
  recorded.need([101], lastDays(9));
  await vi.waitFor(
    () => {
      seen.add(readings().values.at(-1));
      expect(recorded.loading()).toBe(false);
    },
    { interval: 5, timeout: PATIENCE },
  );
  expect([...seen]).toEqual([1.5]);
});

it('shows what was chosen last, reads only what it lacks, and after a failure goes on with what it had', async () => {
  const { tabs } = await phone();
  const { recorded } = tabs;
  const categories = [...tabs.sensorCategories(), ...tabs.categories().slice(0, 2)];
  const counts = () => recorded.series(categories).map(({ times }) => times.length);
  const answered = () => vi.waitFor(() => expect(recorded.loading()).toBe(false), PATIENCE);
  cloud.faults['getMeasurementValuesLogbook'] = [{ delay: 200 }];
  recorded.need([101], lastDays(60));
  // The fault leaves the queue when the cloud takes the request. Only then is the first reading
  // surely under way, and the next choice really overtakes it.
  await vi.waitFor(() => expect(cloud.faults['getMeasurementValuesLogbook']).toEqual([]), PATIENCE);
  recorded.need([101, ALKALINITY], lastDays(9));
  await answered();
  // Longer than the 200 ms of the delayed answer, so that it has arrived before the counting.
  await new Promise((resolve) => setTimeout(resolve, 250));
  const before = counts();
  // 96 readings a day are one each quarter of an hour. More than 59 × 96 = 5664 means that the
  // sixty days were kept although nine were chosen last. The diary has none, as it wasn't asked
  // for yet.
  expect([before[0]! > 59 * 96, before[1]! > 7, before[2]]).toEqual([true, true, 0]);

  cloud.faults['getMeasurementValuesLogbook'] = [{ status: 902, source: DIARY }];
  recorded.need([101, ALKALINITY, DIARY], lastDays(90));
  await answered();
  // One source that can't be read holds back the other two as well: no series grows alone.
  expect([told, counts()]).toEqual([['ALERT_READ_FAILED'], before]);
  cloud.requests.length = 0;
  // Thirty days lie within the sixty that are known, so it doesn't even begin to load.
  recorded.need([101], lastDays(30));
  expect([recorded.loading(), cloud.requests]).toEqual([false, []]);
  recorded.need([101, ALKALINITY, DIARY], lastDays(90));
  await answered();
  expect(counts().every((count, i) => count > before[i]!)).toBe(true);
});

it('lays over a category only what was changed here, and keeps entries whose category another phone has deleted', async () => {
  const [one, other] = [(await phone()).tabs, (await phone()).tabs];
  const named = (tabs: LogbookTabsProvider, name: string) =>
    tabs.categories().find(({ SourceName }) => SourceName === name)!;
  // Taken before the other phone changes anything, so the copy used below still has the old
  // comment.
  const [alkalinity, diary] = [named(other, 'Alkalinity'), named(other, 'Diary')];
  other.changeCategory({ ...alkalinity, extendedPara: { ...alkalinity.extendedPara, Comment: 'At noon' } });
  other.removeCategory(diary);
  await other.writePage();

  one.confirmReminder({ ...NEW_EVENT, SourceID: ALKALINITY, time_ISO8601: time(0) });
  // Sends the old comment along with the new colour. Only the colour differs from what this phone
  // had read, so only that may be laid over the cloud's category, and 'At noon' stays.
  one.changeCategory({ ...named(one, 'Alkalinity'), extendedPara: { ...alkalinity.extendedPara, Color: '#123456' } });
  one.addEvent({ ...NEW_EVENT, SourceID: DIARY, time_ISO8601: time(0), extendedPara: { Title: 'New coral' } });
  await one.writePage();
  expect(told).toEqual(['saved', 'saved']);
  expect(named(one, 'Alkalinity').extendedPara).toMatchObject({ Comment: 'At noon', Color: '#123456' });
  const { SourceID } = named(one, 'Diary');
  // The deleted category comes back under a new id, and the entry has moved to it.
  expect([SourceID === DIARY, one.events().filter((event) => event.SourceID === SourceID).length]).toEqual([false, 1]);
});

it('lets people try again when the cloud is silent, and takes nothing that comes too late', async () => {
  const { tabs } = await phone();
  const before = tabs.events();
  // The date is kept over the change of timers. These are faked too from here on, as the test
  // would otherwise wait more than a minute.
  const now = Date.now();
  vi.useRealTimers();
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'], now });
  cloud.faults['getMeasurementValuesLogbook'] = [{ silent: true }, { delay: 5000 }].map((fault) => ({
    ...fault,
    source: ALKALINITY,
  }));
  const isRead = tabs.readPage();
  // In steps of a second, so that promises settle in between and can set the next timer.
  for (let second = 0; second < 72; second++) await vi.advanceTimersByTimeAsync(1000);
  expect([told, answers.length]).toEqual([[], 1]);
  // Made while the question is open. An answer that arrives in the ten seconds after it must not
  // bring the entry back.
  tabs.removeEvent(before[0]!);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(tabs.events()).toHaveLength(before.length - 1);
  answers[0]!.giveUp();
  expect(await isRead).toBe(false);
});

it('lists what was just entered, for long ago or after midnight', async () => {
  const { tabs, injector } = await phone();
  const known = tabs.events().length;
  const page = runInInjectionContext(injector, () => new LogbookEventsPage());
  // Twelve hours after noon UTC it is 01:00 of the next day at the tank, so the period shown
  // before ends too early. The second entry, 45 days back, lies before its start.
  for (const [minutes, daysAgo] of [
    [12 * 60, 0],
    [0, 45],
  ] as const) {
    pass(minutes);
    // The modal gives this back when the page opens it, so it must be set first.
    entered = { ...NEW_EVENT, SourceID: DIARY, time_ISO8601: time(daysAgo) };
    await page['addEvent']();
    const wallClock = DeviceTime.wallClock(entered.time_ISO8601);
    const { from, to } = page['filter']().period;
    expect([from <= wallClock, to >= wallClock]).toEqual([true, true]);
  }
  // And what others have entered between.
  expect(tabs.events().length).toBeGreaterThan(known + 2);
});

it('never sends the examples of the tour', async () => {
  const { tabs } = await phone();
  tabs.addExampleData();
  tabs.addExampleData();
  expect([tabs.categories().length, tabs.savable()]).toEqual([6, false]);
  // The diary is the user's own, the last category one of the examples. Only the entry of the
  // first may reach the cloud.
  for (const SourceID of [DIARY, tabs.categories().at(-1)!.SourceID])
    tabs.addEvent({ ...NEW_EVENT, SourceID, time_ISO8601: time(0) });
  await tabs.writePage();
  expect(asked('setMeasurementValues')[0]!.measurementValues).toHaveLength(1);
  expect(asked('setSourcedetails')).toEqual([]);
});
