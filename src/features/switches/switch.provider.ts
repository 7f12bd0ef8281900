import { DeviceResources } from '@app/feature/device-resources';
import type { ResourceSource } from '@app/feature/resource-lists';
import { withWholeFunction } from '@app/feature/switch-function-word';
import { type SwitchFunction, switchFunctions } from '@app/feature/switch-functions';
import type { QuarvDevice } from '@core/model/quarv-device';
import { sensorsOf } from '@features/sensors/sensor.provider';
import { map, type Observable } from 'rxjs';
import { CHANNELS } from './switch-codes';
import type { SwitchchannelPara } from './switch-model';

/** The switch channels of a controller. */
class SwitchChannels extends DeviceResources<SwitchchannelPara> {
  override write(channel: SwitchchannelPara, changes: Partial<SwitchchannelPara>): Observable<true> {
    return super.write(channel, withWholeFunction(channel, changes));
  }
}

export const switchChannelsOf = (device: QuarvDevice) => new SwitchChannels(device, CHANNELS);

/** For lists of other features. */
export const listedSwitches: ResourceSource<SwitchchannelPara> = {
  resources: switchChannelsOf,
  noun: 'SWITCHES.SWITCH',
};

/** What can drive a channel. */
export const getSwitchFunctions = (device: QuarvDevice): Observable<SwitchFunction[]> =>
  sensorsOf(device)
    .installed()
    .pipe(map((sensors) => switchFunctions(device, sensors)));
