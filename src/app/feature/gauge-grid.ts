import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, contentChild, input, TemplateRef } from '@angular/core';
import { GaugeComponent } from '@app/widgets/gauge';
import type { Resource } from './bound-rows';
import type { TileInputs } from './tile-kind';

/** A tile's gauges, two to a row, each a button: `<ng-template let-sensor let-size="size">` draws one. */
@Component({
  selector: 'app-gauge-grid',
  imports: [GaugeComponent, NgTemplateOutlet],
  template: `
    @for (record of records(); track record.resourceIndex) {
      <button type="button" (click)="open()(record)">
        <ng-container
          [ngTemplateOutlet]="gauge()"
          [ngTemplateOutletContext]="{ $implicit: record, size: gaugeSize() }"
        />
      </button>
    }
    @for (place of places(); track $index) {
      <arc-gauge aria-hidden="true" displayValue="---" [type]="type()" [size]="gaugeSize()" />
    }
  `,
  styles: `
    :host {
      display: grid;
      flex: 1 0 auto;
      grid-template-columns: 1fr 1fr;
      /* Whole rows fit into the tile. */
      grid-auto-rows: calc(100cqh / var(--rows));
      place-items: center;
      --gauge-room: 50cqi;
    }
    button {
      position: relative;
      padding: 0;
      background: none;
      color: inherit;
    }
    /* Below the unit the gauges are empty. */
    :host(.clipped) {
      flex: 1 1 0;
      overflow: hidden;
    }
    button:only-child {
      grid-column: span 2;
    }
  `,
  host: { '[class.clipped]': 'isLow() && records().length + awaited() <= 2' },
})
export class GaugeGrid<R extends Resource> {
  readonly records = input.required<readonly R[]>();
  /** Places that are kept for what is still on its way. */
  readonly awaited = input(0);
  readonly size = input.required<TileInputs<R>['size']>();
  readonly open = input.required<TileInputs<R>['open']>();
  readonly type = input<'arch' | 'semi'>('arch');
  protected readonly gauge = contentChild.required<TemplateRef<unknown>>(TemplateRef);
  protected readonly places = computed(() => Array.from({ length: this.awaited() }));
  protected readonly isLow = computed(() => this.size()[1] === 1);
  protected readonly gaugeSize = computed(() => (this.isLow() ? 120 : 125));
}
