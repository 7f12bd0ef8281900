import type { TileKind } from '@app/feature/tile-kind';
import { isRezurede } from '@core/model/device-abilities';
import { Family } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { StreamGroupSettingsPage, StreamGroupsPage, StreamGroupTabsPage } from '../pages';
import { texts } from '../texts';

export const tiles: readonly TileKind[] = [
  {
    name: 'streamGroups',
    title: 'STREAM_GROUPS.TITLE',
    texts,
    load: () => import('./stream-groups-tile').then((m) => m.streamGroupsTile),
    offer(device) {
      if (device.family === Family.MedrixMini && !isRezurede(device)) return undefined;
      const hasIntervals = supports(device, 'streamGroups', 'intervalsAndWavePatternAndIntensityMinFirmware');
      return {
        cols: [2],
        rows: [2, 3, 4, 6, 8, 1],
        overview: StreamGroupsPage.name,
        details: (hasIntervals ? StreamGroupTabsPage : StreamGroupSettingsPage).name,
      };
    },
  },
];
