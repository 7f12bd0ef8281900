import { Component, computed, input, numberAttribute } from '@angular/core';

/** The moon, drawn alike whether it waxes or wanes: its light comes from the right. */
@Component({
  selector: 'moon-phase',
  template: `
    <svg aria-hidden="true" viewBox="-52 -52 104 104" [attr.width]="2 * radius()" [attr.height]="2 * radius()">
      <circle r="50" />
      <path [attr.d]="light()" />
    </svg>
  `,
  styles: `
    :host {
      display: flex;
      flex: none;
    }
    circle {
      fill: #04162e;
      stroke: #b5bcc6;
      stroke-width: 2;
    }
    path {
      fill: #b5bcc6;
    }
  `,
})
export class MoonPhaseWidget {
  /** From 0 for the new moon to 100 for the full one. */
  readonly value = input(0, { transform: numberAttribute });
  /** Pixels. */
  readonly radius = input(50, { transform: numberAttribute });

  /** Half a circle, and back along the ellipse where the light ends. */
  protected readonly light = computed(() => {
    const phase = Math.min(Math.max(this.value(), 0), 100);
    return `M0-50A50 50 0 0 1 0 50A${Math.abs(50 - phase)} 50 0 0 ${phase > 50 ? 1 : 0} 0-50`;
  });
}
