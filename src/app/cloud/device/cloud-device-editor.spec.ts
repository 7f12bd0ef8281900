import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, it, vi } from 'vitest';
import { QuarvManagedDevicesProvider } from '@app/devices/managed-devices.provider';
import { NO_DEVICE_NEEDED } from '@app/forms';
import { LoggingProvider } from '@app/services/logging';
import { SettingsProvider } from '@app/services/settings';
import { ManagedDevice } from '@core/model/managed-device';
import { Cloud, encipher } from '@simulator/cloud';
import { CloudDevice } from '@simulator/cloud/accounts';
import type { SimulatedDevice } from '@simulator/device-types';
import { cloudBeside } from '../../../../tests/cloud-beside';
import { PushNotificationsProvider } from '../push/push-notifications.provider';
import { CloudDeviceEditor } from './cloud-device-editor';

const anna = 'anna@example.com';
const ben = 'ben@example.com';
const isDemo = signal(false);
const choose = vi.fn();
const list = { updateDevice: vi.fn(), removeDevice: vi.fn(), getDeviceByID: vi.fn() };
let cloud: Cloud;
let device: CloudDevice;

beforeEach(() => {
  vi.resetAllMocks();
  isDemo.set(false);
  cloud = new Cloud();
  device = new CloudDevice({ cloudId: 7, serialNumber: 9, name: 'Reef' } as SimulatedDevice, 23, 'Reef');
  cloud.devices.push(device);
  const settings = { MyQuarvUser: anna, MyQuarvPassphrase: encipher('Reef2025') };
  TestBed.configureTestingModule({
    providers: [
      CloudDeviceEditor,
      NO_DEVICE_NEEDED,
      cloudBeside(cloud),
      { provide: QuarvManagedDevicesProvider, useValue: list },
      { provide: PushNotificationsProvider, useValue: { isAvailable: () => true, choose } },
      { provide: SettingsProvider, useValue: { allSettings: () => settings, isDemo, accept: () => undefined } },
      { provide: LoggingProvider, useValue: { log: vi.fn() } },
    ],
  });
});

async function open(owner: string, changes: Partial<ManagedDevice> = {}): Promise<CloudDeviceEditor> {
  device.owner = owner;
  const record = { ID: 3, MyQuarvID: 7, MyQuarvDevice: true, DisplayName: 'Reef', ...changes };
  list.getDeviceByID.mockReturnValue(Object.assign(new ManagedDevice(), record));
  const editor = TestBed.inject(CloudDeviceEditor);
  await editor.open(3);
  return editor;
}
const share = (userName: string, permissions = 1) => ({ userName, permissions });

it('saves the name and the shares in the cloud, and tells whom it does not know', async () => {
  device.shares = [share('new@example.com')];
  const editor = await open(anna);
  expect([editor.copy().shares, editor.savable()]).toEqual([[share('new@example.com')], false]);
  editor.form.DisplayName().controlValue.set('Reef at home');
  editor.removeShare(0);
  for (const name of [ben, 'nobody', anna, 'Ben@example.com']) editor.addShare(name);
  expect(await editor.save()).toEqual(['nobody', anna]);
  expect([device.displayName, device.shares, editor.changed()]).toEqual(['Reef at home', [share(ben)], false]);
  expect(list.updateDevice).not.toHaveBeenCalled();
});

it('keeps the choice of the default device on the phone, and asks the cloud nothing for it', async () => {
  const editor = await open(anna);
  const before = cloud.requests.length;
  editor.form.isDefault().controlValue.set(true);
  await editor.save();
  expect([list.updateDevice.mock.calls, cloud.requests.length]).toEqual([[[3, { Default: true }]], before]);
});

it('says so when nobody can tell with whom it is shared, and keeps the edits of a save that fails', async () => {
  cloud.faults['quarvDevicesShared_loadUsers'] = [{ fails: true }];
  cloud.faults['setDetailsQuarvDevice'] = [{ fails: true }];
  const editor = await open(anna);
  expect(editor.areSharesKnown()).toBe(false);
  editor.form.DisplayName().controlValue.set('Pond');
  await expect(editor.save()).rejects.toThrow();
  expect([editor.copy().DisplayName, editor.changed(), device.displayName]).toEqual(['Pond', true, 'Reef']);
});

it('gives back what somebody else shares, and takes out of the account what is the user’s own', async () => {
  device.shares = [share(anna), share('new@example.com')];
  const guest = await open(ben, { MyQuarvSharedDeviceOwner: ben, MyQuarvSharedDevicePermission: 1 });
  await guest.remove();
  expect([device.owner, device.shares]).toEqual([ben, [share('new@example.com')]]);
  await (await open(anna)).remove();
  expect([device.owner, list.removeDevice.mock.calls]).toEqual([undefined, [[3], [3]]]);
});

it('changes nothing in the account that everybody tries', async () => {
  isDemo.set(true);
  const editor = await open(anna);
  expect([editor.isOwn(), editor.form.DisplayName().disabled(), cloud.requests]).toEqual([false, true, []]);
});

it('lets a device send messages or not, and has them tell its new name', async () => {
  const pushNotificationsParas = { available: true, allowedByOS: true, enabled: true };
  const editor = await open(anna, { pushNotificationsParas });
  editor.form.DisplayName().controlValue.set('Reef at home');
  await editor.save();
  editor.form.isTelling().controlValue.set(false);
  await editor.save();
  expect(choose.mock.calls).toEqual([
    [3, true],
    [3, false],
  ]);
});
