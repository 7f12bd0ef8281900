/*
 * Draws the day of the group and turns gestures on the chart into edits of it. The points live in
 * `MultichannelSetupTabsProvider`, and both modes are computed from its signals: one averaged
 * curve, or a curve for each member. `move` and `add` don't touch the curves but hand new points
 * to the provider under `tabs.chart`, from which the curves follow. The time in the local form is
 * only for the test on the lamp.
 */
import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { form, max } from '@angular/forms/signals';
import type { ToggleCustomEvent } from '@ionic/angular';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { Held } from '@app/feature/held';
import { RowGroup, SegmentRow, SettingsForm, SliderRow, timeText, WritePermissionRequired } from '@app/forms';
import { Alerts } from '@app/services/alerts';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { DayChart, type EntryTime } from '@app/widgets/day-chart';
import type { CurveEntry, Place } from '@app/widgets/day-curve';
import { dayTest } from '@features/illumination/illumination.provider';
import { average } from '../group-day';
import { coloursOf } from '../group-light';
import { MultichannelSetupTabsProvider } from '../multichannel-setup-tabs.provider';

/** Of light whose colour isn't known. */
const YELLOW = '#f4df42';

/** The day of a group as one curve in the colours of its light, or as a curve for each channel; and that day on the lamp. */
@Component({
  selector: 'app-chart-multichannel-setup',
  imports: [
    DayChart,
    Held,
    IonItem,
    IonToggle,
    RowGroup,
    SegmentRow,
    SettingsForm,
    SliderRow,
    TranslatePipe,
    WritePermissionRequired,
  ],
  templateUrl: './chart-multichannel-setup.html',
  styleUrl: './chart-multichannel-setup.css',
})
export class ChartMultichannelSetup {
  protected readonly tabs = inject(MultichannelSetupTabsProvider);
  private readonly alerts = inject(Alerts);
  private readonly translate = inject(TranslateService);
  private readonly times = inject(LocaleDateFormatPipe);

  private readonly view = signal({ mode: 'simple', time: 0 as number | null });
  /**
   * The last minute of a day is 1439, or 23:59; 1440 would already be the next midnight.
   */
  protected readonly form = form(this.view, (row) => max(row.time, 24 * 60 - 1));
  protected readonly modes = [
    { value: 'simple', text: 'MULTICHANNEL_SETUP.CHART_MODE.SIMPLE' },
    { value: 'advanced', text: 'MULTICHANNEL_SETUP.CHART_MODE.ADVANCED' },
  ];
  protected readonly isAdvanced = computed(() => this.view().mode === 'advanced');
  /** The channel whose curve a finger moves. */
  protected readonly chosen = linkedSignal<number, number>({
    // Only another number of them is news: an edit must not choose another channel.
    source: computed(() => this.tabs.channels().length),
    // Back to the first channel, since the former place may not exist among fewer channels.
    computation: () => 0,
  });
  /** The other curves go along in time. */
  protected readonly moving = signal<EntryTime | undefined>(undefined);

  protected readonly curves = computed(() => (this.isAdvanced() ? this.channelCurves() : [this.average()]));
  /**
   * Without known lamps `colours` is empty, so the entries have no colour of their own and only
   * that of the curve is left. Only the time of an entry can move: an average can't be split up
   * into levels again.
   */
  private readonly average = computed(() => {
    const [points, lamps] = [this.tabs.points(), this.tabs.lamps()];
    const colours = lamps ? coloursOf(points, lamps) : [];
    return {
      name: this.translate.instant('MULTICHANNEL_SETUP.AVERAGE_CHART'),
      colour: YELLOW,
      entries: points.map((point, place): CurveEntry => ({
        at: point.time,
        value: average(point),
        moves: 'time',
        colour: colours[place],
      })),
    };
  });
  private readonly channelCurves = computed(() =>
    this.tabs.copy().members.map(({ resourceIndex, Color: colour, IlluminationTimes }) => ({
      name: this.tabs.names()[resourceIndex]!,
      colour,
      entries: IlluminationTimes.map(({ time: at, brightness: value }) => ({ at, value })),
    })),
  );

  protected readonly timeText = (minutes: number): string => this.times.transform(timeText(minutes), 'LT');
  /**
   * The function is called for the minute to show and gives undefined during an edit. An emptied
   * time field counts as 0, midnight.
   */
  protected readonly test = () =>
    dayTest(this.tabs.device, () => (this.tabs.isEditing() ? undefined : (this.view().time ?? 0)));

  /**
   * The `index` counts points, which are the same for all channels, so a new time applies to every
   * channel. With levels [90, 45, 60] and channel 1 chosen, a drag to 50 gives [90, 50, 60]; in
   * the simple mode the levels stay as they are.
   */
  protected move({ index, entry }: { index: number; entry: CurveEntry }): void {
    const points = this.tabs.points();
    const { levels } = points[index]!;
    const moved = { time: entry.at, levels: this.isAdvanced() ? levels.with(this.chosen(), entry.value) : levels };
    this.tabs.setPoints(this.tabs.chart, points.with(index, moved));
  }

  protected add({ at: time, value }: Place): void {
    // A new point starts with the same level everywhere: 40 with three channels becomes [40, 40,
    // 40].
    const levels = this.tabs.channels().map(() => value);
    if (!this.tabs.isFull()) return void this.tabs.editTime(this.tabs.chart, undefined, { time, levels });
    void this.alerts.tell('MULTICHANNEL_SETUP.ALERT_MAX_POINTS_EXCEEDED.MESSAGE');
  }

  /** The lamp shows the day that the device has. */
  protected async offerSave({ detail }: ToggleCustomEvent): Promise<void> {
    // Switching off needs no question, and neither does a day without changes to save.
    if (!detail.checked || !this.tabs.savable()) return;
    if (await this.alerts.ask('MULTICHANNEL_SETUP.ALERT_SAVE_BEFORE_TEST.MESSAGE')) this.tabs.writePage();
  }
}
