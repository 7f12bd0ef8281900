import type { TileSource } from '@app/feature/tile-kind';
import { EMPTY } from 'rxjs';
import type { GeneralParas } from '../general-model';
import { generalProvider } from '../general.provider';

/** The clock is read anew and followed only while someone sees it. */
const CLOCK_TILE = 'datetime';
const PERIOD = 500;

export const generalSource: TileSource<GeneralParas> = {
  group: 2,
  read: (_, { device, tiles }) => generalProvider(device).getParasViewConnector(tiles.has(CLOCK_TILE)),
  live: (_, __, { device, tiles }) =>
    tiles.has(CLOCK_TILE) ? generalProvider(device).connectActivityStates(PERIOD) : EMPTY,
};
