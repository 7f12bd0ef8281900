/*
 * Lists the tiles that the light effects add to the dashboard. Each entry pairs a loader with an
 * `offer` function that gives the possible sizes and the pages behind the tile. The views are
 * imported dynamically, so their code is fetched only when `load` is called.
 */
import type { TileKind } from '@app/feature/tile-kind';
import { Family, isLuminaire } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { LightscenePage, LightscenesPage, ThunderstormTabsPage } from '../pages';
import { texts } from '../texts';

/**
 * Takes no device, so both storm tiles are offered regardless of it.
 */
const storms = () => ({ cols: [2, 1], rows: [1], overview: ThunderstormTabsPage.name });

export const tiles: readonly TileKind[] = [
  {
    name: 'thunderstorm',
    title: 'THUNDERSTORM.TITLE',
    texts,
    load: () => import('./thunderstorm-tile').then((m) => m.thunderstormTile),
    offer: storms,
  },
  {
    name: 'flashes',
    title: 'DASHBOARD.TILES.FLASHES',
    texts,
    load: () => import('./flashes-tile').then((m) => m.flashesTile),
    offer: storms,
  },
  {
    name: 'lightscenes',
    title: 'LIGHT_SCENARIOS.TITLE',
    texts,
    load: () => import('./lightscenes-tile').then((m) => m.lightscenesTile),
    // Both conditions must hold: the family has to fit, and the firmware has to support light
    // scenes. Otherwise undefined is returned and no size is offered.
    offer: (device) =>
      (device.family === Family.Medrix4 || isLuminaire(device)) &&
      supports(device, 'lightscene', 'lightscenesSupportedMinFirmware')
        ? { cols: [2, 1], rows: [1, 2, 3], overview: LightscenesPage.name, details: LightscenePage.name }
        : undefined,
  },
];
