import { expect, it } from 'vitest';
import type { ApiQuarvDevice } from '@core/model/cloud-device';
import { ManagedDevice } from '@core/model/managed-device';
import { withCloudDevices } from './with-cloud-devices';

const user = 'anna';
const record = (myQuarvID: number, changes: Partial<ApiQuarvDevice> = {}): ApiQuarvDevice => ({
  myQuarvID,
  displayName: `Tank ${myQuarvID}`,
  productID: 23,
  serialNumber: 1,
  userName: user,
  ...changes,
});
const stored = (ID: number, changes: Partial<ManagedDevice> = {}) =>
  Object.assign(new ManagedDevice(), { ID, MyQuarvDevice: true, MyQuarvID: ID, DisplayName: 'Old name', ...changes });
const local = stored(3, { MyQuarvDevice: false, DisplayName: 'Local' });
const board = { DashboardTiles: [{ tileName: 'sensors' } as never], Default: true };

it.each<[string, ManagedDevice[], ApiQuarvDevice[], Partial<ManagedDevice>[]]>([
  [
    'adds a new one at the end',
    [local],
    [record(7)],
    [
      { ID: 3, DisplayName: 'Local' },
      { ID: 4, MyQuarvID: 7 },
    ],
  ],
  [
    'takes a new name and keeps the board',
    [stored(7, board)],
    [record(7)],
    [{ ID: 7, DisplayName: 'Tank 7', ...board }],
  ],
  [
    'hides what the cloud does not tell of any more, with its board',
    [stored(7, board), stored(8)],
    [record(8)],
    [{ ID: 7, IsUnlisted: true, ...board }, { ID: 8 }],
  ],
  ['leaves everything alone when the cloud has nothing', [stored(7), local], [], [{ ID: 7 }, { ID: 3 }]],
  [
    'shows no device that the app does not know',
    [stored(7)],
    [record(7, { productID: 999 }), record(8)],
    [{ IsUnlisted: true }, { ID: 8 }],
  ],
  ['lists a device once', [], [record(7), record(7, { displayName: 'Again' })], [{ ID: 0, DisplayName: 'Tank 7' }]],
  ['calls one without a name "-"', [], [record(7, { displayName: '' })], [{ DisplayName: '-' }]],
])('%s', (_, devices, own, expected) => {
  expect(withCloudDevices(devices, { user, own, shared: [] })).toMatchObject(expected);
  expect(withCloudDevices(devices, { user, own, shared: [] })).toHaveLength(expected.length);
});

it('connects to no device by itself that its owner has locked', () => {
  const shared = [record(7, { userName: 'ben', permission: 0 })];
  const [device] = withCloudDevices([stored(7, board)], { user, own: [], shared });
  expect(device).toMatchObject({ MyQuarvSharedDeviceOwner: 'ben', MyQuarvSharedDevicePermission: 0 });
  expect(device!.Default).toBeUndefined();
});
