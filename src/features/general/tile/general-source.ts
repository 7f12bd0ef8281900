import type { TileSource } from '@app/feature/tile-kind';
import { EMPTY, map, of } from 'rxjs';
import type { GeneralParas } from '../general-model';
import { generalProvider } from '../general-providers';

/** The clock is read anew and followed only while someone sees it. */
const CLOCK_TILE = 'datetime';
const PERIOD = 500;

export const generalSource: TileSource<GeneralParas> = {
  group: 2,
  list: () => of([{ index: 0 }]),
  read: (_, maxAge, { device, tiles }) =>
    generalProvider(device).getParasViewConnector(tiles.has(CLOCK_TILE) || maxAge),
  live: (_, { device, tiles }) =>
    tiles.has(CLOCK_TILE)
      ? generalProvider(device)
          .connectActivityStates(PERIOD)
          .pipe(map((change) => ({ index: 0, change })))
      : EMPTY,
};
