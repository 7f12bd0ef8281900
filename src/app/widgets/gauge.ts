import { booleanAttribute, Component, computed, inject, input, numberAttribute } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import type { Verdict } from './verdict';

/** Where each shape begins and how far it turns, in degrees, and its height in parts of its width. */
const SHAPES = { full: [270, 360, 1], arch: [144, 252, 0.85], semi: [180, 180, 0.75] } as const;
/** Records name a state by its colour; the theme has the shade that can be read on its own surface. */
const STATES: Record<string, string> = { '#AEE159': 'good', '#E1C659': 'warning', '#E15959': 'alarm' };

const isNumber = (value: unknown) => value !== '' && !isNaN(Number(value));

/** Shows a reading as an arc on its scale, with the good range marked outside it. */
@Component({
  selector: 'arc-gauge',
  imports: [TranslatePipe],
  templateUrl: './gauge.html',
  styleUrl: './gauge.css',
  host: {
    role: 'meter',
    '[attr.aria-label]': 'label() || topic() || append() || reading()',
    '[attr.aria-valuemin]': 'min()',
    '[attr.aria-valuemax]': 'max()',
    // Read out is the text alone, but a meter must have a number.
    '[attr.aria-valuenow]': 'known() ? value() : min()',
    '[attr.aria-valuetext]': 'spoken()',
    '[class]': 'type() + " " + (disabled() ? "off" : state())',
    '[style.--size]': 'size()',
    '[style.--height]': 'shape()[2]',
    '[style.--time]': '(animate() ? duration() : 0) + "ms"',
  },
})
export class GaugeComponent {
  readonly size = input(125, { transform: numberAttribute });
  readonly thick = input(8, { transform: numberAttribute });
  readonly type = input<keyof typeof SHAPES>('arch');
  readonly cap = input<'butt' | 'round' | 'square'>('butt');
  readonly min = input(0, { transform: (value: unknown) => numberAttribute(value, 0) });
  readonly max = input(100, { transform: numberAttribute });
  readonly value = input(0, { transform: numberAttribute });
  /** Shown in place of the value when it is given. */
  readonly displayValue = input<number | string | null>();
  readonly numberFormat = input('1.0-4');
  readonly prepend = input('');
  readonly append = input('');
  readonly label = input('');
  /** What the reading is of, for a screen reader, where the screen tells it beside the gauge. */
  readonly topic = input('');
  readonly thresholds = input<Record<string, string>>({});
  /** Where somebody else knows whether the reading is well; otherwise the thresholds tell. */
  readonly verdict = input<Verdict>();
  readonly foregroundColor = input('var(--app-accent)');
  readonly backgroundColor = input('var(--app-track)');
  readonly animate = input(true, { transform: booleanAttribute });
  readonly duration = input(240, { transform: numberAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });

  private readonly numbers = inject(LocaleNumberPipe);
  private readonly texts = inject(TranslateService);
  /** "Temperature", " 12". */
  protected readonly name = computed(() => {
    const [word = '', number] = this.label().split(/(\s*\d+)$/);
    return { word, number };
  });
  protected readonly shape = computed(() => SHAPES[this.type()]);
  protected readonly radius = computed(() => this.size() / 2 - this.thick());
  protected readonly end = computed(() => this.angle(this.value()));

  /** The scale cut at its thresholds, each piece with its colour. */
  private readonly pieces = computed(() => {
    const bounds = Object.entries(this.thresholds()).map(([bound, colour]) => ({ from: Number(bound), colour }));
    bounds.sort((a, b) => a.from - b.from);
    return bounds.map((piece, i) => ({ ...piece, to: bounds[i + 1]?.from ?? this.max() }));
  });
  private readonly colour = computed(() => {
    const shown = Math.min(Math.max(this.value(), this.min()), this.max());
    return this.pieces().findLast(({ from }) => from <= shown)?.colour || this.foregroundColor();
  });
  protected readonly state = computed(() => {
    if (!this.known()) return '';
    const verdict = this.verdict();
    if (verdict) return verdict === 'good' ? 'good' : 'alarm';
    return STATES[this.colour().toUpperCase()] ?? '';
  });
  protected readonly stroke = computed(() => (this.state() ? `var(--app-${this.state()})` : this.colour()));
  protected readonly good = computed(() => {
    const piece = this.pieces().find(({ colour }) => STATES[colour.toUpperCase()] === 'good');
    return piece && { from: this.angle(piece.from), to: this.angle(piece.to) };
  });
  /** The side on which the reading has left the good range, or what else is wrong: says without colour what the colour says. */
  protected readonly beside = computed((): Exclude<Verdict, 'good'> | undefined => {
    const verdict = this.known() && this.verdict();
    if (verdict) return verdict === 'good' ? undefined : verdict;
    const good = this.good();
    if (!good || !this.state() || this.state() === 'good') return undefined;
    return this.end() < good.from ? 'low' : 'high';
  });

  private readonly shown = computed(() => {
    const shown = this.displayValue();
    return shown === undefined || shown === null || shown === '' ? this.value() : shown;
  });
  /** What isn't known gets neither pointer nor arc. A word such as "On" stands for a value all the same. */
  protected readonly known = computed(() => this.shown() !== '---' && !isNaN(this.value()));
  protected readonly reading = computed(() => this.format(this.shown()));
  protected readonly spoken = computed(() => {
    if (this.disabled()) return this.texts.instant('SHARED.SWITCH_STATE.OFF');
    const value = `${this.prepend()}${this.reading()} ${this.append()}`;
    const side = this.beside();
    return side ? `${value}, ${this.texts.instant(`SHARED.VERDICT.${side.toUpperCase()}`)}` : value;
  });
  /** The figure's size, in em: as large as the widest reading of the scale allows, so that it never changes. */
  protected readonly figure = computed(() => {
    const widths = [this.reading(), this.format(this.min()), this.format(this.max())].map((text) =>
      [...text].reduce((sum, char) => sum + (/[.,]/.test(char) ? 0.3 : 0.62), 0),
    );
    return Math.min(1.8, (this.size() - 2 * this.thick() - 16) / (this.size() * 0.15) / Math.max(...widths));
  });

  private angle(value: number): number {
    const part = (value - this.min()) / (this.max() - this.min());
    return Number.isFinite(part) ? Math.min(Math.max(part, 0), 1) * this.shape()[1] : 0;
  }
  private format(value: number | string): string {
    if (isNumber(value)) return this.numbers.transform(value, this.numberFormat());
    return typeof value === 'string' ? value : '---';
  }
}
