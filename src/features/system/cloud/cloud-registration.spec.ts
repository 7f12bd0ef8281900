import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { QuarvManagedDevicesProvider } from '@app/devices/managed-devices.provider';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { DEVICE } from '@app/services/current-device';
import { LoggingProvider } from '@app/services/logging';
import { OverlaysProvider } from '@app/services/overlays';
import { SettingsProvider } from '@app/services/settings';
import { Cloud, encipher } from '@simulator/cloud';
import type { CloudDevice } from '@simulator/cloud/accounts';
import type { SimulatedDevice } from '@simulator/device-types';
import { expect, it } from 'vitest';
import { cloudBeside } from '../../../../tests/cloud-beside';
import { connect } from '../../../../tests/connected-device';
import { SYSTEM } from '../system-codes';
import { CloudRegistration } from './cloud-registration';

const anna = { MyQuarvActive: true, MyQuarvUser: 'anna@example.com', MyQuarvPassphrase: encipher('Reef2025') };

async function open(settings: object = anna, listed: object[] = []) {
  const { device, simulated, wait } = await connect('Medrix4');
  const cloud = new Cloud();
  cloud.add(simulated, 23);
  const told: string[] = [];
  TestBed.configureTestingModule({
    providers: [
      CloudRegistration,
      provideTranslateService({ lang: 'en' }),
      cloudBeside(cloud),
      { provide: DEVICE, useValue: device },
      {
        provide: SettingsProvider,
        useValue: { allSettings: () => settings, isDemo: () => false, accept: () => undefined },
      },
      { provide: LoggingProvider, useValue: { log: () => true } },
      { provide: Modals, useValue: { open: async () => 'My reef' } },
      { provide: Alerts, useValue: { open: ({ message }: { message: string }) => ({ answer: told.push(message) }) } },
      {
        provide: OverlaysProvider,
        useValue: { loadingMessage: { present: () => () => told.push('closed') } },
      },
      { provide: QuarvManagedDevicesProvider, useValue: { getDevices: () => listed } },
    ],
  });
  TestBed.inject(TranslateService).setTranslation('en', {
    SYSTEM: { ALERT_MYQUARV_SUCCESS: { TITLE: '', MESSAGE: 'added', MESSAGE_APP: '' } },
  });
  const registration = TestBed.inject(CloudRegistration);
  const isOffered = (myQuarvMode = 2) => registration.isOffered({ ...SYSTEM.empty, myQuarvID: 7, myQuarvMode });
  return { simulated, wait, cloud: cloud.devices[0]!, told, registration, isOffered };
}

it('adds a device once, with the key that it shows only some time after the cloud has answered', async () => {
  const { registration, wait, cloud, told, isOffered } = await open();
  expect(isOffered()).toBe(true);
  void registration.addMyQuarvDevice(7);
  await wait(12_000);
  expect(told).toEqual(['closed', 'added']);
  expect([cloud.owner, cloud.displayName]).toEqual(['anna@example.com', 'My reef']);
  expect(isOffered()).toBe(false);
});

it.each<{ fault: string; error: string; settings?: object; make?(cloud: CloudDevice, device: SimulatedDevice): void }>([
  { fault: 'that is not online', error: 'ERROR_OFFLINE', make: (cloud) => (cloud.isOnline = false) },
  { fault: 'without a new key', error: 'ERROR_WRITING_SECURITY_KEY', make: (cloud) => (cloud.refusesKey = true) },
  { fault: 'of somebody else', error: 'ERROR_DATABASE', make: (cloud) => (cloud.owner = 'ben@example.com') },
  { fault: 'that falls silent', error: 'ERROR_UNKNOWN', make: (_, device) => (device.faults.silent = true) },
  {
    fault: 'for a login that has ended',
    error: 'ERROR_AUTHENTICATION',
    settings: { ...anna, MyQuarvPassphrase: encipher('Reef2024') },
  },
])('tells why a device $fault could not be added', async ({ error, settings, make }) => {
  const { registration, simulated, wait, cloud, told, isOffered } = await open(settings);
  make?.(cloud, simulated);
  void registration.addMyQuarvDevice(7);
  await wait(80_000);
  expect(told).toEqual(['closed', expect.stringMatching(`${error}$`)]);
  expect(isOffered()).toBe(true);
});

it('is offered to those with an account that lacks the device', async () => {
  const { isOffered } = await open(anna, [{ MyQuarvDevice: true, MyQuarvID: '7' }]);
  expect([isOffered(2), isOffered(0)]).toEqual([false, true]);
  TestBed.resetTestingModule();
  expect((await open({ ...anna, MyQuarvPassphrase: '' })).isOffered()).toBe(false);
});
