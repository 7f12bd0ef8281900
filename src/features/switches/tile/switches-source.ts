import type { TileContext, TileSource } from '@app/feature/tile-kind';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import { map } from 'rxjs';
import type { SwitchchannelPara } from '../switch-model';
import { switchProvider } from '../switch.provider';

const PERIOD = 500;

/** Only controllers offer the tile. */
const provider = ({ device }: TileContext) => switchProvider(device)!;

export const switchesSource: TileSource<SwitchchannelPara> = {
  group: 4,
  list: (context) =>
    provider(context)
      .getInstalledResources()
      .pipe(
        map((channels) =>
          channels.map((index) => ({ index, name: `${context.text('SWITCHES.SWITCH')} ${index + 1}` })),
        ),
      ),
  read: ({ index, isNew }, context) =>
    isNew
      ? provider(context).loadSwitchchannelAndFunctions(index)
      : provider(context).getParasViewConnector(index, true),
  live: (_, channel, context) => provider(context).connectActivityStates(channel, PERIOD, true),
  item: ({ description, selectedSwitchFunction }, { name = '' }) => ({
    name,
    subName: description,
    visible: selectedSwitchFunction !== DEVICE_DEFS.SPF_NOTUSED,
  }),
};
