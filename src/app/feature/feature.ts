import type { Page } from '@app/navigation/page';
import type { ResourceKind } from './resource-lists';
import type { TileKind } from './tile-kind';

/** What the `index.ts` of a feature names for others. `features/index.ts` lists all features. */
export interface Feature {
  /** All that its `pages.ts` exports: menu and board find screens by their names once these are loaded. */
  pages?: Readonly<Record<string, Page>>;
  tiles?: readonly TileKind[];
  /** What lists of other features can show of it. */
  resources?: readonly ResourceKind[];
}

type Features = Readonly<Record<string, Feature>>;

/** What the features of the list offer. */
export const tilesOf = (features: Features): readonly TileKind[] =>
  Object.values(features).flatMap(({ tiles = [] }) => tiles);
export const resourcesOf = (features: Features): readonly ResourceKind[] =>
  Object.values(features).flatMap(({ resources = [] }) => resources);
