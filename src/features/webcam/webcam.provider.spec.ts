import { TestBed } from '@angular/core/testing';
import { QuarvManagedDevicesProvider } from '@app/devices/managed-devices.provider';
import { CURRENT_DEVICE } from '@app/services/current-device';
import { NotSavedError } from '@core/link/errors';
import { CurrentDevice } from '@core/link/current-device';
import { ManagedDevice } from '@core/model/managed-device';
import { type Webcam, WebcamMediaType as Type } from '@core/model/webcam';
import { connect } from '../../../tests/connected-device';
import { expect, it } from 'vitest';
import { editedWebcam, webcamOf } from './edited-webcam';
import { DeviceWebcams, type Webcams } from './webcam.provider';
import { plainAddress } from './webcam-model';

async function open(model: 'Medrix3' | 'Medrix4') {
  const connected = await connect(model);
  const entry: { WebcamData?: Webcam[] } = { WebcamData: [{ ID: 'a' }] };
  const stores = { isFull: false };
  const devices = {
    getDeviceByID: () => structuredClone(entry),
    updateDevice: async (_: number, changes: object) => !stores.isFull && !!Object.assign(entry, changes),
  };
  const currentDevice = new CurrentDevice();
  currentDevice.managedDevice = Object.assign(new ManagedDevice(), { ID: 7 });
  TestBed.configureTestingModule({
    providers: [
      { provide: CURRENT_DEVICE, useValue: currentDevice },
      { provide: QuarvManagedDevicesProvider, useValue: devices },
    ],
  });
  const webcams = TestBed.runInInjectionContext(() => new DeviceWebcams(connected.device));
  const read = () => connected.outcome<Webcams>(webcams.read({ resourceIndex: 0 }, 'all', 'now'));
  const save = async (changes: Partial<Webcams>) => connected.outcome(webcams.write(await read(), changes));
  const written = () => connected.simulated.writes.splice(0).map(({ value }) => value);
  return { ...connected, webcams, entry, stores, read, save, written };
}

it('keeps the cameras with the device in the list, and the address of its web page in a Medrix3', async () => {
  const { entry, read, save, written } = await open('Medrix3');
  const long = 'x'.repeat(100);
  await save({ webinterfaceWebcamURL: long });
  expect(written()).toEqual([long.slice(0, 64), long.slice(64)]);
  expect(await read()).toMatchObject({ webinterfaceWebcamURL: long, webcams: [{ ID: 'a' }] });
  await save({ webinterfaceWebcamURL: 'y'.repeat(64), webcams: [] });
  expect(written()).toEqual(['y'.repeat(64), '']);
  expect(entry.WebcamData).toEqual([]);
});

it('writes nothing to other devices, and tells when the list could not be stored', async () => {
  const { entry, stores, read, save, written } = await open('Medrix4');
  expect(await read()).toMatchObject({ webinterfaceWebcamURL: null });
  expect(await save({ webcams: [{ ID: 'b' }] })).toBe(true);
  stores.isFull = true;
  expect(await save({ webcams: [] })).toBeInstanceOf(NotSavedError);
  expect([entry.WebcamData, written()]).toEqual([[{ ID: 'b' }], []]);
});

it('keeps what another phone has changed while the list was edited', async () => {
  const { entry, read, outcome, webcams } = await open('Medrix4');
  entry.WebcamData = [{ ID: 'a' }, { ID: 'b' }, { ID: 'c' }, { ID: 'd' }];
  const record = await read();
  const [a, b, c] = record!.webcams;
  entry.WebcamData = [{ ID: 'a' }, { ID: 'b', Name: 'theirs' }, { ID: 'd' }, { ID: 'e' }];
  await outcome(webcams.write(record!, { webcams: [{ ...a, Name: 'mine' }, b!, c!, { ID: 'f' }] }));
  expect(entry.WebcamData).toEqual([{ ID: 'a', Name: 'mine' }, { ID: 'b', Name: 'theirs' }, { ID: 'f' }, { ID: 'e' }]);
});

it('keeps of an edited camera what its type can have, and shows no secrets of its address', () => {
  const stored: Webcam = {
    ID: 'a',
    Type: Type.Image,
    RefreshCycle: 5,
    Actions: [{ type: 0, title: '', command: 'x' }],
  };
  const edited = (changes: object) => webcamOf({ ...editedWebcam(stored), ...changes });
  expect(edited({})).toMatchObject(stored);
  expect(edited({ Type: Type.MJPEG, actionsEnabled: false })).toMatchObject({ RefreshCycle: 0, Actions: [] });
  expect(webcamOf(editedWebcam({ ...stored, RefreshCycle: 0 })).RefreshCycle).toBe(0);
  expect(plainAddress({ URL: 'http://me:p@ss@cam:8080/live/1?pwd=secret' })).toBe('http://cam:8080/live/1');
});
