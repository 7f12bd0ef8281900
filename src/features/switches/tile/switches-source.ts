import type { TileSource } from '@app/feature/tile-kind';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import { map, merge, switchMap } from 'rxjs';
import type { SwitchchannelPara } from '../switch-model';
import { switchProvider } from '../switch-providers';

const PERIOD = 500;

export const switchesSource: TileSource<SwitchchannelPara> = {
  group: 4,
  list: ({ device, text }) =>
    switchProvider(device)!
      .getInstalledResources()
      .pipe(map((channels) => channels.map((index) => ({ index, name: `${text('SWITCHES.SWITCH')} ${index + 1}` })))),
  read({ index }, maxAge, { device }) {
    const provider = switchProvider(device)!;
    return provider
      .getParasViewConnector(index, true, maxAge)
      .pipe(switchMap((channel) => provider.loadSwitchchannelAndFunctions(channel, maxAge)));
  },
  item: ({ description, selectedSwitchFunction }, { name = '' }) => ({
    name,
    subName: description,
    visible: selectedSwitchFunction !== DEVICE_DEFS.SPF_NOTUSED,
  }),
  live: (channels, { device }) =>
    merge(
      ...[...channels.keys()].map((index) =>
        switchProvider(device)!
          .connectActivityStates(() => channels.get(index)!, PERIOD, true)
          .pipe(map((change) => ({ index, change }))),
      ),
    ),
};
