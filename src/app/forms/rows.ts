import { Component, computed, Directive, input, linkedSignal } from '@angular/core';
import { FormField, type Field } from '@angular/forms/signals';
import { IonInput, IonItem, IonSelect, IonSelectOption, IonToggle, isPlatform } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { STEP } from './rules';

/** A settings row: a label (a text's key) and one field, whose rules decide whether it is shown, editable and valid. */
@Directive({ host: { '[class.invalid]': 'state().invalid()' } })
abstract class Row<T> {
  readonly label = input.required<string>();
  readonly field = input.required<Field<T>>();
  protected readonly state = computed(() => this.field()());
}

@Component({
  selector: 'app-text-row',
  imports: [FormField, IonInput, IonItem, TranslatePipe],
  template: `
    @if (!state().hidden()) {
      <ion-item>
        <ion-input [label]="label() | translate" labelPlacement="stacked" clearInput [formField]="field()" />
      </ion-item>
    }
  `,
})
export class TextRow extends Row<string> {}

/** The parts of an ISO 8601 text around its time of day. */
const TIME = /^(.*T)(\d\d:\d\d)(?::\d\d(?:\.\d+)?)?(.*)$/;

/** A time of day. The record holds an ISO 8601 text, whose date and offset the row leaves as they are. */
@Component({
  selector: 'app-time-row',
  imports: [IonInput, IonItem, TranslatePipe],
  template: `
    @if (!state().hidden()) {
      <ion-item>
        <ion-input
          [label]="label() | translate"
          labelPlacement="stacked"
          type="time"
          [disabled]="state().disabled()"
          [value]="time()"
          (ionInput)="edit($event.detail.value ?? '')"
        />
      </ion-item>
    }
  `,
})
export class TimeRow extends Row<string> {
  protected readonly time = computed(() => TIME.exec(this.state().value())?.[2] ?? '');

  /** Kept while the row is empty, for the next time that is typed. */
  private readonly around = linkedSignal<string, [date: string, offset: string]>({
    source: () => this.state().value(),
    computation: (text, before) => {
      const parts = TIME.exec(text);
      return parts ? [parts[1]!, parts[3]!] : (before?.value ?? ['2000-01-01T', 'Z']);
    },
  });

  protected edit(time: string): void {
    const [date, offset] = this.around();
    this.state().controlValue.set(time && `${date}${time}:00${offset}`);
  }
}

@Component({
  selector: 'app-toggle-row',
  imports: [FormField, IonItem, IonToggle, TranslatePipe],
  template: `
    @if (!state().hidden()) {
      <ion-item>
        <ion-toggle [formField]="field()">{{ label() | translate }}</ion-toggle>
      </ion-item>
    }
  `,
})
export class ToggleRow extends Row<boolean> {}

export interface Choice<T> {
  value: T;
  text: string;
}

@Component({
  selector: 'app-select-row',
  imports: [FormField, IonItem, IonSelect, IonSelectOption, TranslatePipe],
  template: `
    @if (!state().hidden()) {
      <ion-item>
        <ion-select
          [label]="label() | translate"
          labelPlacement="stacked"
          interface="popover"
          [cancelText]="'SHARED.BUTTONS.CANCEL' | translate"
          [okText]="'SHARED.BUTTONS.OK' | translate"
          [formField]="field()"
        >
          @for (choice of choices(); track choice.value) {
            <ion-select-option [value]="choice.value">{{ choice.text | translate }}</ion-select-option>
          }
        </ion-select>
      </ion-item>
    }
  `,
})
export class SelectRow<T> extends Row<T> {
  readonly choices = input.required<readonly Choice<T>[]>();
}

/** A unit in which a number is shown: shown = stored * factor + offset. */
export interface Unit {
  text: string;
  /** Decimals shown, and rounded to when the user leaves the row; without them the number stays as typed. */
  decimals?: number;
  factor?: number;
  offset?: number;
}

@Component({
  selector: 'app-number-row',
  imports: [IonInput, IonItem, TranslatePipe],
  template: `
    @if (!state().hidden()) {
      <ion-item>
        <ion-input
          [label]="label() | translate"
          labelPlacement="stacked"
          [type]="type()"
          [step]="step()"
          [disabled]="state().disabled()"
          [value]="text()"
          (ionInput)="edit($event.detail.value ?? '')"
          (ionBlur)="round()"
        >
          <span slot="end">{{ unit().text | translate }}</span>
        </ion-input>
      </ion-item>
    }
  `,
})
export class NumberRow extends Row<number | null> {
  readonly unit = input<Unit, string | Unit>(
    { text: '' },
    { transform: (unit) => (typeof unit === 'string' ? { text: unit } : unit) },
  );

  /** Changes only with the unit itself: a new object for the same unit must not replace what the user is typing. */
  private readonly shownIn = computed(() => this.unit(), { equal: (one, other) => one.text === other.text });

  /** Android's number keyboard has no minus sign. */
  protected readonly type = computed(() =>
    isPlatform('android') && this.toShown(this.state().min?.() ?? 0) < 0 ? 'tel' : 'number',
  );
  protected readonly step = computed(() => String(this.state().metadata(STEP)?.() ?? 'any'));

  /** What the input shows: the stored number in its unit, until the user types. */
  protected readonly text = linkedSignal(() => {
    const stored = this.state().value();
    return stored === null ? '' : this.format(this.toShown(stored));
  });

  /** An empty or unreadable text is no number: the field's rules refuse it. */
  protected edit(text: string): void {
    const { factor = 1, offset = 0 } = this.shownIn();
    this.state().controlValue.set(text === '' ? null : tidy((Number(text) - offset) / factor));
    this.text.set(text);
  }

  protected round(): void {
    const shown = Number(this.text());
    if (!this.shownIn().decimals || Number.isNaN(shown)) return;
    const text = this.format(shown);
    if (text !== this.text()) this.edit(text);
  }

  private toShown(stored: number): number {
    const { factor = 1, offset = 0 } = this.shownIn();
    return stored * factor + offset;
  }

  private format(shown: number): string {
    const { decimals } = this.shownIn();
    return decimals ? (Math.round(tidy(shown * 10 ** decimals)) / 10 ** decimals).toFixed(decimals) : `${tidy(shown)}`;
  }
}

/** Drops what binary fractions leave behind: (33.8 - 32) / 1.8 is not quite 1, which a lower limit of 1 would refuse. */
const tidy = (value: number): number => Number(value.toFixed(6));

/** A value that is only shown; its unit and a button may follow. */
@Component({
  selector: 'app-value-row',
  imports: [IonInput, IonItem, TranslatePipe],
  template: `
    <ion-item>
      <ion-input [label]="label() | translate" labelPlacement="stacked" readonly [value]="value()">
        <span slot="end">{{ unit() | translate }}</span>
      </ion-input>
      <ng-content />
    </ion-item>
  `,
})
export class ValueRow {
  readonly label = input.required<string>();
  readonly value = input.required<string | number | null>();
  readonly unit = input('');
}
