import type { Page } from '@app/navigation/page';
import type { FeatureMakers } from '@core/model/feature-providers';
import type { TileKind } from './tile-kind';

/** What the `index.ts` of a feature gives to others. `features/index.ts` lists all features. */
export interface Feature {
  /** Makers of its providers, by the property of the device object that holds each. */
  providers: FeatureMakers;
  /** All that its `pages.ts` exports: menu and board find screens by their names once these are loaded. */
  pages: Readonly<Record<string, Page>>;
  tiles?: readonly TileKind[];
}
