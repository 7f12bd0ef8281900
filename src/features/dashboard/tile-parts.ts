import { inject, signal, type Type } from '@angular/core';
import type { TileName } from '@app/feature/board-order';
import type { Tile, TileManuMode } from '@app/feature/tile-kind';
import { DEVICE } from '@app/services/current-device';
import { Loader } from '@app/services/loader';
import type { DashboardTile } from './dashboard-tile';

/** What a tile of this device shows in its frame. */
export interface TilePart extends Omit<Tile, 'manualMode'> {
  readonly manualMode?: TileManuMode;
  /** Its switch. */
  readonly toggle?: Type<unknown>;
}

/** Loads what the tiles show, each when it first comes onto the board. Made in a field of the page. */
export class TileParts {
  private readonly device = inject(DEVICE);
  private readonly loader = inject(Loader);
  private readonly loaded = signal<ReadonlyMap<TileName, TilePart>>(new Map());

  of(tile: DashboardTile): TilePart | undefined {
    return this.loaded().get(tile.name);
  }

  async load(tiles: readonly DashboardTile[]): Promise<void> {
    const missing = tiles.filter((tile) => !this.of(tile));
    const parts = await Promise.all(missing.map(({ kind }) => this.loader.load(kind)));
    // Few boards need it.
    const { ManualModeToggle: toggle } = parts.some(({ manualMode }) => manualMode)
      ? await import('@app/feature/manual-mode-toggle')
      : {};
    const added = parts.map((part, i): [TileName, TilePart] => [
      missing[i]!.name,
      { ...part, manualMode: part.manualMode?.(this.device), toggle },
    ]);
    this.loaded.update((loaded) => new Map([...loaded, ...added]));
  }
}
