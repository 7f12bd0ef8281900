import { NgComponentOutlet } from '@angular/common';
import {
  afterNextRender,
  Component,
  computed,
  inject,
  Injector,
  input,
  output,
  reflectComponentType,
  type Type,
} from '@angular/core';
import { CdkDragHandle } from '@angular/cdk/drag-drop';
import { IonIcon, IonItem, IonSpinner, IonToggle } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { TileInputs, TileManuMode, TileSource } from '@app/feature/tile-kind';
import { WritePermissionRequired } from '@app/forms';
import { pluralText } from '@app/services/plural-text';
import type { DashboardTile } from './dashboard-tile';
import type { TileData } from './tile-data';
import { isHidden, type TileItems } from './tile-items';

/** A tile's view and its records, once they are loaded. */
export interface TileContent {
  view: Type<unknown>;
  source?: TileSource<object>;
  data?: TileData;
  manualMode?: TileManuMode;
}

export type TileControl = 'overview' | 'items' | 'categories' | 'size' | 'remove' | 'forward' | 'back';

/** Where an arrow key on the handle moves the tile. */
const MOVES: Record<string, TileControl> = {
  ArrowUp: 'forward',
  ArrowLeft: 'forward',
  ArrowDown: 'back',
  ArrowRight: 'back',
};

/** The frame of a tile: its title and controls, and what its kind shows in it. */
@Component({
  selector: 'app-tile-card',
  imports: [
    CdkDragHandle,
    IonIcon,
    IonItem,
    IonSpinner,
    IonToggle,
    NgComponentOutlet,
    TranslatePipe,
    WritePermissionRequired,
  ],
  templateUrl: './tile-card.html',
  styleUrl: './tile-card.css',
  host: { role: 'group', '[attr.aria-labelledby]': '"tile-" + tile().name', '[class.editing]': 'editing()' },
})
export class TileCard {
  readonly tile = input.required<DashboardTile>();
  readonly content = input<TileContent>();
  readonly items = input<TileItems>();
  readonly editing = input(false);
  /** The page of all items exists. */
  readonly hasOverview = input(false);
  readonly control = output<TileControl>();
  readonly details = output<object>();

  private readonly translate = inject(TranslateService);
  private readonly injector = inject(Injector);

  private readonly filterItems = computed(() => {
    const records = this.content()?.data?.records() ?? new Map<number, object>();
    return [...records]
      .filter(([index]) => !isHidden(this.items(), index))
      .sort(([one], [other]) => one - other)
      .map(([, record]) => record);
  });

  /** Without categories all records stand in one nameless group. */
  private readonly groups = computed(() => {
    const records = this.filterItems();
    const category = this.tile().showCategories && this.content()?.source?.category;
    if (!category) return [{ title: '', records }];
    const categories = records.map(category).sort((one, other) => one.order - other.order);
    const titles = [...new Set(categories.map(({ title }) => title))];
    return titles.map((title) => ({ title, records: records.filter((record) => category(record).title === title) }));
  });

  protected readonly views = computed(() => {
    const { view } = this.content() ?? {};
    if (!view) return [];
    const declared = reflectComponentType(view)?.inputs.map(({ templateName }) => templateName) ?? [];
    return this.groups().map(({ title, records }) => {
      const { size, offer } = this.tile();
      const inputs: TileInputs<unknown> = { records, size, paras: offer.paras, open: this.open };
      return {
        title,
        view,
        inputs: Object.fromEntries(Object.entries(inputs).filter(([key]) => declared.includes(key))),
      };
    });
  });

  /** A tile without a source has its view to show at any time. */
  protected readonly tileLoaded = computed(() => {
    const content = this.content();
    return !!content && (content.data?.loaded() ?? true);
  });
  protected readonly hasItems = computed(() => Object.keys(this.items() ?? {}).length > 0);
  protected readonly unanswered = computed(() => this.content()?.data?.unanswered() ?? []);
  protected readonly isEmpty = computed(
    () => this.tileLoaded() && !!this.content()?.source && !this.filterItems().length && !this.unanswered().length,
  );
  protected readonly filteredText = computed(() => {
    const hidden = Object.values(this.items() ?? {}).filter(({ visible }) => !visible).length;
    return hidden ? pluralText(this.translate.instant('DASHBOARD.HIDDEN_ITEMS'), hidden) : '';
  });

  protected moveBy(key: KeyboardEvent): void {
    const move = MOVES[key.key];
    if (!move) return;
    key.preventDefault();
    const handle = key.currentTarget as HTMLElement;
    this.control.emit(move);
    // What is moved within the page loses the focus.
    afterNextRender(() => handle.focus(), { injector: this.injector });
  }

  private readonly open = (parameters: object) => this.details.emit(parameters);
}
