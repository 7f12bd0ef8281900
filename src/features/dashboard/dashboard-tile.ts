import { BOARD_ORDER, type TileName } from '@app/feature/board-order';
import type { TileKind, TileOffer } from '@app/feature/tile-kind';
import { type Page, pageNamed } from '@app/navigation/page';
import type { QuarvDevice } from '@core/model/quarv-device';

export type TileSize = readonly [columns: number, rows: number];

/** A tile that the device can show, or one on the board. Never changed: each operation gives another one. */
export class DashboardTile {
  readonly name: TileName;

  constructor(
    readonly kind: TileKind,
    readonly offer: TileOffer,
    readonly size: TileSize = [offer.cols[0]!, offer.rows[0]!],
    /** Its records stand in groups. */
    readonly showCategories = false,
  ) {
    this.name = kind.name;
  }

  /** The page of all items, and that of one, where it has them. */
  get overview(): Page | undefined {
    return pageNamed(this.offer.overview ?? '');
  }
  get details(): Page | undefined {
    return pageNamed(this.offer.details ?? '');
  }

  get isResizeable(): boolean {
    return this.offer.cols.length > 1 || this.offer.rows.length > 1;
  }

  /** One row is too low for the headings of groups. */
  resize(columns: number, rows: number): DashboardTile {
    return new DashboardTile(this.kind, this.offer, [columns, rows], this.showCategories && rows > 1);
  }

  withCategories(showCategories: boolean): DashboardTile {
    return new DashboardTile(this.kind, this.offer, this.size, showCategories);
  }
}

/** Every tile that the device can have, in the order of its family. */
export function buildTileTemplates(kinds: readonly TileKind[], device: QuarvDevice): DashboardTile[] {
  return BOARD_ORDER[device.family].all.flatMap((name) => {
    const kind = kinds.find((kind) => kind.name === name);
    const offer = kind?.offer(device);
    return kind && offer ? [new DashboardTile(kind, offer)] : [];
  });
}
