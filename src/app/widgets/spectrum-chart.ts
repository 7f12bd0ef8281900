import { Component, computed, inject, input } from '@angular/core';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { calcRGBFromWavelength, kelvinOf, type LightPart, spectrumOf, VISIBLE } from '@core/model/light-spectrum';
import { RGBColor } from '@core/model/rgb-color';

const WIDTH = VISIBLE.to - VISIBLE.from;
const HEIGHT = 100;

/** The colours of the wavelengths, always at the same places. */
const STOPS = Array.from({ length: 50 }, (_, i) => ({
  offset: i / 50,
  colour: calcRGBFromWavelength(VISIBLE.from + (i / 50) * WIDTH).toHex(),
}));

let count = 0;

/** What a mix of light sources looks like: its colour temperature, and how strong each wavelength is. */
@Component({
  selector: 'app-spectrum-chart',
  template: `
    <p class="figure" [style.background]="colour()">{{ temperature() }}</p>
    <svg preserveAspectRatio="none" aria-hidden="true" [attr.viewBox]="'0 0 ' + width + ' ' + height">
      <linearGradient gradientUnits="userSpaceOnUse" x1="0" [id]="gradient" [attr.x2]="width">
        @for (stop of stops; track stop.offset) {
          <stop [attr.offset]="stop.offset" [attr.stop-color]="stop.colour" />
        }
      </linearGradient>
      <line x1="0" y1="50" y2="50" [attr.x2]="width" />
      <path [attr.d]="path()" [attr.fill]="'url(#' + gradient + ')'" />
    </svg>
    <div class="axis" aria-hidden="true">
      @for (wavelength of [400, 500, 600, 700]; track wavelength) {
        <span [style.inset-inline-start.%]="((wavelength - from) / width) * 100">{{ wavelength }}nm</span>
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      height: 180px;
    }
    /* All temperatures of white are bright. */
    .figure {
      min-height: 1.8em;
      margin: 0;
      padding: 0.2em;
      border-radius: var(--app-radius-s);
      background: var(--app-inset);
      color: #08232e;
      text-align: center;
    }
    svg {
      flex: 1;
      width: 100%;
      min-height: 0;
      margin-top: var(--app-gap);
    }
    line {
      stroke: var(--app-line);
      vector-effect: non-scaling-stroke;
    }
    path {
      stroke: var(--app-soft);
      vector-effect: non-scaling-stroke;
    }
    .axis {
      position: relative;
      height: 1.4em;
      border-top: 1px solid var(--app-line);
      color: var(--app-soft);
      font-size: min(var(--app-text-s), 18px);
    }
    span {
      position: absolute;
      transform: translateX(-50%);
    }
  `,
})
export class SpectrumChart {
  readonly mix = input.required<readonly LightPart[]>();

  private readonly numbers = inject(LocaleNumberPipe);
  protected readonly gradient = `spectrum-${count++}`;
  protected readonly from = VISIBLE.from;
  protected readonly width = WIDTH;
  protected readonly height = HEIGHT;
  protected readonly stops = STOPS;

  private readonly kelvin = computed(() => kelvinOf(this.mix()));
  protected readonly temperature = computed(() => {
    const kelvin = this.kelvin();
    return kelvin === null ? '' : `${this.numbers.transform(kelvin, 0)} K`;
  });
  protected readonly colour = computed(() => {
    const kelvin = this.kelvin();
    return kelvin === null ? null : RGBColor.calcRGBFromCCT(kelvin).toHex();
  });
  protected readonly path = computed(() => {
    const curve = spectrumOf(this.mix());
    const points = curve.map((share, i) => {
      const x = (i / (curve.length - 1)) * WIDTH;
      return `${x.toFixed(0)},${(HEIGHT * (1 - share)).toFixed(1)}`;
    });
    return `M0,${HEIGHT} L${points.join(' ')} L${WIDTH},${HEIGHT}Z`;
  });
}
