import { Component, computed, inject, input, model } from '@angular/core';
import type { FormValueControl } from '@angular/forms/signals';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { Modals } from '@app/navigation/modals';
import { read, type AdvancedSelectFields } from './advanced-select-list';
import { AdvancedSelectModal } from './pages';

/** A row that shows the chosen ones of many items, and opens the list to choose them from. */
@Component({
  selector: 'advanced-select',
  imports: [IonIcon, IonItem],
  template: `
    <ion-item button [detail]="false" [disabled]="disabled()" (click)="openModal()">
      {{ modalTitle() }}
      <span slot="end" class="figure">{{ chosen() }}</span>
      <ion-icon slot="end" name="chevron-down" aria-hidden="true" />
    </ion-item>
  `,
  styles: `
    .figure {
      overflow: hidden;
      max-width: 45%;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    ion-icon {
      margin-inline-start: var(--app-gap);
      color: var(--app-soft);
      font-size: 1rem;
    }
  `,
})
export class AdvancedSelectComponent implements FormValueControl<readonly unknown[]> {
  readonly value = model<readonly unknown[]>([]);
  readonly disabled = input(false);
  readonly items = input<readonly object[]>([]);
  readonly groups = input<readonly object[]>();
  readonly fields = input.required<AdvancedSelectFields>();
  /** Names the row and its list. */
  readonly modalTitle = input.required<string>();
  private readonly modals = inject(Modals);

  private readonly filteredItems = computed(() => {
    const { itemValueField, itemKeyField = itemValueField } = this.fields();
    return this.items().filter((item) => this.value().includes(read(item, itemKeyField)));
  });
  protected readonly chosen = computed(() =>
    this.filteredItems()
      .map((item) => read(item, this.fields().itemTextField))
      .filter(Boolean)
      .join(', '),
  );

  protected async openModal(): Promise<void> {
    const values = await this.modals.open(AdvancedSelectModal, {
      title: this.modalTitle(),
      items: this.items(),
      groups: this.groups(),
      filteredItems: this.filteredItems(),
      fields: this.fields(),
    });
    if (values) this.value.set(values);
  }
}
