/*
 * Shows the controls for starting a storm as a tile, without a heading since none is passed, and
 * with row heights set so that both rows fit.
 */
import { Component } from '@angular/core';
import type { Tile } from '@app/feature/tile-kind';
import { ThunderstormStart } from '../thunderstorm/thunderstorm-start';

@Component({
  selector: 'app-thunderstorm-tile',
  imports: [ThunderstormStart],
  template: '<app-thunderstorm-start />',
  // Both rows fit into the tile.
  styles: ':host { --app-row-height: 48px; --button-height: var(--app-touch); }',
})
export class ThunderstormTile {}

export const thunderstormTile: Tile = { view: ThunderstormTile };
