import { NgComponentOutlet } from '@angular/common';
import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  Injector,
  input,
  output,
  reflectComponentType,
  signal,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { Resource } from '@app/feature/bound-rows';
import type { TileInputs } from '@app/feature/tile-kind';
import { DEVICE } from '@app/services/current-device';
import { pluralText } from '@app/services/plural-text';
import type { TileItem } from '@core/model/dashboard-layout';
import type { BoardEditor } from './board-editor';
import type { DashboardTile } from './dashboard-tile';
import type { TileData } from './tile-data';
import { isHidden, listedItems, type TileItems } from './tile-items';
import type { TilePart } from './tile-parts';

/** By how many places an arrow key on the handle moves the tile. */
const STEPS: Readonly<Record<string, number>> = { ArrowUp: -1, ArrowLeft: -1, ArrowDown: 1, ArrowRight: 1 };

/** The frame of a tile: its title and controls, and what its kind shows in it. */
@Component({
  selector: 'app-tile-card',
  imports: [IonIcon, IonSpinner, NgComponentOutlet, TranslatePipe],
  templateUrl: './tile-card.html',
  styleUrl: './tile-card.css',
  host: { role: 'group', '[attr.aria-labelledby]': '"tile-" + tile().name', '[class.editing]': 'board().editMode()' },
})
export class TileCard {
  readonly tile = input.required<DashboardTile>();
  /** What it shows in its frame, once that is loaded. */
  readonly part = input<TilePart>();
  /** What has been read for it; a tile without a source has none. */
  readonly data = input<TileData>();
  readonly board = input.required<BoardEditor>();
  readonly overview = output();
  readonly details = output<Resource>();

  private readonly translate = inject(TranslateService);
  private readonly injector = inject(Injector);
  private readonly device = inject(DEVICE);

  private readonly content = viewChild.required<ElementRef<HTMLElement>>('content');
  private readonly end = viewChild.required<ElementRef<HTMLElement>>('end');
  /** Something lies below its edge. */
  protected readonly hasMore = signal(false);

  private readonly index = computed(() => this.board().tiles().indexOf(this.tile()));
  protected readonly place = computed(() => `${this.index() + 1} / ${this.board().tiles().length}`);

  private readonly items = computed((): TileItems => this.board().items()[this.tile().name] ?? {});

  protected readonly filterItems = computed(() => {
    const records = this.data()?.records() ?? new Map<number, Resource>();
    return [...records]
      .filter(([index]) => !isHidden(this.items(), index))
      .sort(([one], [other]) => one - other)
      .map(([, record]) => record);
  });

  protected readonly isInAlarm = computed(() => {
    const source = this.part()?.source;
    return this.filterItems().some((record) => source?.isInAlarm?.(record, this.device));
  });

  /** Without categories all records stand in one nameless group. */
  private readonly groups = computed(() => {
    const records = this.filterItems();
    const category = this.tile().showCategories && this.part()?.source?.category;
    if (!category) return [{ title: '', records }];
    const categories = records.map(category).sort((one, other) => one.order - other.order);
    const titles = [...new Set(categories.map(({ title }) => title))];
    return titles.map((title) => ({ title, records: records.filter((record) => category(record).title === title) }));
  });

  /** The inputs that the view declares: it takes no others. */
  private readonly declared = computed(() => {
    const view = this.part()?.view;
    return view && reflectComponentType(view)?.inputs.map(({ templateName }) => templateName);
  });

  protected readonly views = computed(() => {
    const { size, offer } = this.tile();
    return this.groups().map(({ title, records }) => {
      // Nobody knows yet to which category they belong.
      const awaited = title ? 0 : (this.data()?.awaited() ?? 0);
      const inputs: TileInputs<Resource> = {
        records,
        awaited,
        size,
        paras: offer.paras ?? {},
        open: this.open,
        items: this.items(),
        list: this.list,
      };
      const taken = Object.entries(inputs).filter(([name]) => this.declared()?.includes(name));
      return { title, inputs: Object.fromEntries(taken) };
    });
  });

  protected readonly tileLoaded = computed(() => !!this.part() && (this.data()?.loaded() ?? true));
  protected readonly hasItems = computed(() => Object.keys(this.items()).length > 0);
  protected readonly unanswered = computed(() => this.data()?.unanswered() ?? []);
  protected readonly isEmpty = computed(
    () => this.tileLoaded() && !!this.data() && !this.filterItems().length && !this.unanswered().length,
  );
  protected readonly filteredText = computed(() => {
    const hidden = Object.values(this.items()).filter(({ visible }) => !visible).length;
    return hidden ? pluralText(this.translate.instant('DASHBOARD.HIDDEN_ITEMS'), hidden) : '';
  });

  constructor() {
    const ended = inject(DestroyRef);
    afterNextRender(() => {
      const seen = new IntersectionObserver(([end]) => this.hasMore.set(!end!.isIntersecting), {
        root: this.content().nativeElement,
        rootMargin: '0px 0px 8px',
      });
      seen.observe(this.end().nativeElement);
      ended.onDestroy(() => seen.disconnect());
    });
  }

  protected moveByKey(key: KeyboardEvent): void {
    const step = STEPS[key.key];
    if (!step) return;
    key.preventDefault();
    this.moveTo(this.index() + step, key);
  }

  /** Without a pointer, a press moves the tile one place on, and from the last to the first. */
  protected moveOn(click: MouseEvent): void {
    if (click.detail === 0) this.moveTo((this.index() + 1) % this.board().tiles().length, click);
  }

  private moveTo(place: number, { currentTarget }: Event): void {
    this.board().move(this.index(), place);
    // What is moved within the page loses the focus. With it a screen reader tells the new place.
    afterNextRender(() => (currentTarget as HTMLElement).focus(), { injector: this.injector });
  }

  private readonly open = (record: Resource) => this.details.emit(record);
  private readonly list = (items: readonly TileItem[]) =>
    this.board().items.update((all) => ({ ...all, [this.tile().name]: listedItems(all[this.tile().name], items) }));
}
