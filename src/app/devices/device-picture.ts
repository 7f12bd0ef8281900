import { Component, computed, input } from '@angular/core';
import { Family } from '@core/model/family';
import { familyOfModel } from '@core/model/family-of-model';

type Kind = 'controller' | 'small controller' | 'luminaire' | 'doser';

const KINDS: Record<Family, Kind> = {
  [Family.Medrix4]: 'controller',
  [Family.Medrix3]: 'controller',
  [Family.MedrixMini]: 'small controller',
  [Family.KQ7]: 'luminaire',
  [Family.KQ8]: 'luminaire',
  [Family.Roder2]: 'doser',
  [Family.Zuzud3]: 'doser',
};

/** The outline of each kind of device, and the part of it that works. */
const DRAWINGS: Record<Kind, [outline: string, works: string]> = {
  controller: [
    'M8 11h32a4 4 0 0 1 4 4v18a4 4 0 0 1-4 4H8a4 4 0 0 1-4-4V15a4 4 0 0 1 4-4zM10 32h4m4 0h4m4 0h4',
    'M10 17h18v9H10zM36 19v5',
  ],
  'small controller': [
    'M16 11h16a4 4 0 0 1 4 4v18a4 4 0 0 1-4 4H16a4 4 0 0 1-4-4V15a4 4 0 0 1 4-4zM18 32h3m6 0h3',
    'M18 17h12v9H18z',
  ],
  luminaire: [
    'M7 15h34a3 3 0 0 1 3 3v2a3 3 0 0 1-3 3H7a3 3 0 0 1-3-3v-2a3 3 0 0 1 3-3zM13 15V8m22 7V8',
    'M12 28l-2 9m9-9l-1 11m11-11l1 11m6-11l2 9',
  ],
  doser: [
    'M8 11h32a4 4 0 0 1 4 4v14a4 4 0 0 1-4 4H8a4 4 0 0 1-4-4V15a4 4 0 0 1 4-4zM12 33v5m6-5v5m12-5v5m6-5v5',
    'M15 17a5 5 0 1 0 0 10 5 5 0 0 0 0-10zm0 5h.1M33 17a5 5 0 1 0 0 10 5 5 0 0 0 0-10zm0 5h.1',
  ],
};

/** A line drawing of a device model. */
@Component({
  selector: 'app-device-picture',
  template: `
    <svg viewBox="0 0 48 48" aria-hidden="true">
      <path [attr.d]="drawing()[0]" />
      <path class="works" [attr.d]="drawing()[1]" />
    </svg>
  `,
  styles: `
    :host {
      display: block;
      flex: none;
      width: 48px;
      height: 48px;
    }
    svg {
      fill: none;
      stroke: var(--app-soft);
      stroke-linecap: round;
      stroke-linejoin: round;
      stroke-width: 1.75;
    }
    .works {
      stroke: var(--app-accent);
    }
  `,
})
export class DevicePicture {
  /** One of the `DEVICEMODEL_` constants. */
  readonly model = input.required<number>();
  protected readonly drawing = computed(() => DRAWINGS[KINDS[familyOfModel(this.model()) ?? Family.Medrix4]]);
}
