/*
 * Shows the day of a group as a curve and as sets, and turns what people do there into changes of
 * the group. The sets come from the editor's copy, and the curve and the sortable and fixed places
 * are computed from them. Moving, reordering, editing and duplicating are passed to the editor,
 * which comes from the page above. As no second copy is kept here, the view follows the editor.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import type { ReorderEndCustomEvent } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonReorder } from '@ionic/angular/ion-reorder';
import { IonReorderGroup } from '@ionic/angular/ion-reorder-group';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { AddRow, RowGroup, SettingsForm, TextRow, WriteAccess, WritePermissionRequired } from '@app/forms';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { DayChart } from '@app/widgets/day-chart';
import type { CurveEntry } from '@app/widgets/day-curve';
import { curveOf, moved, placesToSort, reordered } from '../intervals';
import { NocturnalDecreaseSettings } from '../nocturnal-decrease-settings';
import { ActivationMode, type CurrentPumpGroupParaSet } from '../stream-group-model';
import { StreamGroupTabsProvider } from '../stream-group-tabs.provider';
import { MODE_ICONS } from '../stream-icons';

/** What a group does over the day: its standard, and the intervals that take its place. */
@Component({
  selector: 'app-stream-group-intervals',
  imports: [
    AddRow,
    DayChart,
    IonButton,
    IonIcon,
    IonReorder,
    IonReorderGroup,
    NgTemplateOutlet,
    NocturnalDecreaseSettings,
    RowGroup,
    SettingsForm,
    TextRow,
    TranslatePipe,
    WritePermissionRequired,
  ],
  templateUrl: './stream-group-intervals.html',
  styleUrl: './stream-group-intervals.css',
})
export class StreamGroupIntervals {
  protected readonly editor = inject(StreamGroupTabsProvider);
  protected readonly access = inject(WriteAccess);
  private readonly translate = inject(TranslateService);
  private readonly times = inject(LocaleDateFormatPipe);

  protected readonly icons = MODE_ICONS;
  /**
   * Place 0 is the standard, and the intervals follow from place 1. The methods below count on
   * that order.
   */
  private readonly sets = computed(() => this.editor.copy().sets);
  /**
   * An entry carries the place of its set, since its own index in the curve need not be that
   * place.
   */
  private readonly entries = computed(() => curveOf(this.sets()));
  protected readonly curve = computed(() => ({
    name: this.translate.instant('STREAM_GROUPS.TAB_INTERVALS'),
    colour: 'var(--app-accent)',
    entries: this.entries(),
  }));

  /** One alone has no order. */
  protected readonly sortable = computed(() => {
    // If just place 3 can be sorted, this gives an empty list, and place 3 then counts as fixed.
    const places = placesToSort(this.sets());
    return places.length > 1 ? places : [];
  });
  /**
   * The slice drops the standard. With five sets of which places 2 and 4 are sortable, places 1
   * and 3 are fixed.
   */
  protected readonly fixed = computed(() =>
    [...this.sets().keys()].slice(1).filter((place) => !this.sortable().includes(place)),
  );

  protected getActivationString(place: number): string {
    // The place must be one of an existing set; there is no fallback for others.
    const { ActivationMode: mode, ActivationDetails, Start, End } = this.sets()[place]!;
    const text = (key: string) => this.translate.instant(key);
    // Comes before the switch because the standard has its own text, whatever activation mode its
    // set holds.
    if (!place) return text('STREAM_GROUPS.STANDARD_DESC');
    // The cases cover the type of the mode, so no return is needed after them. A new mode has to
    // get a case here, or the promised string would be missing.
    switch (mode) {
      case ActivationMode.StartEndTime:
        return `${this.times.transform(Start, 'LT')} – ${this.times.transform(End, 'LT')}`;
      case ActivationMode.Timer:
        // Timers are counted from 0 in the set and from 1 on the screen: details of 0 read as
        // timer 1. The switch channels below work likewise.
        return `${text('STREAM_GROUPS.ACTIVATION.MODES.1')} ${ActivationDetails + 1}`;
      case ActivationMode.SwitchChannel:
        return `${text('STREAM_GROUPS.ACTIVATION.MODES.2')} ${ActivationDetails + 1}`;
      case ActivationMode.Activities:
        return text('STREAM_GROUPS.ACTIVATION.MODES.3');
    }
  }

  protected move({ index, entry }: { index: number; entry: CurveEntry }): void {
    this.editor.setIntervals(moved(this.sets(), index, entry));
  }

  protected edit(index: number): void {
    // Translates the index within the curve to the place of the set, which is what the editor asks
    // for.
    void this.editor.editInterval(this.entries()[index]!.place);
  }

  protected duplicate(set: CurrentPumpGroupParaSet): void {
    void this.editor.addInterval(set);
  }

  protected reorder({ detail }: ReorderEndCustomEvent): void {
    // The rows are drawn anew in their order.
    detail.complete(false);
    // A row dropped where it was picked up must not count as a change. Both numbers are positions
    // among the rows of the reorder group, as Ionic reports them.
    if (detail.from !== detail.to) this.editor.setIntervals(reordered(this.sets(), detail.from, detail.to));
  }
}
