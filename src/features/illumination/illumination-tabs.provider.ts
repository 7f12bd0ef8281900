import { computed, inject, Injectable } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { type FieldTree, schema } from '@angular/forms/signals';
import { filter, map, switchMap } from 'rxjs';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { readBeside } from '@app/feature/read-beside';
import { changedFields } from '@app/forms/changed-fields';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { OverlaysProvider } from '@app/services/overlays';
import { Family } from '@core/model/family';
import { isMoonlightChannel } from '@core/model/light-colors';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { supports } from '@core/model/limits/supports';
import type { IlluminationChannelPara, IlluminationTimePoint } from './illumination-model';
import { channelRules, type Source } from './illumination-rules';
import { type DayEntry, entriesOf, hasOverlap, isFull, slotsOf } from './illumination-times';
import { illuminationOf, isCircle } from './illumination.provider';
import { IlluminationTimeModal } from './pages';

/** In the list of light sources. */
const LIGHTSOURCEID_MOONLIGHT = 75;
/** Of a luminaire that does what another one tells it. */
const WIRELESS_SLAVE = 2;

/** The channel that the settings tab and the chart tab edit. Each hands over its own form, which gets the mark of the change. */
@Injectable()
export class IlluminationTabsProvider extends DeviceRecordEditor<IlluminationChannelPara> {
  private readonly overlays = inject(OverlaysProvider);
  private readonly alerts = inject(Alerts);
  private readonly modals = inject(Modals);

  readonly limits = getValidationParas(this.device).illumination;
  private readonly source = readBeside<Source | undefined>(
    toObservable(computed(() => (this.known() ? this.copy().IsCopyFrom : -1))).pipe(
      filter((index) => index >= 0),
      switchMap((index) =>
        isCircle(this.device, this.copy().resourceIndex, index).pipe(map((isCircle) => ({ index, isCircle }))),
      ),
    ),
    undefined,
  );
  readonly details = this.formFor(
    channelRules(
      this.device,
      this.limits,
      () => this.copy().RadiationIsmWperW,
      () => this.source(),
    ),
  );
  readonly chart = this.formFor(schema(() => undefined));

  readonly entries = computed(() => entriesOf(this.copy()));
  readonly isFull = computed(() => isFull(this.copy(), this.limits.illuminationPointsCount));
  /** It runs the day of another channel, or of the group to which it belongs. */
  readonly hasOwnDay = computed(() => this.copy().IsCopyFrom < 0 && !this.copy().BelongsToMultichannel);

  /** As the device has it: only then does it know the colour. */
  readonly isMoonlightChannel = computed(() => {
    const { resourceIndex, LightSourceID, wirelessMode } = this.stored;
    return this.device.family === Family.KQ8
      ? isMoonlightChannel(this.device, resourceIndex) && wirelessMode !== WIRELESS_SLAVE
      : supports(this.device, 'illumination', 'moonlightColorSupportMinFirmware') &&
          LightSourceID === LIGHTSOURCEID_MOONLIGHT;
  });

  constructor() {
    super(illuminationOf);
  }

  /** Asks for a time, in place of the entry at this place, or to add it: then one may be proposed. */
  async editIlluminationTime(tab: FieldTree<IlluminationChannelPara>, place?: number, proposed?: DayEntry) {
    const { Dimmable } = this.copy();
    const isNew = place === undefined;
    const entry = isNew ? proposed : this.entries()[place];
    const changed = await this.modals.open(IlluminationTimeModal, { entry, isNew, dimmable: Dimmable });
    if (!changed) return;
    const before = this.copy();
    const entries = this.entries().toSpliced(place ?? this.entries().length, isNew ? 0 : 1, ...changed);
    const IlluminationTimes = slotsOf(entries);
    // What the device held before may overlap already: it can only be put right bit by bit.
    if (changed.length && hasOverlap({ ...before, IlluminationTimes }) && !hasOverlap(before))
      this.overlays.timesOverlapAlert(true);
    else this.setTimes(tab, IlluminationTimes);
  }

  setTimes(tab: FieldTree<IlluminationChannelPara>, times: readonly IlluminationTimePoint[]): void {
    tab.IlluminationTimes().controlValue.set(times);
  }

  /** Brightness at a time means nothing to a lamp that is only switched: its day begins anew, if the user agrees. */
  mayChangeMode = async (): Promise<boolean> => {
    if (!this.copy().IlluminationTimes.length) return true;
    const mayChange = await this.alerts.ask('SHARED.CONFIRM_CLEAR_TIMETABLE.MESSAGE');
    if (mayChange) this.setTimes(this.details, []);
    return mayChange;
  };

  override writePage(): void {
    const isEdited = 'IlluminationTimes' in changedFields(this.stored, this.copy());
    if (isEdited && hasOverlap(this.copy())) this.overlays.timesOverlapAlert();
    else super.writePage();
  }
}
