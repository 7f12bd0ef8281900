/*
 * Tests `CloudClient` by letting it talk over real HTTP to a simulated cloud, with simulated
 * devices attached. Each request goes from the client into a stub of `Http`, which records it and
 * passes it to a local server; the server hands it to the simulated cloud, and the reply takes the
 * same way back. Tests therefore look at three things: what was sent, what the client made of the
 * reply, and what it logged. Everything that changes is set up anew before each test, so faults,
 * accounts and recorded requests do not carry over to the next.
 */
import { createServer, type Server } from 'node:http';
import { TestBed } from '@angular/core/testing';
import { decompressFromEncodedURIComponent } from 'lz-string';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { LoggingProvider } from '@app/services/logging';
import { SettingsProvider } from '@app/services/settings';
import { SharedDevicePermission } from '@core/model/cloud-device';
import { ALLDEV_CODES } from '@core/model/codes/shared-codes';
import { CONSTANTS } from '@core/model/constants';
import { Http, type HttpRequest } from '@platform/http';
import { Cloud, encipher } from '@simulator/cloud';
import { startDevice } from '@simulator/device';
import type { SimulatedDevice } from '@simulator/device-types';
import { listen } from '@simulator/servers';
import { type Action, PushPlatform } from './cloud-actions';
import { type AuthParams, CloudClient } from './cloud-client';
import { messageWords } from './push/message-words';

/**
 * The order of the two fields counts: one test compares whole envelopes as JSON text, so they have
 * to stand here as `CloudClient.login()` returns them.
 */
const login = (authUserName: string, passphrase: string): AuthParams => ({
  authUserName,
  authPassphrase: encipher(passphrase),
});
/**
 * The account that the stubbed settings hold, so a `send` without a third argument asks in this
 * name.
 */
const anna = login('anna@example.com', 'Reef2025');

let cloud: Cloud;
let devices: SimulatedDevice[];
let server: Server;
let client: CloudClient;
let requests: HttpRequest[];
let logged: unknown[];

beforeEach(async () => {
  cloud = new Cloud();
  // The index gives the devices the cloud IDs 7 and 8, and the expectations below name both
  // numbers.
  devices = await Promise.all(['Reef tank', 'Nano tank'].map((name, i) => startDevice({ name, cloudId: 7 + i })));
  for (const device of devices) cloud.add(device, 23);
  // Whatever the cloud does not take gets a 404. The client turns a reply that is not `ok` into a
  // `CloudError` with status 400, so such a request fails at once instead of hanging.
  server = createServer((request, response) => {
    if (!cloud.answers(request, response)) response.writeHead(404).end();
  });
  const port = await listen(server);
  [requests, logged] = [[], []];
  // Recording comes before sending, so a test can examine a request even if the call then fails.
  // Of the address just the path is kept, which leads both of the client's URLs to the local
  // server. The `limit` is not passed on, so the time limits of the actions have no effect here.
  // The response of `fetch` can be returned as it is, since the client needs no more of it than
  // `ok` and `text()`.
  const send = (request: HttpRequest) => {
    requests.push(request);
    const { method, headers, body } = request;
    return fetch(`http://127.0.0.1:${port}${new URL(request.url).pathname}`, { method, headers, body });
  };
  const settings = { MyQuarvUser: anna.authUserName, MyQuarvPassphrase: anna.authPassphrase };
  // This has to come before the `inject` below, because the client fetches its three services
  // while it is being constructed. `accept` does nothing, so the settings keep their account even
  // after a successful call with another login.
  TestBed.configureTestingModule({
    providers: [
      { provide: Http, useValue: { send } },
      { provide: LoggingProvider, useValue: { log: (_: string, entry: unknown) => logged.push(entry) } },
      { provide: SettingsProvider, useValue: { allSettings: () => settings, accept: () => undefined } },
    ],
  });
  client = TestBed.inject(CloudClient);
});

afterEach(async () => {
  // `server.close` calls back once all connections have ended, and `fetch` may keep some open for
  // reuse. Without this line the clean-up could wait for them.
  server.closeAllConnections();
  await Promise.all([new Promise((closed) => server.close(closed)), ...devices.map((device) => device.stop())]);
});

const UserName = 'anna@example.com';
const authAccountName = UserName;
const applicationUser = { UserName };
const passphrasePair = { passphraseCurrent: 'Reef2025', passphraseNew: 'Reef2026' };
const myQuarvID = 7;
const apiQuarvDevice = { myQuarvID, displayName: 'Reef' };
const sharedUser = { userName: 'ben@example.com', permissions: SharedDevicePermission.Read };
const apiStorageAppSettings = { version: 20220110, timestampLastSync: 5, appSettings: '{}' };
const apiStorageManagedDevices = { version: 20220110, timestampLastSync: 5, blob: 'a' };

/** What the cloud has to get with each action, in this order, and whether it comes without a login. */
const SENT: Record<
  Exclude<Action, 'getLightsources' | `ApiActionNotifications.${string}`>,
  [parameters: object, isOpen?: boolean]
> = {
  register: [{ applicationUser: { UserName, PasswordHash: 'Reef2025', Email: UserName }, type: 'register' }, true],
  registerCodeSend: [{ applicationUser, type: 'registerCodeSend', i18n: 'zh-CN' }, true],
  registerCodeVerify: [{ applicationUser, code: '1', type: 'registerCodeVerify' }, true],
  passphraseChangeCodeSend: [{ applicationUser, type: 'passphraseChangeCodeSend', i18n: null }, true],
  passphraseChangeCodeVerify: [
    { applicationUser, passphrasePair: { passphraseNew: 'a' }, code: '1', type: 'passphraseChangeCodeVerify' },
    true,
  ],
  passphraseChange: [{ applicationUser, passphrasePair, type: 'passphraseChange' }],
  delete: [{ applicationUser, type: 'delete' }],
  setApplicationUser: [{ applicationUser, type: 'setApplicationUser' }],
  getApplicationUser: [{ applicationUser, type: 'getApplicationUser' }],
  getAuthentication: [{ type: 'getAuthentication' }],

  getQuarvDevices: [{ authAccountName, type: 'getQuarvDevices' }],
  getQuarvDevicesShared: [{ authAccountName, type: 'getQuarvDevicesShared' }],
  quarvDevicesShared_loadUsers: [{ authAccountName, myQuarvID, type: 'quarvDevicesShared_loadUsers' }],
  quarvDevicesShared_addUser: [{ authAccountName, myQuarvID, sharedUser, type: 'quarvDevicesShared_addUser' }],
  quarvDevicesShared_removeUser: [{ authAccountName, myQuarvID, sharedUser, type: 'quarvDevicesShared_removeUser' }],
  setQuarvDeviceSecurityKey: [{ authAccountName, type: 'setQuarvDeviceSecurityKey', apiQuarvDevice: { myQuarvID } }],
  getQuarvDeviceSecurityKey: [{ authAccountName, type: 'getQuarvDeviceSecurityKey', securityKey: 5, apiQuarvDevice }],
  removeQuarvDevice: [{ authAccountName, type: 'removeQuarvDevice', apiQuarvDevice: { myQuarvID } }],
  setDetailsQuarvDevice: [{ authAccountName, type: 'setDetailsQuarvDevice', apiQuarvDevice }],

  getStorageAppSettings: [{ authAccountName, type: 'getStorageAppSettings' }],
  setStorageAppSettings: [{ authAccountName, type: 'setStorageAppSettings', apiStorageAppSettings }],
  getStorageManagedDevices: [
    { authAccountName, type: 'getStorageManagedDevices', apiStorageManagedDevices: { version: 20220110 } },
  ],
  setStorageManagedDevices: [{ authAccountName, type: 'setStorageManagedDevices', apiStorageManagedDevices }],

  setMeasurementValues: [{ myQuarvID, type: 'setMeasurementValues', measurementValues: [] }],
  getMeasurementValuesLogbook: [
    {
      myQuarvID,
      timestamp_From: 1,
      timestamp_To: 2,
      sourceIDs: [32768],
      lastModified: 1,
      missingPeriods: [],
      type: 'getMeasurementValuesLogbook',
    },
  ],
  setSourcedetails: [{ myQuarvID, type: 'setSourcedetails', sourcedetails: [] }],
  removeSourcedetails: [{ myQuarvID, type: 'removeSourcedetails', sourcedetails: [] }],
  getSourcedetails: [
    { myQuarvID, type: 'getSourcedetails', includeLogbookCategories: true, includeSensorCategories: false },
  ],
};

// The body is parsed directly, without decompressing, because the action is listed in `PLAIN`.
it('sends what belongs to push messages as it is, in which blanks count, and hears only refusals', async () => {
  const installation = { InstallationId: 'guid', PushChannel: 'a', Tags: [], Platform: PushPlatform.FcmV1 } as const;
  const quarvdevices = [{ myQuarvID, displayName: 'Reef', apiNotificationQuarvDevice: null }];
  const texts = { ALARM: 'Alarm', SENSOR: 'Sensor' };
  await client.send('ApiActionNotifications.setInstallation', { ...messageWords(texts), quarvdevices, installation });
  const type = 'ApiActionNotifications.setInstallation';
  const { 'X-ActionParams': sent } = JSON.parse(requests[0]!.body as string);
  // The call above gives the words first and the installation last, so this order can come only
  // from the list in `ACTIONS`.
  expect(Object.keys(sent).slice(0, 5)).toEqual([
    'authAccountName',
    'type',
    'installation',
    'quarvdevices',
    'notificationTypeName_Systemstatus_ACTIVITY',
  ]);
  // Four names stand before the words, which leaves 24 words. JSON drops fields that are
  // undefined, so a word without a text would lower the count.
  expect([Object.keys(sent).length, sent.type]).toEqual([28, type]);
  // The first two words end in a blank and the third does not; a trimmed text would fail here.
  expect(sent).toMatchObject({
    notificationTypeName_Systemstatus_ALARM: 'Alarm ',
    notificationTypeName_Systemstatus_SENSOR: 'Sensor ',
    notificationTypeName_Systemstatus_RESOURCENAME_SENSOR: 'Sensor',
  });
  const remove = () => client.send('ApiActionNotifications.removeInstallation', { installation });
  // The faults are used up one per call. 400 is not among the statuses that count as a refusal for
  // these actions, so the first call succeeds, while 902 is one and makes the second fail.
  cloud.faults['ApiActionNotifications.removeInstallation'] = [{ status: 400 }, { status: 902 }];
  await remove();
  await expect(remove()).rejects.toThrow('902');
});

it.each(Object.entries(SENT))('sends "%s" as the cloud expects it', async (action, [parameters, isOpen]) => {
  // Reversing the fields shows that the client puts them in order itself. For example,
  // `setMeasurementValues` is given `measurementValues`, `type`, `myQuarvID` and has to send
  // `myQuarvID`, `type`, `measurementValues`.
  const inOtherOrder = Object.fromEntries(Object.entries(parameters).reverse());
  // Whether the cloud does it is another matter.
  await client.send(action as Action, inOtherOrder as never).catch(() => undefined);
  const envelope = { 'X-ActionType': action, 'X-ActionParams': parameters, ...(!isOpen && { 'X-Auth': anna }) };
  // Compared as text because `toEqual` disregards the order of keys. The list with one element
  // also shows that the client asks once and does not repeat a failed action.
  expect(cloud.requests.map((request) => JSON.stringify(request))).toEqual([JSON.stringify(envelope)]);
  expect(requests[0]).toMatchObject({ ...CONSTANTS.httpConfigPost, url: CONSTANTS.API_MYQUARV_URL_ONLINE });
  // These are the characters that lz-string uses for its URI-safe form; plain JSON would fail at
  // its first brace.
  expect(requests[0]!.body).toMatch(/^[\w+$-]+$/);
});

it('asks the older interface for the light sources', async () => {
  await client.send('getLightsources', {}).catch(() => undefined);
  // The envelope has neither `X-ActionType` nor `X-Auth`, and the client adds the `context` by
  // itself, as the call passes no parameters.
  const { url, body } = requests[0]!;
  const parameters = { context: 'ApiActionLightsource', type: 'getLightsources' };
  expect([url, decompressFromEncodedURIComponent(body as string)]).toEqual([
    CONSTANTS.URL_API_QUARV,
    JSON.stringify({ 'X-ActionParams': parameters }),
  ]);
});

it('tells what the cloud has, and who has not confirmed the account yet', async () => {
  const devices = [
    { myQuarvID: 7, displayName: 'Reef tank', productID: 23, serialNumber: 1234567890, userName: UserName },
  ];
  expect(await client.send('getQuarvDevices', {})).toEqual({ isConfirmed: true, data: devices });
  // Here `null` is an answer that the cloud has packed and the client has unpacked. It differs
  // from `undefined` below, where there was nothing to unpack.
  expect(await client.send('getStorageAppSettings', {})).toEqual({ isConfirmed: true, data: null });
  const newcomer = login('new@example.com', 'Shrimp3x');
  // An unconfirmed account still gets its data: status 993 clears `isConfirmed` but does not count
  // as a refusal.
  expect(await client.send('getQuarvDevices', {}, newcomer)).toEqual({ isConfirmed: false, data: [] });
  expect(await client.send('getAuthentication', {}, newcomer)).toEqual({ isConfirmed: false });
  cloud.faults['getStorageAppSettings'] = [{ status: 201 }, { noData: true }];
  // Two ways to have nothing, one per round: status 201, and a reply without data. Both leave
  // `data` out of the result, which `toEqual` treats like `undefined`.
  for (let i = 0; i < 2; i++)
    expect(await client.send('getStorageAppSettings', {})).toEqual({ isConfirmed: true, data: undefined });
});

it('fails with what the cloud has refused, or without an answer, and logs no secret', async () => {
  // A call that succeeds against expectation gives a string, which cannot equal any of the numbers
  // below.
  const failure = (asked: Promise<unknown>) => asked.then(String, ({ status }) => status);
  const stranger = login('anna@example.com', 'wrong');
  cloud.faults['getStorageAppSettings'] = [{ fails: true }, { status: 912 }];
  // The calls are awaited one after another, so the two faults and the log entries come in a fixed
  // order.
  expect([
    await failure(client.send('getAuthentication', {}, stranger)),
    await failure(client.send('quarvDevicesShared_addUser', { myQuarvID: 7, sharedUser: { userName: 'nobody' } })),
    await failure(client.send('getStorageAppSettings', {})),
    await failure(client.send('getStorageAppSettings', {})),
  ]).toEqual([901, 921, 400, 912]);
  // Entries have to match in full, so a parameter, login or reply that got into the log would fail
  // the test.
  expect(logged).toEqual([
    { cloud: 'getAuthentication', status: 901 },
    { cloud: 'quarvDevicesShared_addUser', status: 921 },
    { cloud: 'getStorageAppSettings', status: 400 },
    { cloud: 'getStorageAppSettings', status: 912 },
  ]);
});

it('leads from a new account to a device that is shared', async () => {
  const UserName = 'eva@example.com';
  const eva = login(UserName, 'Nano2026');
  const device = { myQuarvID: 9, displayName: 'Eva’s tank' };
  // The new device joins the shared list so that `afterEach` stops it too.
  const [added] = (devices = [...devices, await startDevice({ name: 'New', cloudId: 9 })]).slice(-1);
  cloud.add(added!, 23);

  await client.send('register', { applicationUser: { UserName, PasswordHash: 'Nano2026' } });
  const code = cloud.sentCodes.at(-1)!.code;
  // 994 is refused, unlike its neighbour 993. The wrong attempt comes first, and the right code
  // has to work after it.
  await expect(client.send('registerCodeVerify', { applicationUser: { UserName }, code: '0' })).rejects.toThrow('994');
  await client.send('registerCodeVerify', { applicationUser: { UserName }, code });
  expect((await client.send('getAuthentication', {}, eva)).isConfirmed).toBe(true);

  await client.send('setQuarvDeviceSecurityKey', { apiQuarvDevice: device }, eva);
  const keyOf = () => added!.get(ALLDEV_CODES.CODE_ALLDEV_MYQUARV_SECURITYKEY);
  // The key may reach the device some time after the cloud has answered, so this asks repeatedly
  // for up to five seconds. The next call reads the key from the device and would send a useless
  // value if it ran earlier.
  await vi.waitFor(() => expect(keyOf()).toBeGreaterThan(0), 5000);
  await client.send('getQuarvDeviceSecurityKey', { apiQuarvDevice: device, securityKey: keyOf() as number }, eva);
  const share = { userName: anna.authUserName, permissions: SharedDevicePermission.Read };
  await client.send('quarvDevicesShared_addUser', { myQuarvID: 9, sharedUser: share }, eva);
  // Without a login this asks as the account in the settings, to whom the device has just been
  // shared.
  const { data } = await client.send('getQuarvDevicesShared', {});
  // Leaving out the account's own devices keeps 8, shared from the start, and 9, shared in this
  // test. `toMatchObject` permits further fields, but the number of devices and their order must
  // agree.
  expect(data!.filter(({ userName }) => userName !== anna.authUserName)).toMatchObject([
    { myQuarvID: 8, userName: 'ben@example.com', permission: SharedDevicePermission.ReadWrite },
    { ...device, userName: UserName, permission: SharedDevicePermission.Read },
  ]);
});
