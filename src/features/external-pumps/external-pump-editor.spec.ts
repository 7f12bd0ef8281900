import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Modals } from '@app/navigation/modals';
import { CURRENT_DEVICE, DEVICE } from '@app/services/current-device';
import { OverlaysProvider } from '@app/services/overlays';
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { busDevices } from '@simulator/features/bus-devices';
import { ON_BUS } from '@simulator/fleet-bus';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { ExternalPumpEditor } from './external-pump-editor';
import type { VTControllerPumpInterval } from './external-pump-model';

/** In the first interval of the pump. */
const MORNING = 8 * 60 + 20;
const at = (Start: number): VTControllerPumpInterval => ({ Start, End: Start + 10, ModeAndData: [80, 0] });

async function open() {
  const connected = await connect('Medrix4', { features: [busDevices(ON_BUS)] });
  const { device, simulated, wait } = connected;
  simulated.clockOffset = MORNING - Number(simulated.get(CODES.CODE_MEDRIX4_TIME));
  const overlay = { present: () => () => undefined };
  let answer: unknown;
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      ExternalPumpEditor,
      { provide: DEVICE, useValue: device },
      { provide: Modals, useValue: { open: async () => answer } },
      {
        provide: OverlaysProvider,
        useValue: { loadingMessage: overlay, saveChangesMessage: overlay, changesSavedToast: () => undefined },
      },
    ],
  });
  TestBed.inject(CURRENT_DEVICE).set(device);
  const editor = TestBed.inject(ExternalPumpEditor);
  editor.open(0);
  await wait(30_000);
  const edit = (interval: VTControllerPumpInterval | undefined, edited: unknown) => {
    answer = edited;
    return editor.editInterval(interval);
  };
  return { ...connected, editor, edit, starts: () => editor.copy().PumpIntervals.map(({ Start }) => Start) };
}

it('keeps intervals in the order of the day, and marks none while the pump has other ones', async () => {
  const { editor, edit, starts, wait } = await open();
  expect([starts(), editor.running()]).toEqual([[480, 1200], 0]);
  await edit(undefined, at(60));
  expect([starts(), editor.running()]).toEqual([[60, 480, 1200], null]);
  await edit(editor.copy().PumpIntervals[1], 'deleted');
  await edit(editor.copy().PumpIntervals[0], at(1300));
  expect(starts()).toEqual([1200, 1300]);
  editor.writePage();
  await wait(30_000);
  expect([editor.changed(), editor.running()]).toEqual([false, 12]);
});

it('takes twelve intervals, and another one when one of them is gone', async () => {
  const { editor, edit } = await open();
  for (let i = 0; i < 10; i++) await edit(undefined, at(i));
  expect(editor.isFull()).toBe(true);
  await edit(editor.copy().PumpIntervals[3], 'deleted');
  expect(editor.isFull()).toBe(false);
});
