import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRange } from '@ionic/angular/ion-range';
import { componentOnReady } from '@ionic/core/components';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { sunny } from 'ionicons/icons';
import { Alerts } from '@app/services/alerts';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { Row } from './row';
import { STEP } from './rules';
import { asUnit, tidy, toShown, type Unit } from './unit';

addIcons({ sunny });

/** A number that a finger sets, with its value beside the name. The field follows the finger. */
@Component({
  selector: 'app-slider-row',
  imports: [IonIcon, IonRange, TranslatePipe],
  template: `
    @if (!state().hidden()) {
      <div class="row">
        <span class="name">{{ label() | translate }}</span>
        @if (typed()) {
          <button type="button" class="figure" [disabled]="state().disabled()" (click)="type()">{{ text() }}</button>
        } @else {
          <span class="figure" [class.quiet]="state().disabled()">{{ text() }}</span>
        }
        @if (!format()) {
          <span class="unit">{{ unit().text | translate }}</span>
        }
        <ion-range
          [attr.aria-label]="label() | translate"
          [min]="min()"
          [max]="max()"
          [step]="step()"
          [disabled]="state().disabled()"
          [value]="knob()"
          (ionKnobMoveStart)="isHeld.set(true)"
          (ionInput)="isHeld() && edit($event.detail.value)"
          (ionChange)="edit($event.detail.value)"
          (ionKnobMoveEnd)="isHeld.set(false)"
          (keydown)="leap($event)"
        >
          @if (light()) {
            <ion-icon slot="start" class="dim" name="sunny" aria-hidden="true" />
            <ion-icon slot="end" name="sunny" aria-hidden="true" />
          }
        </ion-range>
        @if (state().invalid()) {
          <span class="hint">{{ limits() }}</span>
        }
      </div>
    }
  `,
  styles: `
    .row {
      flex-wrap: wrap;
    }
    ion-range {
      --bar-background: var(--app-track);
      --bar-background-active: var(--slider-colour, var(--app-accent));
      flex: 1 0 100%;
      min-height: var(--app-touch);
      padding: 0;
    }
    button {
      min-width: var(--app-touch);
      min-height: var(--app-touch);
      padding: 0;
      background: none;
      color: var(--app-accent);
      font-size: inherit;
    }
    ion-icon {
      color: var(--app-soft);
      font-size: 20px;
    }
    .dim {
      font-size: 14px;
    }
  `,
})
export class SliderRow extends Row<number | null> {
  readonly unit = input<Unit, string | Unit>({ text: '' }, { transform: asUnit });
  /** A brightness: its ends are a dim and a bright sun. */
  readonly light = input(false, { transform: booleanAttribute });

  /** A tap on the number asks for another one, for what a finger doesn't hit. */
  readonly typed = input(false, { transform: booleanAttribute });
  /** Writes the value where it isn't shown as a number, as a time. */
  readonly format = input<(value: number) => string>();

  private readonly alerts = inject(Alerts);
  private readonly texts = inject(TranslateService);
  private readonly numbers = inject(LocaleNumberPipe);
  protected readonly min = computed(() => this.state().min?.() ?? 0);
  protected readonly max = computed(() => this.state().max?.() ?? 100);
  protected readonly step = computed(() => this.state().metadata(STEP)?.() ?? 1);
  protected readonly text = computed(() => this.shown(this.state().value()));
  protected readonly limits = computed(() => `${this.shown(this.min())} – ${this.shown(this.max())}`);

  protected readonly isHeld = signal(false);
  /** Whoever else changes the value doesn't take the knob out of the hand that holds it. */
  protected readonly knob = linkedSignal<{ value: number; isHeld: boolean }, number>({
    source: () => ({ value: this.state().value() ?? this.min(), isHeld: this.isHeld() }),
    computation: ({ value, isHeld }, before) => (isHeld && before ? before.value : value),
  });

  constructor() {
    super();
    const host: HTMLElement = inject(ElementRef).nativeElement;
    // The toolkit tells a screen reader the bare number, which may be the minute of a day.
    afterRenderEffect(() => {
      if (this.state().hidden()) return;
      const text = this.format() ? this.text() : `${this.text()} ${this.texts.instant(this.unit().text || ' ')}`;
      const range = host.querySelector('ion-range')!;
      componentOnReady(range, () =>
        range.shadowRoot?.querySelector('[role=slider]')?.setAttribute('aria-valuetext', text),
      );
    });
  }

  /** The toolkit knows the arrow keys alone. */
  protected leap(key: KeyboardEvent): void {
    const [min, max, step] = [this.min(), this.max(), this.step()];
    const tenth = Math.max(1, Math.round((max - min) / 10 / step)) * step;
    const places: Record<string, number> = {
      PageUp: Math.min(this.knob() + tenth, max),
      PageDown: Math.max(this.knob() - tenth, min),
      Home: min,
      End: max,
    };
    if (places[key.key] === undefined) return;
    key.preventDefault();
    this.edit(places[key.key]);
  }

  /** The toolkit also tells of changes that nobody has made: a value out of the limits, or a new one from the device. */
  protected edit(value: unknown): void {
    if (typeof value === 'number') this.state().controlValue.set(tidy(value));
  }

  protected async type(): Promise<void> {
    const typed = await this.alerts.askNumber({
      header: this.texts.instant(this.label()),
      message: this.texts.instant('SHARED.OUT_OF_LIMITS', { min: this.min(), max: this.max() }),
      value: this.state().value() ?? undefined,
      min: this.min(),
      max: this.max(),
    });
    if (typed !== undefined) this.edit(Math.round(typed / this.step()) * this.step());
  }

  private shown(value: number | null): string {
    if (value === null) return '---';
    const format = this.format();
    if (format) return format(value);
    return this.numbers.transform(toShown(value, this.unit()), this.unit().decimals ?? '1.0-6');
  }
}
