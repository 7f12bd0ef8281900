import { pushEvents } from '@simulator/features';
import { expect, it } from 'vitest';
import { Family } from '@core/model/family';
import { connect } from '../../../tests/connected-device';
import { eventSourcesOf, eventsWith, type NotificationsPagePara } from './push-event-model';
import { pushEventsOf } from './push-event.provider';

const [NEW, ONGOING, OVER, REPEAT] = [8064, 8065, 8066, 8067];

async function open() {
  const { device, simulated, outcome } = await connect('Medrix4', { features: [pushEvents] });
  const events = pushEventsOf(device);
  const read = () => outcome(events.read({ resourceIndex: 0 }, 'all', 'now'));
  const save = async (record: NotificationsPagePara, changes: Partial<NotificationsPagePara>) => {
    simulated.writes.length = 0;
    expect(await outcome(events.write(record, changes))).toBe(true);
    return simulated.writes.map(({ code, value }) => [code, value]);
  };
  return { simulated, read, save };
}

it('reads the events of a device, and changes one of them', async () => {
  const { simulated, read, save } = await open();
  const record = await read();
  const isOn = { eventSourceSensorAlarm_NEW: true, eventSourceFeederAlarm_NEW: true };
  const isOff = { eventSourceLevelLeakageAlarm_NEW: false, eventSourceFeederAlarm_ONGOING: false };
  expect(record).toMatchObject({ ...isOn, ...isOff, eventSourceFeederAlarm_OVER: true, repeatTime: 30 });
  // Another phone has changed the same mask meanwhile, in which something stands for nothing.
  simulated.set(NEW, 4096 | 4 | 1);
  expect(await save(record, { eventSourceFeederWarning_NEW: true })).toEqual([[NEW, 1024 | 4 | 1]]);
  expect(await save(record, { repeatTime: 12 })).toEqual([[REPEAT, 12]]);
});

it('knows nothing of what the device refuses to tell', async () => {
  const { simulated, read } = await open();
  simulated.faults.refuse.add(ONGOING);
  simulated.faults.refuse.add(REPEAT);
  const unknown = { eventSourceSensorAlarm_ONGOING: null, repeatTime: null };
  expect(await read()).toMatchObject({ ...unknown, eventSourceSensorAlarm_NEW: true });
});

it('gives a device all events at once', async () => {
  const { simulated, read, save } = await open();
  const record = eventsWith({ NEW: true, ONGOING: false, OVER: false }, 60);
  await save(record, record);
  expect([NEW, ONGOING, OVER, REPEAT].map((code) => simulated.get(code))).toEqual([2047, 0, 0, 60]);
  expect(await read()).toEqual(record);
});

it.each([
  [Family.Medrix4, 739, [0, 1, 2, 3, 4, 5, 6, 7, 8]],
  [Family.Medrix4, 740, [0, 1, 2, 3, 4, 5, 9, 10, 6, 7, 8]],
  [Family.MedrixMini, 118, [0, 1, 4, 5, 6]],
  [Family.MedrixMini, 119, [0, 1, 4, 5, 9, 10, 6]],
  [Family.Zuzud3, 104, [1, 2, 3, 6, 7, 8]],
])('offers what the family %s has with firmware %s', (family, firmwareVersion, bits) => {
  expect(eventSourcesOf({ family, firmwareVersion }).map(({ bit }) => bit)).toEqual(bits);
});
