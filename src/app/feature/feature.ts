import type { Page } from '@app/navigation/page';
import type { TileKind } from './tile-kind';

/** What the `index.ts` of a feature names for others. `features/index.ts` lists all features. */
export interface Feature {
  /** All that its `pages.ts` exports: menu and board find screens by their names once these are loaded. */
  pages?: Readonly<Record<string, Page>>;
  tiles?: readonly TileKind[];
}

/** The kinds of tiles that the features of the list offer. */
export const tilesOf = (features: Readonly<Record<string, Feature>>): readonly TileKind[] =>
  Object.values(features).flatMap(({ tiles = [] }) => tiles);
