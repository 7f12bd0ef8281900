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
import { TIMER_SWITCHMODE as MODE } from './timer-model';
import { TimerTabsProvider } from './timer-tabs.provider';

/** Opens the first timer, which is on from 8 to 20 h. */
async function openTimer() {
  const { device, simulated, wait } = await connect('Medrix4', { features: [timers] });
  const overlay = { present: () => () => undefined };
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
  const save = async () => {
    tabs.writePage();
    await wait(1000);
  };
  return { tabs, simulated, overlays, save };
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

it('takes no first day that lies behind the first cycle, since it would come back as an earlier one', async () => {
  const { tabs } = await openTimer();
  const { dayMode, interval, startIntervalOffset } = tabs.plan;
  dayMode().controlValue.set(DAYMODE.INTERVAL);
  interval().controlValue.set(7);
  const isSavable = [6, 7].map((days) => (startIntervalOffset().controlValue.set(days), tabs.savable()));
  expect(isSavable).toEqual([true, false]);
});
