import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { Modals } from '@app/navigation/modals';
import { CURRENT_DEVICE, DEVICE } from '@app/services/current-device';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { OverlaysProvider } from '@app/services/overlays';
import { streamGroups } from '@simulator/features/stream-groups';
import { expect, it, vi } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { clockText } from './stream-group-model';
import { StreamGroupTabsProvider } from './stream-group-tabs.provider';

/** Opens the first group. `answer` is what the next modal ends with. */
async function openGroup(options: Parameters<typeof connect>[1] = {}) {
  const { device, simulated, wait } = await connect('Medrix4', { features: [streamGroups], ...options });
  const overlay = { present: () => () => undefined };
  const modals = { answer: undefined as unknown, open: () => Promise.resolve(modals.answer) };
  const overlays = { loadingMessage: overlay, saveChangesMessage: overlay, changesSavedToast: vi.fn(), toast: vi.fn() };
  TestBed.configureTestingModule({
    providers: [
      StreamGroupTabsProvider,
      { provide: DEVICE, useValue: device },
      { provide: OverlaysProvider, useValue: overlays },
      { provide: Modals, useValue: modals },
      { provide: TranslateService, useValue: { instant: (_: string, values = {}) => values } },
      { provide: LocaleDateFormatPipe, useValue: { transform: (time: string) => time.slice(11, 16) } },
    ],
  });
  TestBed.inject(CURRENT_DEVICE).set(device);
  const editor = TestBed.inject(StreamGroupTabsProvider);
  editor.open(0);
  await wait(1000);
  const save = async () => {
    simulated.writes.length = 0;
    editor.writePage();
    await wait(1000);
    return simulated.writes.map(({ code }) => code);
  };
  return { editor, simulated, modals, overlays, save, wait };
}

it('saves the standard of old firmware, whatever the rows hold that its mode hides', async () => {
  // Permanent, with steps of 0 seconds.
  const { editor, save } = await openGroup({ firmwareVersion: 731, values: { 10833: 1, 10834: 0, 10835: 0 } });
  editor.intervals.sets[0]!.RandomReduction().controlValue.set(20);
  expect([editor.savable(), await save()]).toEqual([true, expect.arrayContaining([10839])]);
  editor.intervals.sets[0]!.Mode().controlValue.set(3);
  expect(editor.savable()).toBe(false);
});

it('marks the set that runs, but none while the device has others', async () => {
  const { editor, modals, save, wait } = await openGroup({
    values: { 10833: 1 + (1 << 8), 10840: 1, 10842: 0, 10843: 1439 },
  });
  await wait(2000);
  expect(editor.running()).toBe(1);
  modals.answer = 'deleted';
  await editor.editInterval(1);
  expect([editor.running(), editor.copy().sets.length]).toEqual([-1, 1]);
  await save();
  await wait(2000);
  expect(editor.running()).toBe(0);
});

it('says which interval has become shorter by another one', async () => {
  const { editor, modals, overlays } = await openGroup();
  const morning = editor.copy().sets[3]!;
  modals.answer = { ...morning, description: '', Start: clockText(9 * 3600), End: clockText(10 * 3600) };
  await editor.addInterval();
  expect(overlays.toast.mock.calls).toEqual([[{ interval: 'Morning 08:00 – 09:00' }]]);
});

it('keeps a pump in its group that was taken out and put back', async () => {
  const { editor, modals, simulated, save, wait } = await openGroup();
  for (const pumps of [
    [0, 1, 2, 5],
    [0, 1, 5],
    [0, 1, 2, 5],
  ]) {
    modals.answer = pumps;
    void editor.assignPumps();
    await wait(500);
  }
  await save();
  expect([simulated.get(10832), simulated.get(11832)]).toEqual([0b100111, 0b1000]);
  expect(editor.copy().Pumps.map(({ resourceIndex }) => resourceIndex)).toEqual([0, 1, 2, 5]);
});
