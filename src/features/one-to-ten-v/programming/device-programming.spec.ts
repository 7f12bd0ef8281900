import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { DEVICE } from '@app/services/current-device';
import { OverlaysProvider } from '@app/services/overlays';
import { oneToTenV } from '@simulator/features/one-to-ten-v';
import { expect, it } from 'vitest';
import { connect } from '../../../../tests/connected-device';
import { DeviceProgramming, NONE, ProgrammingStep } from './device-programming';

const [LED, PTC] = [10401, 8156];

async function connected(model: 'Medrix3' | 'MedrixMini' = 'Medrix3') {
  const { device, simulated, wait } = await connect(model, { features: [oneToTenV] });
  const loadingMessage = { present: () => () => undefined };
  TestBed.configureTestingModule({
    providers: [
      { provide: DEVICE, useValue: device },
      { provide: OverlaysProvider, useValue: { loadingMessage } },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
    ],
  });
  const begin = () => TestBed.runInInjectionContext(() => new DeviceProgramming());
  /** Each button is tapped twice. */
  const tap = (programming: DeviceProgramming, ...ways: ('next' | 'back')[]) => {
    for (const way of ways) {
      const step = programming.slides.currentStep();
      for (let taps = 0; taps < 2 && step === programming.slides.currentStep(); taps++)
        if (way === 'next') programming.slides.nextStep();
        else programming.slides.previousStep();
    }
    return programming.slides.currentStep().ID;
  };
  const choose = (name: string, device?: string) => {
    const programming = begin();
    programming.chosenDevice.set({ name: device ?? 'MEDRIX_GLIM' });
    tap(programming, 'next', 'next');
    programming.chosenFunction.set({ name });
    return programming;
  };
  return { simulated, wait, begin, tap, choose };
}

it('sends each device its own commands, once, and nothing else', async () => {
  const { simulated, wait, begin, tap } = await connected();
  const names = new Set(begin().devices.flatMap(({ functions }) => functions.map(({ name }) => name)));
  const sent: Record<string, number[]> = {};
  for (const { name: device, code } of begin().devices) {
    sent[device] = [];
    for (const name of [NONE, ...names]) {
      const programming = begin();
      expect(tap(programming, 'next')).toBe(ProgrammingStep.START);
      // First another device, with a function that this one may lack.
      programming.chosenDevice.set({ name: device === 'MEDRIX_GLIM' ? 'PTC' : 'MEDRIX_GLIM' });
      tap(programming, 'next', 'next');
      programming.chosenFunction.set({ name: programming.functions()[0]!.name });
      tap(programming, 'back', 'back');
      programming.chosenDevice.set({ name: device });
      expect(tap(programming, 'next', 'next', 'next')).toBe(ProgrammingStep.PROGRAM);
      if (name !== NONE && !programming.functions().some((one) => one.name === name)) continue;

      programming.chosenFunction.set({ name });
      tap(programming, 'back', 'next', 'next');
      await wait(500);
      expect(programming.slides.currentStep().ID).toBe(name === NONE ? ProgrammingStep.PROGRAM : ProgrammingStep.DONE);
      expect(programming.outcome()).toBe(name === NONE ? 'SLIDE_ERROR' : 'SLIDE_DONE');
      const writes = simulated.writes.splice(0);
      expect(writes.map((write) => write.code)).toEqual(name === NONE ? [] : [code === 'PROGRAM_PTC' ? PTC : LED]);
      sent[device].push(...writes.map(({ value }) => Number(value)));
    }
  }
  const driver = [127, 178, 229, 102, 153, 204, 255];
  expect(Object.values(sent).map((values) => values.sort())).toEqual(
    [[75, 125, 175, 225, 100, 150, 200], driver, driver, [76, ...driver], [76, ...driver], [2, 3, 4]].map((values) =>
      values.sort(),
    ),
  );
});

it.each([
  ['SWAP_CHANNEL', [75], 'SLIDE_UNKNOWN'],
  ['FLASH_1', [175, 175], 'SLIDE_DONE'],
])('after a lost answer repeats only what does not undo itself: %s', async (name, values, outcome) => {
  const { simulated, wait, tap, choose } = await connected();
  const programming = choose(name);
  simulated.faults.dropReplies = 1;
  tap(programming, 'next');
  await wait(10_000);
  expect(simulated.writes.map(({ value }) => value)).toEqual(values);
  expect([programming.slides.currentStep().ID, programming.outcome()]).toEqual([ProgrammingStep.DONE, outcome]);
});

it('fails when the device refuses, and offers no device that the controller cannot program', async () => {
  const { simulated, wait, begin, tap, choose } = await connected('MedrixMini');
  expect(begin().devices.map(({ name }) => name)).not.toContain('PTC');
  const programming = choose('MOON_DARKBLUE');
  simulated.faults.refuse.add(LED);
  tap(programming, 'next');
  await wait(10_000);
  expect(programming.outcome()).toBe('SLIDE_ERROR');
});

it('ends when the device stays silent', async () => {
  const { simulated, wait, tap, choose } = await connected();
  const programming = choose('FLASH_1');
  simulated.faults.silent = true;
  expect(tap(programming, 'next')).toBe(ProgrammingStep.PROGRAM);
  await wait(75_000);
  expect([programming.slides.currentStep().ID, programming.outcome()]).toEqual([ProgrammingStep.DONE, 'SLIDE_UNKNOWN']);
});
