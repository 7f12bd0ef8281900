/** One thing that a tile can show: a resource of its feature, a webcam, or a source of the logbook. */
export interface TileItem {
  index: number | string;
  name: string;
  visible: boolean;
  /** The user's own name for the resource. */
  subName?: string;
  category?: string;
}

/** Where a tile lies on a device's board, and what it shows. Stored in the device's record. */
export interface TileLayoutEntry {
  tileName: string;
  /** Null while the tile is not on the board. */
  tilePosition: number | null;
  tileItems: Record<string, TileItem>;
  tileSize: [columns: number, rows: number];
  showCategories?: boolean;
}
