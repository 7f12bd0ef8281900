import { DeviceBus } from '@simulator/features/bus-devices';
import { ON_BUS } from '@simulator/fleet-bus';
import { expect, it } from 'vitest';
import { connect, outcomeOf } from '../../../tests/connected-device';
import type { SMSModulePara } from './sms-model';
import { sendTestSMS, smsMessagesOf, smsModuleOf } from './sms.provider';

const [PIN, CONDITION, TEST, SENT] = [60_008, 60_120, 62_057, 2061];
const [RECIPIENT, MESSAGE] = [63_100, 63_110];
const one = { resourceIndex: 0 };

async function open(firmwareVersion = 301) {
  const bus = new DeviceBus([...structuredClone(ON_BUS.filter(({ type }) => type !== 4)), { ...SMS, firmwareVersion }]);
  const module = bus.devices.at(-1)!;
  const connected = await connect('Medrix4', { features: [bus.feature] });
  const { device, outcome } = connected;
  const [settings, messages] = [smsModuleOf(device), smsMessagesOf(device)];
  const writes = () => module.writes?.splice(0).map(({ code, value }) => [code, value]) ?? [];
  const read = () => outcome(settings.read(one, 'all', 'now'));
  return { ...connected, module, settings, messages, writes, read };
}
const SMS = ON_BUS.find(({ type }) => type === 4)!;

it('reads what a module is and does', async () => {
  const { module, read } = await open();
  const record = { UseMedrixTime: true, TransmissionEnabled: true, SIMPIN: '1234', MaxSMSPerDay: 20, SMSCounter: 12 };
  const state = { ModuleState: 2, Powercut: false, Battery: 50, DigitalInputs: [0, 2] };
  expect(await read()).toMatchObject({ ...record, ...state, ServiceCenterNumber: '+10005550100' });
  Object.assign(module.specialCodes!, { 8: 7, 2058: 500, 2050: 0xfa });
  expect(await read()).toMatchObject({ SIMPIN: '0007', Battery: 100, DigitalInputs: [1, 3] });
  Object.assign(module.specialCodes!, { 8: 10_000, 2058: 300 });
  expect(await read()).toMatchObject({ SIMPIN: '', Battery: 0 });
});

it('saves a PIN, or that there is none, and leaves alone what an old module lacks', async () => {
  const { outcome, settings, writes, read } = await open(2);
  const record = await read();
  expect(record.UseMedrixTime).toBeNull();
  const save = async (changes: Partial<SMSModulePara>) => {
    expect(await outcome(settings.write(record, changes))).toBe(true);
    return writes();
  };
  expect(await save({ SIMPIN: '0042' })).toEqual([[PIN, 42]]);
  expect(await save({ SIMPIN: '' })).toEqual([[PIN, 10_000]]);
  expect(await save({ UseMedrixTime: true })).toEqual([]);
});

it('writes of its messages only what has changed, and never over another phone’s', async () => {
  const { module, messages, outcome, writes } = await open();
  const places = [0, 1, 2, 3, 29].map((resourceIndex) => ({ resourceIndex }));
  const before = [];
  for (const place of places) before.push(await outcome(messages.read(place)));
  expect(before.at(-1)).toMatchObject({ Message: 'Status', ConditionSource: 2, Password: '7391' });
  const [alarm, free, , leak] = before as [(typeof before)[0], (typeof before)[0], unknown, (typeof before)[0]];
  expect(leak).toMatchObject({ Message: 'Leak', ConditionSource: 7, ConditionTrigger: 1 });

  const deleted = { ...free, resourceIndex: 0 };
  const edited = { ...leak, ConditionTrigger: 0 };
  const saved = await outcome(messages.save(before, before.with(0, deleted).with(3, edited)), 30);
  expect(saved).toEqual(edited);
  expect(writes()).toEqual([
    [CONDITION, 0],
    [RECIPIENT, ''],
    [CONDITION + 90, 7],
  ]);

  module.specialCodes![3130] = '+10005550199';
  const added = { ...alarm, resourceIndex: 1, Message: 'Mine' };
  expect(await outcome(messages.save(before, before.with(1, added)), 30)).toEqual({ ...added, resourceIndex: 2 });
  expect(writes().filter(([code]) => code === RECIPIENT + 60 || code === MESSAGE + 60)).toHaveLength(2);
  expect(module.specialCodes![3130]).toBe('+10005550199');
});

it('sends one test, however late the module answers', async () => {
  const { device, module, outcome } = await open();
  expect(await outcome(sendTestSMS(device, { resourceIndex: 3 }))).toBe(true);
  module.duration = 20_000;
  expect(outcomeOf(await outcome(sendTestSMS(device, { resourceIndex: 3 }), 100))).toBe('perhaps taken');
  expect(module.specialCodes![SENT]).toBe(14);
  expect(module.writes).toEqual([TEST, TEST].map((code) => ({ code, value: 3 })));
});
