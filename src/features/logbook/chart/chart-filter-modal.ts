/*
 * Edits a copy of a chart's choice in a modal. The frame learns from the form whether it is valid,
 * and done closes the modal with what was entered, which the opener then takes over as its choice.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Modals } from '@app/navigation/modals';
import { ModalFrame } from '@app/widgets/modal-frame';
import type { LogbookCategory } from '../logbook-model';
import type { ChartChoice } from './chart-choice';
import { ChartFilterForm } from './chart-filter-form';
import { ChartFilterRows } from './chart-filter-rows';

/** What a chart shows, on a small screen. */
@Component({
  selector: 'app-chart-filter-modal',
  imports: [ChartFilterRows, ModalFrame, TranslatePipe],
  template: `
    <app-modal-frame
      [heading]="'LOGBOOK.VIEW_EVENTS.FILTER' | translate"
      [ready]="form.rows().valid()"
      (done)="modals.close(form.entered())"
    >
      <div class="page">
        <app-chart-filter-rows
          [form]="form.rows"
          [compareItems]="compareItems()"
          [sources]="sources()"
          [compareText]="compareText()"
        />
      </div>
    </app-modal-frame>
  `,
})
export class ChartFilterModalPage {
  /**
   * Only a type: declare makes no field at run time.
   */
  declare readonly result?: ChartChoice;
  readonly choice = input<ChartChoice>({ period: { from: 0, to: 0 }, compares: [], sources: [] });
  readonly compareItems = input<readonly LogbookCategory[]>([]);
  readonly sources = input<readonly LogbookCategory[]>([]);
  readonly compareText = input('LOGBOOK.VIEW_CHART.COMPARE');

  protected readonly modals = inject(Modals);
  /**
   * Must stand below choice, which it takes as a signal: the form is made before the inputs are
   * set, and follows once they are.
   */
  protected readonly form = new ChartFilterForm(this.choice);
}
