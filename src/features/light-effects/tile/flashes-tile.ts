/*
 * Wraps the flash buttons of the settings page as a tile, adding only padding at the sides; it
 * names no source of records.
 */
import { Component } from '@angular/core';
import type { Tile } from '@app/feature/tile-kind';
import { FlashButtons } from '../thunderstorm/flash-buttons';

@Component({
  selector: 'app-flashes-tile',
  imports: [FlashButtons],
  template: '<app-flash-buttons />',
  styles: ':host { padding: 0 var(--app-pad); }',
})
export class FlashesTile {}

export const flashesTile: Tile = { view: FlashesTile };
