import { afterNextRender, Component, DestroyRef, effect, ElementRef, inject, input, signal } from '@angular/core';
import type { EChartsCoreOption, EChartsType } from 'echarts/core';

/** Draws a chart and redraws it whenever its options change; the charts library is loaded with the first chart. */
@Component({
  selector: 'app-chart',
  template: '',
  styles: ':host { display: block; height: 300px; touch-action: pan-y }',
})
export class Chart {
  readonly options = input.required<EChartsCoreOption>();
  private readonly chart = signal<EChartsType | undefined>(undefined);

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const resized = new ResizeObserver(() => this.chart()?.resize());
    afterNextRender(async () => {
      const { echarts } = await import('./echarts');
      this.chart.set(echarts.init(host));
      resized.observe(host);
    });
    effect(() => this.chart()?.setOption(this.options()));
    inject(DestroyRef).onDestroy(() => {
      resized.disconnect();
      this.chart()?.dispose();
    });
  }
}
