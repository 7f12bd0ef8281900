// @vitest-environment node

import {
  QUARVDEVICE_CONNECTIONTYPE_TCP_10001 as TCP,
  QUARVDEVICE_CONNECTIONTYPE_WS_SWMBUS,
  QUARVDEVICE_CONNECTIONTYPE_WS_ZIDIVIRUDA,
} from '@core/link/connection-types';
import { MEDRIX3_CODES as CODES } from '@core/model/codes/medrix3-codes';
import { PRODUCT_IDS } from '@core/model/product-ids';
import type { QuarvDevice } from '@core/model/quarv-device';
import { isRunning } from '@simulator/boot-loader';
import { DeviceBus } from '@simulator/features/bus-devices';
import { firmwareFile } from '@simulator/firmware-file';
import { POWER_BAR } from '@simulator/fleet-bus';
import { beforeAll, expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { type Firmware, readFirmware } from './firmware-records';
import { QuarvDeviceProviderMXBFirmware } from './mxb-firmware.provider';

/**
 * TRANSPARENT is the request that puts the controller into passing-on mode, and COUNT is an
 * ordinary enquiry that shows whether the controller itself answers again.
 */
const { CODE_MEDRIX3_CANTRANSPARENTMODE: TRANSPARENT, CODE_MEDRIX3_MXB_GETDEVICECOUNT: COUNT } = CODES;

/**
 * Read once for the whole suite. That works because the tests only read it: what an update changes
 * is the simulated device.
 */
let firmware: Firmware;
beforeAll(async () => {
  firmware = await readFirmware(firmwareFile('MXBFILE-06', 109, 12));
});

/**
 * Gives a test its own controller with one power bar on the bus. The clone matters because an
 * update writes `firmwareVersion` and `flash` into the power bar, which would otherwise carry over
 * to the next test through POWER_BAR.
 */
async function start(options: Parameters<typeof connect>[1] = {}) {
  const powerBar = structuredClone(POWER_BAR);
  const bus = new DeviceBus([powerBar]);
  const connected = await connect('Medrix3', { connectionType: TCP, features: [bus.feature], ...options });
  const { wait, outcome } = connected;

  /** Updates as the wizard does, and tells whether that was a success. */
  const update = (device = connected.device, isBuiltIn = false) => {
    const progress: string[] = [];
    const uploader = new QuarvDeviceProviderMXBFirmware(device, firmware, isBuiltIn);
    // A failure becomes a value instead of a rejection. So a test can let time pass first and look
    // at the outcome later, and the error itself shows up when `true` was expected.
    const updated = uploader
      .update((state, percent) => progress.push(`${state} ${Math.trunc(percent)}`))
      .then(
        () => true,
        (error: Error) => error,
      );
    return { progress, updated, done: () => uploader.resetConnection() };
  };
  // Yields the number of devices on the bus, here 1 for the single power bar, or undefined when no
  // answer was heard.
  const answers = async (device = connected.device) => {
    const told = await outcome(device.enqueueCodesForEnquiryAsync([{ code: COUNT }], 0), 2);
    return told?.[0]?.data;
  };
  // Lets time pass in steps of 100 until the promise has settled, so a caller needs no guess at
  // the duration. It returns the promise itself to pass on its value.
  const finish = async <T>(promise: Promise<T>): Promise<T> => {
    let isOver = false;
    void promise.finally(() => (isOver = true));
    while (!isOver) await wait(100);
    return promise;
  };
  return { ...connected, powerBar, bus, update, answers, finish };
}

/** The data that the device has to hold in the end. */
const expectedFlash = () =>
  firmware.records
    .filter(({ RecordType }) => RecordType === 2)
    .map(({ address, Data }) => [address, [...Data]])
    .sort();

it.each([TCP, QUARVDEVICE_CONNECTIONTYPE_WS_SWMBUS, QUARVDEVICE_CONNECTIONTYPE_WS_ZIDIVIRUDA])(
  'writes the firmware, leaves the start to the end, and then speaks with the controller as before (link %s)',
  async (connectionType) => {
    const { device, simulated, powerBar, update, answers, finish, wait } = await start({ connectionType });
    const { progress, updated, done } = update();
    await wait(20_000);
    expect(await updated).toBe(true);
    // 'ERASE_FLASH ' has 12 characters, so the slice leaves the percentage. After the first 0 come
    // eight steps, an erasure and a blank check for each of four sectors: 12.5 percent each, cut
    // to 12, 25, 37 and so on.
    expect(progress.filter((step) => step.startsWith('ERASE')).map((step) => step.slice(12))).toEqual([
      '0',
      '12',
      '25',
      '37',
      '50',
      '62',
      '75',
      '87',
      '100',
    ]);
    expect([powerBar.firmwareVersion, [...powerBar.flash!].sort()]).toEqual([109, expectedFlash()]);
    // The comparison above is sorted and says nothing about order. This one checks that the start
    // record was written last, which keeps a half-written device in its boot loader.
    expect([...powerBar.flash!.keys()].at(-1)).toBe(0xffffdc);
    // This isn't an Outdoor, so the high byte is 0 and the mode is plain 10. The single entry also
    // shows that the request isn't repeated, as a repetition would reach the boot loader.
    expect(simulated.writes.filter(({ code }) => code === TRANSPARENT)).toEqual([{ code: TRANSPARENT, value: 10 }]);
    // Nobody else may tell people of a silent link, or use it.
    expect(device.socket.isLent$.value).toBe(true);
    await finish(done());
    expect([device.socket.isLent$.value, await answers()]).toEqual([false, 1]);
  },
);

it('finds the boot loader also behind a controller that answers slowly', async () => {
  const { powerBar, simulated, update, finish } = await start();
  // 1500 ms is longer than the 500 ms of silence that `quiet` waits for, so a reply of the
  // controller can still come in after the first question to the boot loader. The uploader then
  // has to ask again.
  simulated.faults.delay = 1500;
  expect([await finish(update().updated), [...powerBar.flash!].sort()]).toEqual([true, expectedFlash()]);
});

// An answer after 3100 ms misses the limit of 3000 but falls into the 500 ms of quiet and is
// dropped. After 3600 ms it misses that too: the repetition left at about 3500, the old answer
// passes for its own, and the quiet after a repeated try has to swallow the real one.
it('tells a device that answers late from one that has lost a record', async () => {
  const { powerBar, bus, update, wait } = await start();
  // The answer to one record comes when its repetition is on its way, and the next record is refused.
  bus.trouble.answers = { 12: { late: 3100 }, 14: { bytes: [0] }, 15: { late: 3600 } };
  const { updated } = update();
  await wait(60_000);
  expect([await updated, [...powerBar.flash!].sort()]).toEqual([true, expectedFlash()]);
});

// The bus to leave out stands in the second byte: 10 + 1 * 256 = 266 leaves out the display, 10 +
// 2 * 256 = 522 the outer bus.
it.each([
  [PRODUCT_IDS.PRODUCTID_MEDRIX_3_OUTDOOR, false, 266],
  [PRODUCT_IDS.PRODUCTID_MEDRIX_3_OUTDOOR, true, 522],
])('chooses one of the two buses of an Outdoor (%s, built in: %s)', async (productId, isBuiltIn, mode) => {
  const { device, simulated, update, wait } = await start({ productId });
  device.productId = productId;
  update(device, isBuiltIn);
  await wait(5000);
  expect(simulated.writes.find(({ code }) => code === TRANSPARENT)?.value).toBe(mode);
});

it('gives the controller back also to a second phone that was connected all the time', async () => {
  const { join, powerBar, update, answers, finish, wait } = await start();
  const tablet = join();
  tablet.enqueueCodesForEnquiryAsync([{ code: COUNT }]).subscribe();
  await wait(2000);
  const { updated, done } = update();
  await wait(60_000);
  await updated;
  await finish(done());
  await wait(90_000);
  expect([await answers(), await answers(tablet), isRunning(powerBar)]).toEqual([1, 1, true]);
});

it('brings every device to the new firmware, whatever happens on the way', async () => {
  const { device: first, join, simulated, links, bus, powerBar, update, answers, finish, wait } = await start();
  const random = randomFrom(43);
  // Troubles only the next answer on the bus, and replaces any trouble set before.
  const next = (answer: { late?: number; bytes?: number[] }) =>
    (bus.trouble.answers = { [bus.answerCount + 1]: answer });
  // Taken in turn, so each of the eight comes 25 times in 200 runs. The late answers range from 0
  // to 4500 ms, on both sides of the 3000 ms limit and the quiet after it.
  const disturbances: ((device: QuarvDevice) => void)[] = [
    () => (simulated.faults.dropReplies = 1 + Math.floor(6 * random())),
    () => (simulated.faults.dropRequests = 1 + Math.floor(6 * random())),
    () => (simulated.faults.split = { after: 1, gap: 400 }),
    () => next({ late: 4500 * random() }),
    () => next({ bytes: [255 * random()] }),
    () => links.cut(),
    () => bus.startAnew(),
    // The app is closed.
    (device) => device.destroy(),
  ];
  let device = first;
  for (let run = 0; run < 200; run++) {
    Object.assign(powerBar, { firmwareVersion: 108, flash: undefined });
    for (let attempt = 0; attempt < 3 && !(powerBar.firmwareVersion === 109 && isRunning(powerBar)); attempt++) {
      const { updated, done } = update(device);
      // Only the first attempt is disturbed, at a random moment in its first three seconds. The
      // others have to repair what it left behind.
      if (!attempt) {
        await wait(3000 * random());
        disturbances[run % disturbances.length]!(device);
      }
      await finish(updated);
      Object.assign(simulated.faults, { split: undefined, dropReplies: 0, dropRequests: 0 });
      await finish(done());
      if ((await answers(device)) !== undefined) continue;
      // Stands for opening the app anew. The 15 seconds exceed the 13 of silence after which the
      // controller answers by itself again, so the new connection meets the controller and not the
      // boot loader.
      device.destroy();
      await wait(15_000);
      device = join();
      await wait(2000);
    }
    await wait(40_000);
    expect([await answers(device), [...powerBar.flash!].sort()], `run ${run}`).toEqual([1, expectedFlash()]);
  }
});

/** The same numbers each time. */
function randomFrom(seed: number): () => number {
  // The seed must not be 0, or every number would be 0. The products stay below 2^53 and are
  // therefore exact; 43 gives 722701 first, which is about 0.0003.
  let state = seed;
  return () => (state = (state * 16807) % 2147483647) / 2147483647;
}
