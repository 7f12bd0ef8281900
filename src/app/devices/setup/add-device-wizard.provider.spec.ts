import { TestBed } from '@angular/core/testing';
import { EMPTY_INTERFACE, type NetworkInterfaceParas } from '@app/feature/network-interface';
import { FirmwareCollection } from '@app/services/firmware-collection';
import { BUILTIN_FIRMWARE_COLLECTION } from '@app/services/builtin-firmware';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import type { Parameter } from '@core/model/codes/parameter';
import { DEVICE_MODELS, getModelOfProduct } from '@core/model/device-models';
import { Family } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import { PhoneWifi } from '@platform/phone-wifi';
import { network } from '@simulator/features/network';
import type { Observable } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { connect } from '../../../../tests/connected-device';
import { DeviceConnection } from '../device-connection';
import { QuarvManagedDevicesProvider } from '../managed-devices.provider';
import { WifiModuleApi } from '../wifi-module-api';
import { AddDeviceWizardProvider } from './add-device-wizard.provider';
import { calmList } from './calm-list';

async function setUp(options: Parameters<typeof connect>[1] = {}) {
  const connected = await connect('Medrix4', { features: [network], ...options });
  const { device } = connected;
  const phone = { canJoin: true, join: vi.fn(async () => undefined), leave: vi.fn(async () => undefined) };
  const beside = (_: unknown, task: (device: QuarvDevice) => Observable<unknown>) => task(device);
  const modules = {
    checkDeviceConnectionAndGetStatus: async () => undefined,
    test: async () => '192.168.1.77',
  };
  const addDevice = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      AddDeviceWizardProvider,
      { provide: DeviceConnection, useValue: { beside } },
      { provide: FirmwareCollection, useValue: { catalogue: () => BUILTIN_FIRMWARE_COLLECTION } },
      { provide: PhoneWifi, useValue: phone },
      { provide: QuarvManagedDevicesProvider, useValue: { addDevice } },
      { provide: WifiModuleApi, useValue: modules },
    ],
  });
  // Loading takes real time.
  await import('@features/network/network.provider');
  const provider = TestBed.inject(AddDeviceWizardProvider);
  provider.begin(getModelOfProduct(device.productId)!);
  return { ...connected, provider, phone, addDevice };
}

const client: NetworkInterfaceParas = {
  ...EMPTY_INTERFACE,
  ...{ isActive: true, ssid: 'Küche', encryption: 4, passphrase: 'meersalz7', dhcp: true },
  ...{ ipa_addr: '10.0.0.9', ipa_subnet: '255.0.0.0', ipa_gw: '10.0.0.1', ipa_dns: '10.0.0.2' },
};
const accessPoint = { ...EMPTY_INTERFACE, ssid: 'Tank', passphrase: 'tide-pool' };
const BYTES = 'K\u00c3\u00bcche';
const AT_HOME = { WIFI_MODE: 1, WIFI_STA_SSID: BYTES, WIFI_STA_PASSPHRASE: 'meersalz7', WIFI_DHCP: 1 };

it.each<[string, NetworkInterfaceParas, NetworkInterfaceParas | undefined, Partial<Record<Parameter, unknown>>]>([
  ['home alone', client, undefined, AT_HOME],
  [
    'home with an address of its own, and keeps its own network',
    { ...client, dhcp: false },
    accessPoint,
    {
      ...{ ...AT_HOME, WIFI_MODE: 3, WIFI_DHCP: 0, WIFI_AP_SSID: 'Tank', WIFI_AP_PASSPHRASE: 'tide-pool' },
      ...{ WIFI_STA_IPA_ADDR: 0x0a000009, WIFI_STA_IPA_GW: 0x0a000001, WIFI_STA_IPA_DNS: 0x0a000002 },
    },
  ],
])('sends a device %s', async (_, home, accessPoint, settings) => {
  const { provider, simulated, outcome, addDevice } = await setUp();
  // There is its own network alone.
  simulated.set(codeOfParameter(Family.Medrix4, 'WIFI_MODE'), 2);
  expect(await outcome(provider.applyConfiguration(home, accessPoint), 20)).toBe(true);
  const codes = Object.keys(settings).map((name) => codeOfParameter(Family.Medrix4, name as Parameter));
  expect(codes.map((code) => simulated.get(code))).toEqual(Object.values(settings));
  expect(simulated.reports.networkRestarts).toBe(1);

  await provider.testConfiguration(home);
  provider.saveNewConnections('Reef', accessPoint && 'Reef nearby');
  const saved = addDevice.mock.calls.map(([{ DisplayName, Host }]) => [DisplayName, Host]);
  const own = ['Reef nearby', '192.168.4.1'];
  expect(saved).toEqual([['Reef', '192.168.1.77'], ...(accessPoint ? [own] : [])]);
});

it.each([
  [7613, true],
  [7612, false],
  [7130, false],
  [7129, 'MANUAL_FIRMWARE_UPDATE_REQUIRED'],
])('tells whether the firmware %i of a Wi-Fi module is new enough', async (wifiFirmwareVersion, result) => {
  const { provider, outcome } = await setUp({ wifiFirmwareVersion });
  expect(await outcome(provider.checkDeviceWiFiModuleVersionUpToDate())).toBe(result);
});

it('knows a device of another model', async () => {
  const { provider, outcome } = await setUp();
  provider.begin(DEVICE_MODELS.find(({ Name }) => Name === 'Lirra KQ8')!);
  expect(await outcome(provider.checkDeviceWiFiModuleVersionUpToDate())).toBe('WRONG_DEVICE');
});

it('leaves also a network that the phone is only about to join', async () => {
  const { provider, phone, wait } = await setUp();
  phone.join.mockImplementation(() => new Promise((joined) => setTimeout(joined, 5000)));
  void provider.connectToAccessPoint('DUZUDORU-A1B2C3D4');
  TestBed.resetTestingModule();
  await wait(4999);
  expect(phone.leave).not.toHaveBeenCalled();
  await wait(1);
  expect(phone.leave).toHaveBeenCalledExactlyOnceWith('DUZUDORU-A1B2C3D4');
});

it('lists each network once, the strongest first, and lets small changes of a signal move nothing', () => {
  const list = (...networks: [ssid: string, rssi: number][]) => networks.map(([ssid, rssi]) => ({ ssid, rssi }));
  const before = calmList([], list(['A', -70], ['', -40], ['B', -60], ['A', -55], ['C', -80]));
  expect(before).toEqual(list(['A', -55], ['B', -60], ['C', -80]));
  const now = calmList(before, list(['A', -69], ['B', -50], ['C', -65]));
  expect(now).toEqual(list(['A', -55], ['B', -60], ['C', -65]));
});
