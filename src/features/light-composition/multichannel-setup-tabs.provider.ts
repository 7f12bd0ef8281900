import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { type FieldTree, schema } from '@angular/forms/signals';
import { TranslateService } from '@ngx-translate/core';
import type { Resource } from '@app/feature/bound-rows';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import type { Resources } from '@app/feature/device-resources';
import { DeviceTasks } from '@app/feature/device-tasks';
import { ResourceLists } from '@app/feature/resource-lists';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { OverlaysProvider } from '@app/services/overlays';
import type { LightMixProject } from '@core/model/light-mix-project';
import { supports } from '@core/model/limits/supports';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import { getLightsourceShortNameKey, lightSources } from '@features/illumination/light-sources.provider';
import {
  addIlluminationChannel,
  formatChannels,
  type Group,
  MULTICHANNELSETUP_MAXALLOWEDCHANNELS,
  readIlluminationChannels,
} from '@features/illumination/multichannel.provider';
import {
  catchError,
  defaultIfEmpty,
  defer,
  EMPTY,
  filter,
  finalize,
  first,
  map,
  type Observable,
  of,
  switchMap,
} from 'rxjs';
import { applyProject } from './apply-project';
import { type GroupPoint, hasOverlap, pointsOf, withPoints } from './group-day';
import { type Lamp, lampsOf } from './group-light';
import { saveGroup } from './group-save';
import { MultichannelSetupTimeModal } from './pages';
import type { ChannelAssignment } from './wizard/channel-assignment';

/** The channels that mix one light. */
export interface MultichannelGroup extends Resource {
  /** As the device has them. */
  readonly asRead: Group;
  /** With the times that they have in common. */
  readonly members: Group;
}

/** A channel as the screens show it. */
export interface GroupChannel {
  readonly resourceIndex: number;
  readonly name: string;
  /** Where the light of all channels is known. */
  readonly lamp?: Lamp;
}

const groupOf = (device: QuarvDevice): Resources<MultichannelGroup> => ({
  empty: { resourceIndex: 0, asRead: [], members: [] },
  installed: () => of([{ resourceIndex: 0 }]),
  read: () =>
    readIlluminationChannels(device).pipe(
      map((asRead) => ({ resourceIndex: 0, asRead, members: formatChannels(asRead) })),
    ),
  write: ({ asRead }, { members = asRead }) => saveGroup(device, asRead, members),
  follow: () => EMPTY,
});

const NOON = 12 * 60;

/** The group that the chart tab and the settings tab edit. Each hands over its own form, which gets the mark of the change. */
@Injectable()
export class MultichannelSetupTabsProvider extends DeviceRecordEditor<MultichannelGroup> {
  private readonly deviceTasks = inject(DeviceTasks);
  private readonly overlays = inject(OverlaysProvider);
  private readonly modals = inject(Modals);
  private readonly alerts = inject(Alerts);
  private readonly translate = inject(TranslateService);

  readonly chart = this.formFor(schema(() => undefined));
  readonly details = this.formFor(schema(() => undefined));

  readonly points = computed(() => pointsOf(this.copy().members));
  readonly isFull = computed(
    () => this.points().length >= getValidationParas(this.device).illumination.illuminationPointsCount,
  );
  /** A point is being edited, and perhaps shown on the lamp: nothing else may be shown there meanwhile. */
  readonly isEditing = signal(false);

  /** Come when they are there: without internet nobody waits for them. */
  readonly lightSources = lightSources();
  readonly lamps = computed(() =>
    supports(this.device, 'multichannelSetup', 'spectraMinFirmware')
      ? lampsOf(this.copy().members, this.lightSources())
      : undefined,
  );

  private readonly lists = inject(ResourceLists);
  /** All names take a while: they are read once the group is there, for which people wait. */
  private readonly listed = toSignal(
    toObservable(this.known).pipe(
      first(Boolean),
      switchMap(() => this.lists.of(this.device, 'illumination')),
      catchError(() => of([])),
    ),
  );
  /** What people call each channel of the device. */
  readonly names = computed(() =>
    Array.from({ length: this.device.illuminationCount }, (_, index) => {
      const { description = '' } = this.listed()?.[index] ?? {};
      return description || `${this.translate.instant('ILLUMINATION.ILLUMINATION')} ${index + 1}`;
    }),
  );
  readonly channels = computed(() =>
    this.copy().members.map(({ resourceIndex, LightSourceID }, member): GroupChannel => {
      const lamp = this.lamps()?.[member];
      const key = lamp && getLightsourceShortNameKey(this.lightSources(), LightSourceID);
      const colour = key && this.translate.instant(key);
      const name = this.names()[resourceIndex]!;
      // Two channels can have the same light, and some are called after it.
      return { resourceIndex, name: colour && colour !== name ? `${name} (${colour})` : name, lamp };
    }),
  );

  constructor() {
    super(groupOf);
  }

  setPoints(tab: FieldTree<MultichannelGroup>, points: readonly GroupPoint[]): void {
    tab.members().controlValue.set(withPoints(this.copy().members, points));
  }

  /** Asks for the light at a time, in place of the point at this place, or to add one: then it may be proposed. */
  async editTime(tab: FieldTree<MultichannelGroup>, place?: number, proposed?: GroupPoint): Promise<void> {
    const channels = this.channels();
    if (!channels.length) return;
    const before = this.points();
    const isNew = place === undefined;
    const point = (isNew ? proposed : before[place]) ?? { time: NOON, levels: channels.map(() => 0) };
    this.isEditing.set(true);
    const changed = await this.modals
      .open(MultichannelSetupTimeModal, { channels, point, isNew })
      .finally(() => this.isEditing.set(false));
    if (!changed) return;
    const points = before.toSpliced(place ?? before.length, isNew ? 0 : 1, ...changed);
    // What the device held before may overlap already: it can only be put right bit by bit.
    if (changed.length && hasOverlap(points) && !hasOverlap(before)) this.overlays.timesOverlapAlert(true);
    else this.setPoints(tab, points);
  }

  /** Takes a channel into the group, or out of it. */
  setMember(resourceIndex: number, isMember: boolean): void {
    const { members } = this.copy();
    if (isMember === members.some((channel) => channel.resourceIndex === resourceIndex)) return;
    if (isMember && members.length >= MULTICHANNELSETUP_MAXALLOWEDCHANNELS) return this.tellTooMany();
    const changed: Observable<Group> = isMember
      ? addIlluminationChannel(this.device, () => this.copy().members, resourceIndex).pipe(this.deviceTasks.reading())
      : of(members.filter((channel) => channel.resourceIndex !== resourceIndex));
    changed
      .pipe(takeUntilDestroyed(this.injector.get(DestroyRef)))
      .subscribe((members) => this.details.members().controlValue.set(members));
  }

  /**
   * Gives the device the light sources and the day of a lamp. They take the place of the whole group. If people give that up, they may
   * want back which channels led to the lamp before.
   */
  saveLCPSettings(project: LightMixProject, assignment?: ChannelAssignment): void {
    const channels = new Set(project.LightSources.map((source) => source.AssignedIlluminationChannel));
    if (channels.size > MULTICHANNELSETUP_MAXALLOWEDCHANNELS) return this.tellTooMany();
    applyProject(this.device, project)
      .pipe(
        this.deviceTasks.saving(),
        defaultIfEmpty(false),
        switchMap((isSaved) => (isSaved || !assignment?.isChanged ? EMPTY : this.undo(assignment))),
        // Also after a failure: a part may have been taken.
        finalize(() => this.readPage()),
      )
      .subscribe();
  }

  private undo(assignment: ChannelAssignment): Observable<unknown> {
    return defer(() => this.alerts.ask('MULTICHANNEL_SETUP.CONFIGURE_ILLUMINATION_WIZARD.ALERT_CANCEL.MESSAGE')).pipe(
      filter(Boolean),
      switchMap(() => assignment.rollbackAssignment().pipe(this.deviceTasks.writing())),
      // Nobody is asked who has left the device.
      this.device.untilDestroyed(),
    );
  }

  override writePage(): void {
    if (hasOverlap(this.points())) this.overlays.timesOverlapAlert();
    else super.writePage();
  }

  private tellTooMany(): void {
    this.overlays.toast(this.translate.instant('MULTICHANNEL_SETUP.VIEW_DETAILS.TOAST_MAX_CHANNELS'));
  }
}
