import { afterRenderEffect, Component, computed, ElementRef, inject, input, model, viewChildren } from '@angular/core';
import { IonPickerColumnOption } from '@ionic/angular/ion-picker-column-option';
import { IonPickerColumn } from '@ionic/angular/ion-picker-column';
import { IonPicker } from '@ionic/angular/ion-picker';
import { TranslateService } from '@ngx-translate/core';
import { AppLanguage } from '@app/services/app-language';
import { limited, START, turned, wheelsOf, type Wheel, type WheelFormat } from './wheels';

/** A wheel for each part of a time, a duration or a date. Turned by finger, arrow or digit keys. */
@Component({
  selector: 'app-wheel-set',
  imports: [IonPicker, IonPickerColumn, IonPickerColumnOption],
  template: `
    <ion-picker (keydown)="turnToHalf($event.key)">
      @for (wheel of wheels(); track wheel.part) {
        <ion-picker-column
          [attr.numeric-input]="wheel.part !== 'month'"
          [value]="wheel.value"
          (ionChange)="turn(wheel.place, $event.detail.value)"
        >
          @for (option of wheel.options; track option) {
            <ion-picker-column-option [value]="option">{{ text(wheel, option) }}</ion-picker-column-option>
          }
          @if (format() !== 'time' && units[wheel.part]; as unit) {
            <span slot="suffix" class="unit" aria-hidden="true">{{ unit }}</span>
          }
        </ion-picker-column>
      }
    </ion-picker>
  `,
  styles: `
    ion-picker {
      --fade-background-rgb: var(--app-surface-rgb);
      --highlight-background: var(--app-inset);
      width: auto;
      margin: 0 var(--app-gap) var(--app-pad);
      font-variant-numeric: tabular-nums;
    }
    .unit {
      min-width: 28px;
    }
  `,
})
export class WheelSet {
  readonly format = input<WheelFormat>('HH:mm');
  /** The text where the wheels stand, and its limits, in the format. */
  readonly value = model('');
  readonly min = input<string>();
  readonly max = input<string>();

  private readonly language = inject(TranslateService).getCurrentLang() ?? undefined;
  /** What is to be seen: the value, once it can be. */
  readonly chosen = computed(() => limited(this.value() || START[this.format()], this.min(), this.max()));
  /** Day, month and year in the order in which people write them. */
  private readonly order = new Intl.DateTimeFormat(inject(AppLanguage).locale).formatToParts().map(({ type }) => type);
  protected readonly wheels = computed(() =>
    wheelsOf(this.format(), this.chosen(), this.min(), this.max()).sort(
      (one, other) => this.order.indexOf(one.part) - this.order.indexOf(other.part),
    ),
  );
  protected readonly units: Partial<Record<Wheel['part'], string>> = { hour: 'h', minute: 'min', second: 's' };
  private readonly hours = new Intl.DateTimeFormat(inject(AppLanguage).locale, { hour: '2-digit', timeZone: 'UTC' });
  private readonly columns = viewChildren<unknown, ElementRef<HTMLElement>>(IonPickerColumn, { read: ElementRef });

  constructor() {
    const names = new Intl.DisplayNames(this.language ?? 'en', { type: 'dateTimeField' });
    // Ionic reads the attribute before a binding can set it.
    afterRenderEffect(() => {
      const wheels = this.wheels();
      this.columns().forEach(({ nativeElement: column }, index) => {
        const { part } = wheels[index]!;
        column.ariaLabel = names.of(part) ?? null;
        if (part === 'hour')
          for (const option of column.querySelectorAll('ion-picker-column-option')) findByValue(option);
      });
    });
  }

  protected turn(wheel: number, value: unknown): void {
    this.value.set(turned(this.format(), this.chosen(), wheel, Number(value), this.min(), this.max()));
  }

  /** Where people count to 12, "8p" is 8 PM. */
  protected turnToHalf(key: string): void {
    const half = { a: 0, p: 12 }[key];
    if (half === undefined || this.format() !== 'time' || !this.hours.resolvedOptions().hour12) return;
    this.turn(0, half + (this.wheels()[0]!.value % 12));
  }

  protected text({ part }: Wheel, option: number): string {
    if (part === 'month') return new Date(2000, option - 1).toLocaleString(this.language, { month: 'long' });
    if (part === 'hour' && this.format() === 'time') return this.hour(option);
    return String(option).padStart(2, '0');
  }

  /** "21", or "09 PM" where people count so; without the word that some languages add to an hour alone. */
  private hour(hour: number): string {
    const parts = this.hours.formatToParts(Date.UTC(2000, 0, 1, hour));
    return parts
      .filter(({ type }) => type !== 'literal')
      .map(({ value }) => value)
      .join(' ');
  }
}

/** Ionic looks for typed digits in the texts of a wheel, where "20" has to find "08 PM" too. */
function findByValue(option: HTMLIonPickerColumnOptionElement): void {
  Object.defineProperty(option, 'textContent', { configurable: true, get: () => `${option.value}` });
}
