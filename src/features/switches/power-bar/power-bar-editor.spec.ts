import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { DEVICE } from '@app/services/current-device';
import { OverlaysProvider } from '@app/services/overlays';
import { expect, it } from 'vitest';
import { connect } from '../../../../tests/connected-device';
import { PowerBarCommand, PowerBarEditor } from './power-bar-editor';

const { SETDIGPBNUMBERING, SETDPNUMBERING, SETDIGPBINISTATE } = PowerBarCommand;

it('sends one command at a time, and each as whole as the first', async () => {
  const { device, simulated, outcome, wait } = await connect('Medrix3', {});
  const loadingMessage = { present: () => () => undefined };
  TestBed.configureTestingModule({
    providers: [
      PowerBarEditor,
      { provide: DEVICE, useValue: device },
      { provide: OverlaysProvider, useValue: { loadingMessage } },
      { provide: TranslateService, useValue: {} },
    ],
  });
  const editor = TestBed.inject(PowerBarEditor);
  await wait(1000);
  const send = async (command: PowerBarCommand) => {
    editor.option.set({ command });
    simulated.writes.length = 0;
    await outcome(editor.send());
    return simulated.writes;
  };
  const { DPBNumberingOffset, DPBIniState } = editor.config;
  DPBNumberingOffset().controlValue.set(7);
  DPBIniState().controlValue.set([true, false, false, false, false, true]);
  expect(await send(SETDIGPBINISTATE)).toEqual([{ code: 10404, value: 33 }]);
  expect(await send(SETDPNUMBERING)).toEqual([{ code: 10403, value: 7 }]);
  expect(await send(SETDIGPBINISTATE)).toEqual([{ code: 10404, value: 33 }]);

  // Four outputs fit in where six don't.
  DPBNumberingOffset().controlValue.set(21);
  const isValidFor = (command: PowerBarCommand) => {
    editor.option.set({ command });
    return editor.config().valid();
  };
  expect([SETDIGPBNUMBERING, SETDPNUMBERING, SETDIGPBINISTATE].map(isValidFor)).toEqual([false, true, true]);
});
