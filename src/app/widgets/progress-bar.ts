import { booleanAttribute, Component, computed, input, numberAttribute } from '@angular/core';

const optional = (value: unknown) => numberAttribute(value, NaN);

/** The state of a level that has a lower or an upper threshold; with a factor, a warning comes before it. */
export function levelState(
  level: number,
  {
    max,
    minimum,
    maximum,
    warning,
    warningFaktor,
  }: Record<'max' | 'minimum' | 'maximum' | 'warning' | 'warningFaktor', number>,
): 'good' | 'warning' | 'alarm' | '' {
  if (isNaN(minimum) && isNaN(maximum)) return '';
  if (!minimum && !maximum) return 'good';
  const rising = !!maximum;
  if (warningFaktor) warning = minimum ? warningFaktor * minimum : max - (max - maximum) * warningFaktor;
  const beyond = (bound: number) => (rising ? level >= bound : level <= bound);
  if (beyond(rising ? maximum : minimum)) return 'alarm';
  // In a container whose threshold is low, the warning would begin before anything is in it.
  return warning > 0 && beyond(warning) ? 'warning' : 'good';
}

/** A level or a progress in percent, in the colour of its state. */
@Component({
  selector: 'progress-bar',
  template: `
    @if (percent() !== undefined && !disabled()) {
      <div><div [style.width.%]="width()"></div></div>
      <span>{{ percent() }}%</span>
    } @else {
      <div></div>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      color: var(--app-ink);
      font-size: var(--app-text-m);
      font-variant-numeric: tabular-nums;
      font-weight: 600;
      line-height: 1.5rem;
      --thick: 8px;
    }
    :host([small]) {
      font-size: var(--app-text-s);
      line-height: 1.25rem;
      --thick: 6px;
    }
    :host([large]) {
      line-height: 1.75rem;
    }
    :host(.off) {
      opacity: 0.5;
    }
    div {
      flex: 1;
      overflow: hidden;
      height: var(--thick);
      border-radius: 4px;
      background: var(--app-track);
    }
    div > div {
      background: var(--app-accent);
      transition: width var(--app-calm);
    }
    /* So that all bars of a list end in one line. */
    span {
      min-width: 2.75em;
      text-align: end;
    }
    :host(.good) div > div {
      background: var(--app-good);
    }
    :host(.warning) {
      color: var(--app-warning);
    }
    :host(.alarm) {
      color: var(--app-alarm);
    }
    :host(:is(.warning, .alarm)) div > div {
      background: currentColor;
    }
  `,
  host: {
    role: 'progressbar',
    'aria-valuemin': '0',
    'aria-valuemax': '100',
    '[attr.aria-valuenow]': 'disabled() ? null : percent()',
    '[class]': 'state()',
    '[class.off]': 'disabled()',
  },
})
export class ProgressBarComponent {
  readonly value = input(NaN, { transform: (value: unknown) => numberAttribute(value, NaN) });
  /** The value of a full bar. */
  readonly max = input(100, { transform: numberAttribute });
  /** Thresholds in the value's unit: the level should stay above the one, below the other. */
  readonly minimum = input(NaN, { transform: optional });
  readonly maximum = input(NaN, { transform: optional });
  readonly warning = input(NaN, { transform: optional });
  readonly warningFaktor = input(NaN, { transform: optional });
  readonly disabled = input(false, { transform: booleanAttribute });

  protected readonly percent = computed(() => {
    const percent = Math.round((this.value() / this.max()) * 100);
    return Number.isFinite(percent) ? percent : undefined;
  });
  protected readonly width = computed(() => Math.min(this.percent() ?? 0, 100));
  protected readonly state = computed(() =>
    levelState(this.value(), {
      max: this.max(),
      minimum: this.minimum(),
      maximum: this.maximum(),
      warning: this.warning(),
      warningFaktor: this.warningFaktor(),
    }),
  );
}
