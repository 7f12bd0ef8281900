/*
 * Tests the display's record against simulated controllers: which items it offers and shows, and
 * which words a save sends. A helper connects a model and gives back functions for reading and
 * saving, of which the latter lists the writes by name and value. Several tests alter a word
 * between reading and saving, as a second phone would, and check that this change survives.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { resourcesOf } from '@app/feature/feature';
import { Loader } from '@app/services/loader';
import { nameOfCode } from '@core/model/codes/name-of-code';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import type { Parameter } from '@core/model/codes/parameter';
import { PRODUCT_IDS } from '@core/model/product-ids';
import * as simulated from '@simulator/features';
import { busDevices } from '@simulator/features/bus-devices';
import { ANALYSERS } from '@simulator/fleet-bus';
import { expect, it } from 'vitest';
import { connect } from '../../../../tests/connected-device';
import type { DisplayParas } from './display-codes';
import { DisplayItems } from './display-items';
import { ControllerDisplay } from './display.provider';

async function connected(model: Parameters<typeof connect>[0], options: Parameters<typeof connect>[1] = {}) {
  // Must come before the first inject(), which fixes the providers of the test bed.
  TestBed.configureTestingModule({ providers: [provideTranslateService({ lang: 'en' })] });
  // What other features give is loaded before, since that takes real time.
  const loader = TestBed.inject(Loader);
  await Promise.all(resourcesOf(await import('@features/index')).map((kind) => loader.load<unknown>(kind)));
  const features = [...Object.values(simulated), busDevices(ANALYSERS)];
  const { device, simulated: controller, outcome } = await connect(model, { features, ...options });
  const display = new ControllerDisplay(device, TestBed.inject(DisplayItems).offeredBy(device));
  const code = (parameter: Parameter, further = 0) => codeOfParameter(device.family, parameter) + further;
  return {
    code,
    controller,
    read: (seconds?: number) => outcome(display.read({ resourceIndex: 0 }, 'all', 'fresh'), seconds),
    save: async (record: DisplayParas, changes: Partial<DisplayParas>) => {
      // Forgets earlier writes, so that the result holds just those of this save.
      controller.writes.length = 0;
      expect(await outcome(display.write(record, changes))).toBe(true);
      return controller.writes.map(({ code, value }) => `${nameOfCode(device.family, code)}: ${value}`);
    },
  };
}

const without = (list: readonly number[] | null, index: number) => list!.filter((one) => one !== index);

it('changes one bit of what it shows or hides, whatever else was changed there meanwhile', async () => {
  // Its pumps know no "off" yet.
  const { code, controller, read, save } = await connected('Medrix4', { firmwareVersion: 730 });
  // Each row gives the word at the time of reading, the word as changed meanwhile, and the word
  // expected once item 0 is hidden. Only the kind's own bit may differ between the last two: 138
  // to 136 clears bit 1 of a lamp, 129 to 1 bit 7 of a sensor, 2318 to 2314 bit 2 of a pump.
  const words = [
    ['illuminationList', code('ILLUMINATION1_PROPS'), 106, 138, 136],
    ['illuminationList', code('ILLUMINATION1_PROPS'), 3083, 3083, 3081],
    ['sensorsList', code('SENSORPARA1_DISPLAYMODE'), 128, 129, 1],
    ['dosingList', code('DOSINGPUMP1_PROPS'), 2318, 2318, 2314],
  ] as const;
  for (const [kind, word, before, meanwhile, hidden] of words) {
    controller.set(word, before);
    const display = await read();
    expect(display[kind]).toContain(0);
    // Changed after the reading, so a save that built on the word as first read would fail the
    // check below.
    controller.set(word, meanwhile);
    expect(await save(display, { [kind]: without(display[kind], 0) })).toHaveLength(1);
    expect(controller.get(word)).toBe(hidden);
    const after = await read();
    expect(after[kind]).toEqual(without(display[kind], 0));
    // Showing the item again has to bring back the word exactly, with its other bits as they were.
    await save(after, { [kind]: display[kind] });
    expect(controller.get(word)).toBe(meanwhile);
  }
});

it('saves the other items whole, and nothing of them with the rest', async () => {
  const { code, controller, read, save } = await connected('Medrix4');
  // Sets bits 0, 4 and 15. No item is offered for bit 15, so it is missing from the list read
  // below, whose order is that of the offer and not of the bits.
  controller.set(code('DISPLAY_SHOWMASK1'), 0x8000 + 17);
  const display = await read();
  expect(display).toMatchObject({ miscList: [4, 0, 24], info1: 'My reef', info2: '', changeTime: 5 });
  const offered = display.offered.miscList!.map(({ value }) => value);
  expect(offered).toEqual(expect.arrayContaining([4, 12, 26, 0, 16, 17, 24]));
  expect(offered).not.toContain(25);
  // One write with an empty value: the masks aren't sent when only a text has changed.
  expect(await save(display, { info1: '' })).toEqual([expect.stringMatching(/: $/)]);
  // Another phone has chosen the first pump group too.
  controller.set(code('DISPLAY_SHOWMASK2'), 257);
  // Item 4 was left alone and stays, 12 is new: 16 + 4096 = 4112, without the unoffered bit 15. In
  // the second word, counted from 16 on, the pump group set meanwhile gives 1 and item 26 gives
  // 1024, while 24 was taken away: 1025.
  expect(await save(display, { miscList: [4, 12, 26] })).toEqual([
    'DISPLAY_SHOWMASK1: 4112',
    'DISPLAY_SHOWMASK2: 1025',
  ]);
});

it('is known on a slow link long before all the names are that people have given', async () => {
  const { controller, read } = await connected('Medrix4');
  // With slow answers the record must still arrive in the time allowed, which works only as long
  // as reading it doesn't wait for the names.
  controller.faults.delay = 1000;
  expect(await read(20)).toMatchObject({ info1: 'My reef', sensorsList: [0, 5] });
});

it.each([
  [PRODUCT_IDS.PRODUCTID_MEDRIX_MINI, false],
  [PRODUCT_IDS.PRODUCTID_MEDRIX_REZUREDE, true],
])('shows less on a small controller (%i)', async (productId, showsSensors) => {
  const { read, save } = await connected('MedrixMini', { productId });
  const display = await read();
  expect(display).toMatchObject({ info1: null, info2: null, dosingList: null, miscList: [24] });
  // Null stands for a kind that isn't offered, so this tells whether the controller shows sensors
  // at all.
  expect(display.sensorsList !== null).toBe(showsSensors);
  expect(display.offered.miscList!.map(({ value }) => value)).toEqual([16, 17, 18, 19, 24]);
  // Item 17 is bit 1 of the second word, hence 2. The first word is written for large controllers
  // only.
  expect(await save(display, { miscList: [17] })).toEqual(['DISPLAY_SHOWMASK2: 2']);
});
