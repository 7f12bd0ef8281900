import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { DAYMODE } from '@app/feature/run-days';
import { Alerts } from '@app/services/alerts';
import { CURRENT_DEVICE, DEVICE } from '@app/services/current-device';
import { OverlaysProvider } from '@app/services/overlays';
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { timers } from '@simulator/features/timers';
import { expect, it, vi } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { TIMER_SWITCHMODE as MODE, type TimerPara } from './timer-model';
import { TimerTabsProvider } from './timer-tabs.provider';
import { timersOf } from './timer.provider';

/** Opens the first timer, which is on from 8 to 20 h. */
async function openTimer() {
  const { device, join, simulated, wait, result } = await connect('Medrix4', { features: [timers] });
  // People give up what has failed.
  const overlay = { present: () => () => undefined, showAlert: ({ giveUp }: { giveUp(): void }) => giveUp() };
  const overlays = {
    loadingMessage: overlay,
    saveChangesMessage: overlay,
    changesSavedToast: vi.fn(),
    timesOverlapAlert: vi.fn(),
  };
  TestBed.configureTestingModule({
    providers: [
      TimerTabsProvider,
      { provide: DEVICE, useValue: device },
      { provide: OverlaysProvider, useValue: overlays },
      { provide: Alerts, useValue: { ask: () => Promise.resolve(true) } },
      { provide: TranslateService, useValue: { instant: () => ({}) } },
    ],
  });
  TestBed.inject(CURRENT_DEVICE).set(device);
  const tabs = TestBed.inject(TimerTabsProvider);
  tabs.open(0);
  await wait(1000);
  const save = async (duration = 1000) => {
    tabs.writePage();
    await wait(duration);
  };
  /** What another phone saves. */
  const saveElsewhere = async (changes: Partial<TimerPara>) => {
    const phone = join();
    await result(phone.loadDetailedSystemInformation());
    const others = timersOf(phone);
    const timer = (await result(others.read({ resourceIndex: 0 }, 'all'))) as TimerPara;
    expect(await result(others.write(timer, changes))).toBe(true);
  };
  return { tabs, simulated, overlays, save, saveElsewhere };
}

it('saves nothing while one tab lacks what its mode needs, also from the other tab', async () => {
  const { tabs, simulated, save } = await openTimer();
  const { switchMode, Flowrate, dosingsPerDay, RatePerDosing } = tabs.mode;
  if (await tabs.mayChangeMode()) switchMode().controlValue.set(MODE.AUTODOSING);
  tabs.plan.weekdays().controlValue.set([0]);
  expect(tabs.savable()).toBe(false);
  await save();
  expect(simulated.writes).toEqual([]);

  Flowrate().controlValue.set(20);
  dosingsPerDay().controlValue.set(12);
  RatePerDosing().controlValue.set(0.5);
  await save();
  expect(simulated.get(CODES.CODE_MEDRIX4_TIMER1_PROPS)).toBe((12 << 11) | (MODE.AUTODOSING << 7));
  expect([tabs.changed(), tabs.copy().dosingsPerDay, tabs.copy().weekdays]).toEqual([false, 12, [0]]);
});

it('keeps times that run into each other, and tells so', async () => {
  const { tabs, simulated, overlays, save } = await openTimer();
  tabs.replaceEntry([], [{ Start: 19 * 60, End_Duration: 21 * 60 }]);
  await save();
  expect(overlays.timesOverlapAlert).toHaveBeenCalled();
  expect([simulated.writes.length, tabs.copy().Switchtimes.length, tabs.changed()]).toEqual([0, 2, true]);
});

it('keeps edited times with the mode that they were made for, and shows what another phone has saved once they are as before', async () => {
  const { tabs, save, saveElsewhere } = await openTimer();
  const { Switchtimes } = tabs.copy();
  const edited = [{ Start: 485, End_Duration: 1200 }];
  const waits = [
    { Start: 10, End_Duration: 20 },
    { Start: 30, End_Duration: 40 },
  ];
  tabs.plan.Switchtimes().controlValue.set(edited);
  await saveElsewhere({ switchMode: MODE.CYCLIC, Switchtimes: waits });
  await save(5000);
  expect(tabs.copy()).toMatchObject({ switchMode: MODE.NORMAL, Switchtimes: edited });
  tabs.plan.Switchtimes().controlValue.set(Switchtimes);
  await save();
  expect(tabs.copy()).toMatchObject({ switchMode: MODE.CYCLIC, Switchtimes: waits });
});

it('takes no first day that lies behind the first cycle, since it would come back as an earlier one', async () => {
  const { tabs } = await openTimer();
  const { dayMode, interval, startIntervalOffset } = tabs.plan;
  dayMode().controlValue.set(DAYMODE.INTERVAL);
  interval().controlValue.set(7);
  const isSavable = [6, 7].map((days) => (startIntervalOffset().controlValue.set(days), tabs.savable()));
  expect(isSavable).toEqual([true, false]);
});
