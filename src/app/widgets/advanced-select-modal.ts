import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { Modals } from '@app/navigation/modals';
import {
  advancedSelectItems,
  read,
  type AdvancedSelectFields,
  type AdvancedSelectGroup,
  type AdvancedSelectItem,
} from './advanced-select-list';
import { PartNames } from './part-names';
import { ModalFrame } from './modal-frame';

interface Section {
  group?: AdvancedSelectGroup;
  items: AdvancedSelectItem[];
}

/** Ticks items of a long list, which is grouped and can be searched. Answers the values of the ticked ones. */
@Component({
  selector: 'app-advanced-select-modal',
  imports: [PartNames, IonCheckbox, IonIcon, IonItem, IonSearchbar, IonToolbar, ModalFrame, TranslatePipe],
  templateUrl: './advanced-select-modal.html',
  styleUrl: './advanced-select-modal.css',
})
export class AdvancedSelectModalPage {
  declare readonly result?: unknown[];
  readonly title = input<string>();
  /** A function where they may get other names while people choose. */
  readonly items = input<readonly object[] | (() => readonly object[])>([]);
  readonly groups = input<readonly object[]>();
  /** The records that are ticked at first, or else their values. */
  readonly filteredItems = input<readonly object[]>();
  readonly values = input<readonly unknown[]>([]);
  readonly fields = input<AdvancedSelectFields>({});

  private readonly modals = inject(Modals);
  private readonly entries = computed(() => {
    const items = this.items();
    const records = typeof items === 'function' ? items() : items;
    return advancedSelectItems({ ...this.fields(), items: records, groups: this.groups() });
  });
  private readonly ticked = linkedSignal<readonly AdvancedSelectItem[], ReadonlySet<AdvancedSelectItem>>({
    source: this.entries,
    computation: (entries, before) => {
      const { itemValueField, itemKeyField = itemValueField } = this.fields();
      const records = this.filteredItems()?.map((record) => read(record, itemKeyField));
      const keys = before ? Array.from(before.value, ({ Key }) => Key) : records;
      return new Set(entries.filter(({ Key, Data }) => (keys ? keys.includes(Key) : this.values().includes(Data))));
    },
  });
  private readonly open = signal<ReadonlySet<AdvancedSelectGroup>>(new Set());
  protected readonly search = signal('');

  /** The entries that match the search, one section a group. */
  protected readonly sections = computed(() => {
    const search = this.search().toLowerCase();
    const sections: Section[] = [];
    for (const item of this.entries().filter(({ Title }) => Title.toLowerCase().includes(search))) {
      const last = sections.at(-1);
      if (last && last.group === item.Group) last.items.push(item);
      else sections.push({ group: item.Group, items: [item] });
    }
    return sections;
  });

  protected isTicked = (items: AdvancedSelectItem[]) => items.every((item) => this.ticked().has(item));
  protected isPartlyTicked = (items: AdvancedSelectItem[]) =>
    !this.isTicked(items) && items.some((item) => this.ticked().has(item));
  protected isOpen = ({ group }: Section) => !group || this.open().has(group);

  protected tick(items: AdvancedSelectItem[], ticked: boolean): void {
    const others = [...this.ticked()].filter((item) => !items.includes(item));
    this.ticked.set(new Set(ticked ? [...others, ...items] : others));
  }

  protected expand(group: AdvancedSelectGroup): void {
    this.open.update(
      (open) => new Set(open.has(group) ? [...open].filter((other) => other !== group) : [...open, group]),
    );
  }

  protected save(): void {
    void this.modals.close(
      this.entries()
        .filter((item) => this.ticked().has(item))
        .map(({ Data }) => Data),
    );
  }
}
