import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { CURRENT_DEVICE, DEVICE } from '@app/services/current-device';
import { OverlaysProvider } from '@app/services/overlays';
import { DeviceBus } from '@simulator/features/bus-devices';
import { ON_BUS } from '@simulator/fleet-bus';
import { expect, it, vi } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { SmsModuleEditor } from './sms-editor';

const [PIN, TIMEOUT, RECIPIENT, MESSAGE, NEXT] = [8, 124, 3100, 3110, 30];
/** Where the master passes on the codes of the module. */
const WINDOW = 60_000;
const LIVE = [2050, 2051, 2058, 2059, 2060, 2061];

/** Opens the page of a module in which all places are taken. */
async function open() {
  const bus = new DeviceBus(structuredClone([...ON_BUS]));
  const module = bus.devices.find(({ type }) => type === 4)!;
  const connected = await connect('Medrix4', { features: [bus.feature] });
  for (let place = 0; place < 30; place++) module.specialCodes![RECIPIENT + NEXT * place] = `+1000555${1000 + place}`;
  const showAlert = vi.fn();
  const overlay = { present: () => () => undefined, showAlert };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      SmsModuleEditor,
      { provide: DEVICE, useValue: connected.device },
      {
        provide: OverlaysProvider,
        useValue: { loadingMessage: overlay, saveChangesMessage: overlay, changesSavedToast: () => undefined },
      },
    ],
  });
  TestBed.inject(CURRENT_DEVICE).set(connected.device);
  const editor = TestBed.inject(SmsModuleEditor);
  editor.open();
  return { ...connected, module, editor, messages: editor.messages, showAlert };
}

/** Goes on until it holds, and tells after how many seconds. */
async function secondsUntil(isDone: () => boolean, wait: (milliseconds: number) => Promise<unknown>): Promise<number> {
  for (let second = 0; second < 600; second++) {
    if (isDone()) return second;
    await wait(1000);
  }
  return Infinity;
}

it('shows the state of a full module within 10 seconds, then its messages, and reads again only what it saves', async () => {
  const { module, editor, messages, showAlert, wait } = await open();
  expect(await secondsUntil(editor.known, wait)).toBeLessThan(10);
  expect(editor.copy().ModuleState).toBe(2);
  expect(await secondsUntil(() => !messages.isReading(), wait)).toBeLessThan(240);
  expect(messages.messages()).toHaveLength(30);
  expect(messages.free()).toBeUndefined();

  const read = new Set<number>();
  module.specialCodes = new Proxy(module.specialCodes!, {
    get: (codes, code) => (read.add(Number(code)), codes[Number(code)]),
  });
  messages.put({ ...messages.messages()[7]!, Message: 'New' });
  editor.editFields({ SIMPIN: '' });
  editor.writePage();
  await wait(30_000);
  expect(editor.changed()).toBe(false);
  expect(messages.messages()[7]).toMatchObject({ Message: 'New' });
  // Whose message it is, it looks at before.
  const touched = [PIN, RECIPIENT + 7 * NEXT, MESSAGE + 7 * NEXT];
  expect(new Set([...read].filter((code) => !LIVE.includes(code)))).toEqual(new Set(touched));
  expect(showAlert).not.toHaveBeenCalled();
});

it('lists the other messages when the module refuses a part of one, or who gets one', async () => {
  const { module, messages, wait } = await open();
  module.refuse = [TIMEOUT, RECIPIENT + NEXT].map((code) => WINDOW + code + 2 * NEXT);
  expect(await secondsUntil(() => !messages.isReading(), wait)).toBeLessThan(240);
  expect(messages.messages()).toHaveLength(29);
  expect(messages.messages()[2]).toMatchObject({ resourceIndex: 2, ResponseTimeout: null });
  expect(messages.isWhole()).toBe(false);
});

it('saves at once also while the module still tells its messages, and then goes on with them', async () => {
  const { module, editor, messages, wait } = await open();
  await secondsUntil(() => messages.messages().length > 1, wait);
  messages.put({ ...messages.messages()[0]!, Message: 'New' });
  editor.editFields({ SIMPIN: '4321' });
  editor.writePage();
  expect(await secondsUntil(() => !editor.changed(), wait)).toBeLessThan(15);
  expect([module.specialCodes![PIN], module.specialCodes![MESSAGE]]).toEqual([4321, 'New']);
  expect(messages.isReading()).toBe(true);
  await secondsUntil(() => !messages.isReading(), wait);
  expect(messages.messages().map(({ resourceIndex }) => resourceIndex)).toEqual([...Array(30).keys()]);
});
