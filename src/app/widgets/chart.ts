import { afterNextRender, Component, DestroyRef, effect, ElementRef, inject, input, signal } from '@angular/core';
import type { EChartsCoreOption, EChartsType } from 'echarts/core';
import { chartLook } from './chart-look';
import { chartTexts } from './chart-texts';

/** Draws a chart in the theme's look and redraws it with its options; the charts library is loaded with the first one. */
@Component({
  selector: 'app-chart',
  template: '',
  styles: ':host { display: block; height: 300px; touch-action: pan-y }',
  host: { role: 'img', '[attr.aria-label]': 'label()', '[class.drawn-dark]': 'isDark()' },
})
export class Chart {
  readonly options = input.required<EChartsCoreOption>();
  /** What the chart shows, in words. */
  readonly label = input.required<string>();
  /** The library's own chart, once it is there: whoever draws it may ask it where a finger is, or move it through time. */
  readonly chart = signal<EChartsType | undefined>(undefined);
  private readonly look = signal<EChartsCoreOption>({});
  protected readonly isDark = signal(false);

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const dark = matchMedia('(prefers-color-scheme: dark)');
    const texts = chartTexts();
    const readLook = () => {
      // Paper is light, but a browser doesn't wait for another drawing.
      if (matchMedia('print').matches) return;
      this.isDark.set(dark.matches);
      this.look.set(chartLook(texts));
    };
    const resized = new ResizeObserver(() => {
      const chart = this.chart()!;
      // Also told of the size that the chart has had from the start.
      if (chart.getWidth() !== host.clientWidth || chart.getHeight() !== host.clientHeight) chart.resize();
    });
    let destroyed = false;

    afterNextRender(async () => {
      const { echarts } = await import('./echarts');
      if (destroyed) return;
      readLook();
      // Nobody sees the third pixel that some phones have for each point, and it doubles the painting.
      this.chart.set(echarts.init(host, null, { devicePixelRatio: Math.min(devicePixelRatio, 2) }));
      resized.observe(host);
    });
    dark.addEventListener('change', readLook);
    let drawnIn: EChartsCoreOption | undefined;
    effect(() => {
      const [chart, look, options] = [this.chart(), this.look(), this.options()];
      if (chart && look !== drawnIn) chart.setOption((drawnIn = look), { notMerge: true, lazyUpdate: true });
      // Keeps what the user has zoomed to. Drawn once, with the next frame, when the chart also has its new size.
      chart?.setOption(options, { replaceMerge: ['series'], lazyUpdate: true });
    });
    inject(DestroyRef).onDestroy(() => {
      destroyed = true;
      dark.removeEventListener('change', readLook);
      resized.disconnect();
      this.chart()?.dispose();
    });
  }
}
