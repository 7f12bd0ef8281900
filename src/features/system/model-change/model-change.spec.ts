import { TestBed } from '@angular/core/testing';
import { QuarvManagedDevicesProvider } from '@app/devices/managed-devices.provider';
import { CURRENT_DEVICE, DEVICE } from '@app/services/current-device';
import { LIRRAKQ7XXX_CODES as CODES } from '@core/model/codes/lirra-kq7-codes';
import { ManagedDevice } from '@core/model/managed-device';
import { PRODUCT_IDS } from '@core/model/product-ids';
import { modelChange } from '@simulator/features/model-change';
import { expect, it } from 'vitest';
import { connect } from '../../../../tests/connected-device';
import { asModel } from './luminaire-models';
import { ModelChange } from './model-change';

const NONE = 0xffffffff;

async function open(serialNumber: number, connectionType?: number) {
  const connected = await connect('KQ7', { features: [modelChange], serialNumber, connectionType });
  const record = Object.assign(new ManagedDevice(), { ID: 4, SerialNumber: serialNumber });
  /** What the list of devices has stored. */
  const stored: Partial<ManagedDevice>[] = [];
  const updateDevice = async (_: number, changes: object) => (stored.push({ ...changes }), true);
  const visit = () => {
    TestBed.resetTestingModule();
    TestBed.configureTestingModule({
      providers: [
        ModelChange,
        { provide: DEVICE, useValue: connected.device },
        { provide: QuarvManagedDevicesProvider, useValue: { updateDevice } },
      ],
    });
    TestBed.inject(CURRENT_DEVICE).set(connected.device, record);
    return TestBed.inject(ModelChange);
  };
  return { ...connected, record, stored, visit };
}

it('makes a luminaire another model of its kind, and forgets the old serial number', async () => {
  const { device, simulated, outcome, record, visit } = await open(12084004);
  const change = visit();
  expect(change.isOffered).toBe(true);
  await outcome(change.changeLirraKQ7xxxModel(asModel(device.serialNumber, 98)));
  expect(simulated.writes.map(({ value }) => Number(value) >>> 0).slice(0, 2)).toEqual([NONE, 12098004]);
  expect(simulated.get(CODES.CODE_LIRRAKQ7_PRODUCTID)).toBe(PRODUCT_IDS.PRODUCTID_LIRRA_KQ7_F);
  expect([record.SerialNumber, record.UnfinishedSerialNumber]).toEqual([undefined, undefined]);
});

it('finishes a change that was cut off, at the next connection', async () => {
  const { device, simulated, links, wait, outcome, stored, visit } = await open(12084004);
  const cut = visit()
    .changeLirraKQ7xxxModel(12098004)
    .subscribe({ error: () => undefined });
  while (simulated.serialNumber !== NONE) await wait(1);
  links.cut();
  cut.unsubscribe();
  expect(stored).toEqual([{ UnfinishedSerialNumber: 12098004, SerialNumber: undefined }]);

  device.serialNumber = simulated.serialNumber;
  const change = visit();
  expect([change.isOffered, change.unfinished()]).toEqual([true, 12098004]);
  await outcome(change.changeLirraKQ7xxxModel(change.unfinished()!), 30);
  expect([simulated.serialNumber, change.unfinished()]).toEqual([12098004, undefined]);
  expect(stored.at(-1)).toEqual({ UnfinishedSerialNumber: undefined, SerialNumber: undefined });

  // Another luminaire has got the address.
  device.serialNumber = 12084005;
  TestBed.inject(CURRENT_DEVICE).managedDevice!.UnfinishedSerialNumber = 12098004;
  expect(visit().unfinished()).toBe(undefined);
});

it.each([
  ['a model without others of its kind', 12185004, undefined],
  ['a lost number that this phone does not know', NONE, undefined],
  ['the relay, which addresses by serial number', 12084004, 3],
])('offers nothing for %s', async (_, serialNumber, connectionType) => {
  const { visit } = await open(serialNumber, connectionType);
  expect(visit().isOffered).toBe(false);
});
