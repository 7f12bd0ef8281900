import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, it, vi } from 'vitest';
import { getModel } from '@core/model/device-models';
import { CONSTANTS as c } from '@core/model/constants';
import { ManagedDevice } from '@core/model/managed-device';
import { getApiWiFiStatus } from '@core/model/wifi-module-status';
import { QuarvManagedDevicesProvider } from '../managed-devices.provider';
import { WifiModuleApi } from '../wifi-module-api';
import { DeviceEditor } from './device-editor';

const stored = { ID: 0, DisplayName: 'Reef', Host: 'reef', Port: '80', MyQuarvID: 7, SerialNumber: 9 };
const updateDevice = vi.fn<(id: number, record: ManagedDevice) => void>();
const addDevice = vi.fn<(record: ManagedDevice) => void>();
const status = vi.fn();
let changes: Partial<ManagedDevice>;

beforeEach(() => {
  vi.resetAllMocks();
  changes = {};
  const getDeviceByID = () => Object.assign(new ManagedDevice(), stored, changes);
  TestBed.configureTestingModule({
    providers: [
      DeviceEditor,
      { provide: QuarvManagedDevicesProvider, useValue: { addDevice, updateDevice, getDeviceByID } },
      { provide: WifiModuleApi, useValue: { status } },
    ],
  });
});

function edit(id?: number, model?: number): DeviceEditor {
  const editor = TestBed.inject(DeviceEditor);
  editor.open(id, model === undefined ? undefined : getModel(model));
  return editor;
}

it.each([
  ['name', 'DisplayName', ' Reef tank ', { DisplayName: 'Reef tank' }],
  ['host', 'Host', ' 10.0.0.7', { Host: '10.0.0.7', MyQuarvID: undefined, SerialNumber: undefined }],
  ['port', 'Port', 8080, { Port: '8080', MyQuarvID: undefined, SerialNumber: undefined }],
] as const)(
  'saves another %s, and forgets whose device it was when it may be another one',
  (_, field, value, saved) => {
    const editor = edit(0);
    expect(editor.savable()).toBe(false);
    editor.settings[field]().controlValue.set(value as never);
    expect(editor.savable()).toBe(true);
    editor.save();
    expect(updateDevice).toHaveBeenCalledExactlyOnceWith(0, saved);
    expect(editor.changed()).toBe(false);
  },
);

it.each([
  ['DisplayName', '', false],
  ['DisplayName', 'x'.repeat(33), false],
  ['DisplayName', '  ', false],
  ['Host', '', false],
  ['Host', '300.1.1.1', false],
  ['Host', 'reef.home:8080', true],
  ['Host', '192.168.4.1:99999', false],
  ['Port', null, false],
  ['Port', 65536, false],
  ['Port', -1, false],
  ['Port', 80.5, false],
  ['Port', 0, true],
] as const)('checks the %s %j', (field, value, isValid) => {
  const editor = edit(0);
  editor.advanced().value.set(true);
  editor.settings[field]().controlValue.set(value as never);
  expect(editor.savable()).toBe(isValid);
});

it('adds a device with what its model begins with', () => {
  const editor = edit(undefined, c.DEVICEMODEL_MEDRIX3);
  editor.settings.DisplayName().controlValue.set('Old tank');
  editor.save();
  const added = { DisplayName: 'Old tank', DeviceModel: 1, ConnectionType: 1, Host: '192.168.4.1', Port: '10001' };
  expect(addDevice).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(added));
});

it('shows the port that the module names, and sets the one that its kind has', async () => {
  const editor = edit(0);
  expect(editor.actualPort()).toBe(80);
  const Module = { module_type: 1, WiFiFirmwareVersion: 7613 };
  status.mockResolvedValue(getApiWiFiStatus(JSON.stringify({ Module, NetworkServices: { mDNS: { ws: 8080 } } })));
  await editor.detect();
  expect([editor.actualPort(), editor.isEsp32Module().value(), editor.changed()]).toEqual([8080, true, false]);
  editor.setDefaultPort();
  expect([editor.copy().Port, editor.changed()]).toEqual([81, true]);

  status.mockRejectedValue(new Error('no answer'));
  await editor.detect();
  expect(editor.actualPort()).toBe(8080);
  editor.settings.Host().controlValue.set('10.0.0.7');
  expect([editor.actualPort(), editor.isEsp32Module().value()]).toEqual([80, false]);
});

it('takes another model for what it usually is, whatever was said of the one before', () => {
  const editor = edit(undefined, c.DEVICEMODEL_MEDRIX4);
  editor.isEsp32Module().value.set(true);
  editor.setDefaultPort();
  expect(editor.copy().Port).toBe(81);
  editor.open(undefined, getModel(c.DEVICEMODEL_LIRRAKQ7));
  editor.setDefaultPort();
  expect([editor.isEsp32Module().value(), editor.copy().Port]).toEqual([false, 80]);
});

it('leaves the protocol to the app again when the advanced section is closed, but keeps the port', () => {
  const editor = edit(0);
  editor.advanced().value.set(true);
  editor.settings.CommunicationProtocol().controlValue.set(2);
  editor.settings.Port().controlValue.set(8443);
  editor.advanced().value.set(false);
  editor.advancedToggled();
  editor.save();
  expect(updateDevice.mock.calls[0]![1]).toMatchObject({ Port: '8443' });
  expect(updateDevice.mock.calls[0]![1]).not.toHaveProperty('CommunicationProtocol');
});

it('changes nothing of a forwarded device when somebody only looks into the advanced section', () => {
  changes = { CommunicationProtocol: 2, Port: '8443' };
  const editor = edit(0);
  const look = (act = () => undefined as void) => {
    editor.advanced().value.set(true);
    act();
    editor.advanced().value.set(false);
    editor.advancedToggled();
  };
  look();
  expect(editor.changed()).toBe(false);
  look(() => editor.settings.Port().controlValue.set(null));
  expect([editor.copy().Port, editor.copy().CommunicationProtocol, editor.changed()]).toEqual([8443, 2, false]);
});
