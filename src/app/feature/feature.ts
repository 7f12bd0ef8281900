import type { Page } from '@app/navigation/page';
import type { TileKind } from './tile-kind';

/** What the `index.ts` of a feature gives to others. `features/index.ts` lists all features. */
export interface Feature {
  /** All that its `pages.ts` exports: menu and board find screens by their names once these are loaded. */
  pages: Readonly<Record<string, Page>>;
  tiles?: readonly TileKind[];
}
