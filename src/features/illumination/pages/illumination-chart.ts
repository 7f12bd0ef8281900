import { Component, computed, inject } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { DeviceTasks } from '@app/feature/device-tasks';
import { SettingsForm } from '@app/forms';
import { Alerts } from '@app/services/alerts';
import { DayChart } from '@app/widgets/day-chart';
import type { CurveEntry, Place } from '@app/widgets/day-curve';
import { isLuminaire } from '@core/model/family';
import { switchMap } from 'rxjs';
import { EMPTY_CHANNEL } from '../illumination-model';
import { IlluminationTabsProvider } from '../illumination-tabs.provider';
import { curveOf, entriesOf, movedTo, slotsOf } from '../illumination-times';
import { illuminationOf } from '../illumination.provider';

/** The day of a channel as a curve. A finger moves its times and adds new ones. */
@Component({
  selector: 'app-illumination-chart',
  imports: [DayChart, SettingsForm, TranslatePipe],
  template: `
    <app-settings-form [known]="tabs.known()" [savable]="tabs.savable()" (save)="tabs.writePage()">
      <app-day-chart
        [curves]="[curve()]"
        [edited]="tabs.hasOwnDay() ? 0 : undefined"
        (moved)="move($event)"
        (pressed)="tabs.editIlluminationTime(tabs.chart, $event)"
        (tapped)="add($event)"
      />
      @if (tabs.copy().IsCopyFrom >= 0) {
        <p>{{ 'ILLUMINATION.VIEW_DETAILS.COPY_OF' | translate }} {{ tabs.copy().IsCopyFrom + 1 }}</p>
      } @else if (tabs.copy().BelongsToMultichannel) {
        <p>{{ 'ILLUMINATION.VIEW_DETAILS.BELONGS_TO_MULTICHANNEL' | translate }}</p>
      }
    </app-settings-form>
  `,
  styles: `
    :host {
      display: contents;
    }
    p {
      color: var(--app-soft);
      text-align: center;
    }
    app-day-chart {
      height: clamp(300px, 60vh, 560px);
    }
  `,
})
export class IlluminationChart {
  protected readonly tabs = inject(IlluminationTabsProvider);
  private readonly alerts = inject(Alerts);
  private readonly translate = inject(TranslateService);
  private readonly channels = illuminationOf(this.tabs.device);
  private readonly tasks = inject(DeviceTasks);

  private readonly copied = computed(() => this.tabs.copy().IsCopyFrom);
  /** The channel whose day it runs, once that is read. */
  private readonly source = toSignal(
    toObservable(this.copied).pipe(
      switchMap((resourceIndex) =>
        resourceIndex < 0 ? [] : this.channels.read({ resourceIndex }, 'all').pipe(this.tasks.reading()),
      ),
    ),
    { initialValue: EMPTY_CHANNEL },
  );
  protected readonly curve = computed(() => {
    const { Color: colour, description, resourceIndex } = this.tabs.copy();
    const name = isLuminaire(this.tabs.device) ? description && this.translate.instant(description) : description;
    return {
      name: name || `${this.translate.instant('ILLUMINATION.ILLUMINATION')} ${resourceIndex + 1}`,
      colour,
      entries: curveOf(this.copied() < 0 ? this.tabs.entries() : entriesOf(this.source())),
    };
  });

  protected move({ index, entry }: { index: number; entry: CurveEntry }): void {
    const entries = this.tabs.entries();
    this.tabs.setTimes(this.tabs.chart, slotsOf(entries.with(index, movedTo(entries, index, entry))));
  }

  protected add({ at: start, value: brightness }: Place): void {
    const { Dimmable } = this.tabs.copy();
    if (!this.tabs.isFull())
      return void this.tabs.editIlluminationTime(this.tabs.chart, undefined, { start, brightness });
    const message = Dimmable ? 'MESSAGE_DIMMABLE' : 'MESSAGE_NOT_DIMMABLE';
    void this.alerts.tell(`ILLUMINATION.ALERT_MAX_POINTS_EXCEEDED.${message}`);
  }
}
