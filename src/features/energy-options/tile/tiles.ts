import type { TileKind } from '@app/feature/tile-kind';
import { EnergyOptionsPage } from '../pages';
import { texts } from '../texts';

const offer = () => ({ cols: [2, 1], rows: [1], overview: EnergyOptionsPage.name });

export const tiles: readonly TileKind[] = [
  {
    name: 'energyOptions',
    title: 'DASHBOARD.TILES.ENERGY_OPTIONS',
    texts,
    load: () => import('./energy-options-tile').then((m) => m.energyOptionsTile),
    offer,
  },
  {
    name: 'pwmMode',
    title: 'DASHBOARD.TILES.PWM_MODE',
    texts,
    load: () => import('./pwm-mode-tile').then((m) => m.pwmModeTile),
    offer,
  },
];
