import { Component, inject, input, model } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { Modals } from '@app/navigation/modals';
import type { LogbookCategory } from '../logbook-model';
import { ChartFilterModal } from '../pages';
import type { ChartChoice } from './chart-choice';
import { ChartFilterForm } from './chart-filter-form';
import { ChartFilterRows } from './chart-filter-rows';

/**
 * Above a chart: what it shows, and from when to when. A wide screen has it in a row, a small one in a modal. The choice changes
 * once, when it is applied.
 */
@Component({
  selector: 'chart-filter',
  imports: [ChartFilterRows, IonButton, IonIcon, TranslatePipe],
  template: `
    <div class="inline">
      <app-chart-filter-rows
        [form]="form.rows"
        [compareItems]="compareItems()"
        [sources]="sources()"
        [compareText]="compareText()"
      />
      <ion-button size="small" [disabled]="!form.rows().valid()" (click)="choice.set(form.entered())">
        {{ 'GRAPH.APPLY_FILTER' | translate }}
      </ion-button>
    </div>
    <ion-button class="filter" expand="block" fill="outline" data-tour="chart-filter" (click)="setFilter()">
      <ion-icon slot="start" name="funnel-outline" aria-hidden="true" />
      {{ 'LOGBOOK.VIEW_EVENTS.FILTER' | translate }}
    </ion-button>
  `,
  styles: `
    .inline {
      display: none;
      align-items: center;
      gap: var(--app-gap);
    }
    app-chart-filter-rows {
      flex: 1;
    }
    @media (min-width: 768px) {
      .inline {
        display: flex;
      }
      .filter {
        display: none;
      }
    }
  `,
})
export class ChartFilterComponent {
  readonly choice = model.required<ChartChoice>();
  /** What can be drawn for comparison. */
  readonly compareItems = input.required<readonly LogbookCategory[]>();
  /** Several sources of the device that the chart is about. */
  readonly sources = input<readonly LogbookCategory[]>([]);
  /** The key of what the comparison is called. */
  readonly compareText = input('LOGBOOK.VIEW_CHART.COMPARE');

  private readonly modals = inject(Modals);
  protected readonly form = new ChartFilterForm(this.choice);

  protected async setFilter(): Promise<void> {
    const choice = await this.modals.open(ChartFilterModal, {
      choice: this.choice(),
      compareItems: this.compareItems(),
      sources: this.sources(),
      compareText: this.compareText(),
    });
    if (choice) this.choice.set(choice);
  }
}
