import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { ResourceLists } from '@app/feature/resource-lists';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { CURRENT_DEVICE, DEVICE } from '@app/services/current-device';
import { OverlaysProvider } from '@app/services/overlays';
import { getLightMixProject } from '@core/model/light-mix-project';
import { LightSourceList } from '@features/illumination/light-sources.provider';
import { sampleLightSources } from '@simulator/cloud/light-sources';
import { illumination } from '@simulator/features/illumination';
import { of, tap } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { replacedDays } from './apply-project';
import type { GroupPoint } from './group-day';
import { MultichannelSetupTabsProvider } from './multichannel-setup-tabs.provider';
import type { ChannelAssignment } from './wizard/channel-assignment';

/** The properties of the first channel, and of the sixth and seventh, which are a group. */
const [PROPS, SIXTH, SEVENTH] = [357, 1411, 1465];
const IN_GROUP = 512;

async function openGroup(sources: Promise<unknown> = Promise.resolve(sampleLightSources()), values = {}) {
  const connected = await connect('Medrix4', { features: [illumination], values });
  const { device, wait } = connected;
  const overlay = { present: () => () => undefined, showAlert: vi.fn() };
  const overlays = {
    loadingMessage: overlay,
    saveChangesMessage: overlay,
    changesSavedToast: vi.fn(),
    timesOverlapAlert: vi.fn(),
    toast: vi.fn(),
  };
  const modals = { answer: undefined as readonly GroupPoint[] | undefined, open: () => Promise.resolve(modals.answer) };
  /** Whether the group was known when the names of all channels were asked for. */
  const asked: boolean[] = [];
  const lists = { of: () => of([]).pipe(tap(() => asked.push(tabs.known()))) };
  TestBed.configureTestingModule({
    providers: [
      MultichannelSetupTabsProvider,
      { provide: DEVICE, useValue: device },
      { provide: OverlaysProvider, useValue: overlays },
      { provide: Modals, useValue: modals },
      { provide: Alerts, useValue: { ask: async () => true } },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
      { provide: ResourceLists, useValue: lists },
      { provide: LightSourceList, useValue: { getLightsourcesArray: () => sources } },
    ],
  });
  TestBed.inject(CURRENT_DEVICE).set(device);
  const tabs = TestBed.inject(MultichannelSetupTabsProvider);
  tabs.open();
  await wait(2000);
  const members = () => tabs.copy().members.map(({ resourceIndex }) => resourceIndex);
  const tick = async (index: number, isMember: boolean) => {
    tabs.setMember(index, isMember);
    await wait(1000);
    return members();
  };
  return { ...connected, tabs, overlays, overlay, modals, members, tick, asked };
}

it('keeps an edited day when its first channel leaves and comes back', async () => {
  const { tabs, simulated, overlays, modals, tick, wait } = await openGroup();
  modals.answer = [{ time: 600, levels: [40, 60] }];
  await tabs.editTime(tabs.chart);
  modals.answer = [{ time: 780, levels: [0, 0] }];
  await tabs.editTime(tabs.chart);
  expect(overlays.timesOverlapAlert.mock.calls).toEqual([[true]]);
  expect([await tick(5, false), await tick(5, true)]).toEqual([[6], [5, 6]]);
  expect(tabs.points().map(({ time }) => time)).toEqual([540, 600, 780, 1260]);
  tabs.writePage();
  await wait(3000);
  expect([simulated.get(SIXTH), simulated.get(SEVENTH)]).toEqual(Array(2).fill(IN_GROUP + 4 * 16 + 8));
  expect(tabs.changed()).toBe(false);
});

it('lets no channel join that cannot be read, nor a seventeenth', async () => {
  const { simulated, overlays, tick } = await openGroup();
  simulated.faults.refuse.add(PROPS);
  expect(await tick(0, true)).toEqual([5, 6]);
  for (let index = 1; index < 17; index++) await tick(index, true);
  expect([(await tick(17, true)).length, overlays.toast.mock.calls.length]).toEqual([16, 1]);
});

it('shows the group without waiting for the list of light sources, nor for the names of all channels', async () => {
  const { tabs, asked } = await openGroup(new Promise(() => undefined));
  expect([tabs.known(), tabs.lamps(), tabs.channels().length]).toEqual([true, undefined, 2]);
  expect(asked).toEqual([true]);
});

it('takes a lamp over the whole group, and after a failure shows what the device has', async () => {
  const { tabs, simulated, members, wait } = await openGroup();
  const project = getLightMixProject(0)!;
  simulated.faults.refuse.add(PROPS);
  tabs.saveLCPSettings(project);
  await wait(5000);
  // What left the group in the device has left it here.
  const isIn = (props: number) => (Number(simulated.get(props)) & IN_GROUP) > 0;
  expect([members().includes(5), members().includes(6)]).toEqual([isIn(SIXTH), isIn(SEVENTH)]);
  expect(tabs.changed()).toBe(false);

  simulated.faults.refuse.clear();
  tabs.saveLCPSettings(project);
  await wait(8000);
  expect([members(), tabs.points().length, isIn(SEVENTH)]).toEqual([[0, 1, 2, 4, 5], 8, false]);
  // The sixth channel shines in cool white.
  expect(tabs.copy().members.at(-1)).toMatchObject({ LightSourceID: 19, RadiationPower: 240 });
});

it('gives the lamp its old channels back when its day is refused, and people give up', async () => {
  const { tabs, simulated, overlay, wait, outcome, device } = await openGroup();
  const project = getLightMixProject(0)!;
  expect(await outcome(replacedDays(device, project))).toEqual([0, 1, 2, 4]);
  const assignment = { isChanged: true, rollbackAssignment: vi.fn(() => of(true)) };
  simulated.faults.refuse.add(PROPS);
  tabs.saveLCPSettings(project, assignment as Partial<ChannelAssignment> as ChannelAssignment);
  await wait(8000);
  expect(assignment.rollbackAssignment).not.toHaveBeenCalled();
  overlay.showAlert.mock.lastCall![0].giveUp();
  await wait(1000);
  expect(assignment.rollbackAssignment).toHaveBeenCalledOnce();
});
