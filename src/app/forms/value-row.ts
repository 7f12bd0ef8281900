import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { IonInput } from '@ionic/angular/ion-input';
import { IonItem } from '@ionic/angular/ion-item';
import { TranslatePipe } from '@ngx-translate/core';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { asUnit, toShown, type Unit } from './unit';

/** A value that is only shown; its unit and a button may follow. */
@Component({
  selector: 'app-value-row',
  imports: [IonInput, IonItem, TranslatePipe],
  template: `
    <ion-item [class.reading]="reading()">
      <ion-input [label]="label() | translate" labelPlacement="start" readonly [value]="text()">
        <span slot="end" class="unit">{{ unit().text | translate }}</span>
      </ion-input>
      <ng-content />
    </ion-item>
  `,
})
export class ValueRow {
  readonly label = input.required<string>();
  readonly value = input.required<string | number | null>();
  readonly unit = input<Unit, string | Unit>({ text: '' }, { transform: asUnit });
  /** The value that the screen is about. */
  readonly reading = input(false, { transform: booleanAttribute });

  private readonly numbers = inject(LocaleNumberPipe);
  protected readonly text = computed(() => {
    const value = this.value();
    if (value === null) return '---';
    if (typeof value === 'string') return value;
    return this.numbers.transform(toShown(value, this.unit()), this.unit().decimals ?? '1.0-6');
  });
}
