import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ModalFrame } from '@app/widgets/modal-frame';
import { AppRuntime } from '@platform/app-runtime';
import { LogbookChart } from './logbook-chart';

/** A chart that fills the screen, and can be printed where there is a browser. It stays as up to date as the one on the page. */
@Component({
  selector: 'app-logbook-chart-modal',
  imports: [IonButton, LogbookChart, ModalFrame, TranslatePipe],
  template: `
    <app-modal-frame action="" [heading]="'GRAPH.TITLE' | translate">
      @if (chart(); as chart) {
        <app-logbook-chart
          isFullScreen
          [series]="chart.series()"
          [period]="chart.period()"
          [first]="chart.first()"
          [loading]="chart.loading()"
          (edit)="chart.edit.emit($event)"
        />
      }
      @if (!runtime.isNative) {
        <ion-button class="print" fill="clear" (click)="print()">{{ 'GRAPH.BTN_PRINT_CHART' | translate }}</ion-button>
      }
    </app-modal-frame>
  `,
  styles: `
    app-logbook-chart {
      height: calc(100dvh - 140px);
      padding: 0 var(--app-pad);
    }
    .print {
      display: block;
    }
    @media print {
      .print {
        display: none;
      }
      app-logbook-chart {
        height: auto;
      }
    }
  `,
  host: { class: 'full-screen' },
})
export class LogbookChartModalPage {
  /** The one on the page. */
  readonly chart = input<LogbookChart>();
  protected readonly runtime = inject(AppRuntime);

  protected print(): void {
    window.print();
  }
}
