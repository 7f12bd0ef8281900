import { createDragRef, createDropListRef, type DragRef } from '@angular/cdk/drag-drop';
import {
  afterRenderEffect,
  Component,
  DestroyRef,
  type ElementRef,
  inject,
  Injector,
  input,
  output,
} from '@angular/core';
import { SortPause } from './sort-pause';

/** Lets tiles be dragged by their handles for as long as it exists: only who edits the board needs it. */
@Component({ selector: 'app-tile-dragging', template: '' })
export class TileDragging {
  /** In the board's order. */
  readonly tiles = input.required<readonly ElementRef<HTMLElement>[]>();
  readonly board = input.required<HTMLElement>();
  /** Moves on when a tile is held at its edge. */
  readonly scroller = input.required<HTMLElement>();
  /** From one place to another. */
  readonly dropped = output<readonly [from: number, to: number]>();

  private readonly injector = inject(Injector);
  private readonly drags = new Map<HTMLElement, DragRef>();
  private readonly pause = new SortPause(() => this.scroller().scrollTop);

  constructor() {
    let list: ReturnType<typeof createDropListRef> | undefined;
    afterRenderEffect(() => {
      list ??= this.createList();
      const tiles = this.tiles().map(({ nativeElement }) => nativeElement);
      for (const tile of this.drags.keys()) if (!tiles.includes(tile)) this.free(tile);
      list.withItems(tiles.map((tile) => this.drags.get(tile) ?? this.hold(tile)));
    });
    inject(DestroyRef).onDestroy(() => {
      for (const tile of this.drags.keys()) this.free(tile);
      list?.dispose();
    });
  }

  private createList() {
    const board = this.board();
    const list = createDropListRef(this.injector, board);
    list.withOrientation('mixed').withScrollableParents([this.scroller()]);
    list.autoScrollStep = 8;
    list.sortPredicate = this.pause.isOver;
    list.sorted.subscribe(() => this.pause.begin());
    list.beforeStarted.subscribe(() => board.classList.add('dragging'));
    list.dropped.subscribe(({ previousIndex, currentIndex }) => {
      board.classList.remove('dragging');
      this.dropped.emit([previousIndex, currentIndex]);
    });
    return list;
  }

  private hold(tile: HTMLElement): DragRef {
    const drag = createDragRef(this.injector, tile);
    drag.withHandles([...tile.querySelectorAll<HTMLElement>('.drag-handle')]);
    drag.started.subscribe(() => this.pause.end());
    drag.moved.subscribe(({ pointerPosition }) => this.pause.moved(pointerPosition));
    this.drags.set(tile, drag);
    return drag;
  }

  private free(tile: HTMLElement): void {
    this.drags.get(tile)?.dispose();
    this.drags.delete(tile);
  }
}
