import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form, schema } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { DateRow, RowGroup, SelectRow, ToggleRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { ModalFrame } from '@app/widgets/modal-frame';
import type { Period } from '@core/model/logbook-readings';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { periodOf, rangeOf, rangeRules } from '../chart/chart-choice';
import type { LogbookCategory } from '../logbook-model';

/** What the list of entries shows. */
export interface EventFilter {
  readonly categoryFilter: readonly number[];
  readonly period: Period;
  readonly showEvents: boolean;
  readonly showReminders: boolean;
}

@Component({
  selector: 'app-filter-logbook-events-modal',
  imports: [DateRow, ModalFrame, RowGroup, SelectRow, ToggleRow, TranslatePipe],
  template: `
    <app-modal-frame
      [heading]="'LOGBOOK.MODAL_FILTER_EVENT.TITLE' | translate"
      [ready]="form().dirty() && form().valid()"
      (done)="modals.close(filtered())"
    >
      <div class="page">
        <app-row-group>
          <app-select-row
            multiple
            label="LOGBOOK.MODAL_FILTER_EVENT.FILTER_CATEGORY"
            [field]="form.categoryFilter"
            [choices]="choices()"
          />
          <app-date-row label="LOGBOOK.VIEW_CHART.FROM" [field]="form.from" />
          <app-date-row label="LOGBOOK.VIEW_CHART.TO" [field]="form.to" />
          <app-toggle-row label="LOGBOOK.MODAL_FILTER_EVENT.FILTER_EVENTS" [field]="form.showEvents" />
          <app-toggle-row label="LOGBOOK.MODAL_FILTER_EVENT.FILTER_REMINDERS" [field]="form.showReminders" />
        </app-row-group>
      </div>
    </app-modal-frame>
  `,
})
export class FilterLogbookEventsModalPage {
  declare readonly result?: EventFilter;
  readonly filter = input<EventFilter>({
    categoryFilter: [],
    period: { from: 0, to: 0 },
    showEvents: true,
    showReminders: true,
  });
  readonly categories = input<readonly LogbookCategory[]>([]);

  protected readonly modals = inject(Modals);
  private readonly limits = getValidationParas(inject(DEVICE)).logbook;
  protected readonly choices = computed(() =>
    this.categories().map(({ SourceID, SourceName }) => ({ value: SourceID, text: SourceName })),
  );
  private readonly edit = linkedSignal(() => {
    const { period, ...filter } = this.filter();
    return { ...filter, ...rangeOf(period) };
  });
  protected readonly form = form(
    this.edit,
    schema((row) => rangeRules(row, this.edit, this.limits)),
  );

  protected filtered(): EventFilter {
    const { from, to, ...filter } = this.edit();
    return { ...filter, period: periodOf({ from, to }) };
  }
}
