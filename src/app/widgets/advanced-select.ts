import { Component, computed, inject, input, model } from '@angular/core';
import type { FormValueControl } from '@angular/forms/signals';
import { PickRow } from '@app/forms/pick-row';
import { Modals } from '@app/navigation/modals';
import { read, type AdvancedSelectFields } from './advanced-select-list';
import { AdvancedSelectModal } from './pages';

/** A row that shows the chosen ones of many items, and opens the list to choose them from. */
@Component({
  selector: 'advanced-select',
  imports: [PickRow],
  template: `<app-pick-row [label]="modalTitle()" [value]="chosen()" [disabled]="disabled()" (pick)="openModal()" />`,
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
