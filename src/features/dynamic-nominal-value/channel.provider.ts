import { DeviceResources } from '@app/feature/device-resources';
import type { QuarvDevice } from '@core/model/quarv-device';
import { SensorType } from '@core/model/sensor-type';
import { map, type Observable, scan, startWith, switchMap } from 'rxjs';
import { CHANNELS, DynamicNominalValueSourceType as SOURCE, type DynamicNominalValueParas } from './channel-codes';
import { valueType } from './value-type';

const MEANING = ['SourceType', 'SensorType'] as const;

/**
 * For which kind of sensor the values of a channel are, whoever changes that: for none as long as they come from nowhere. Nothing
 * where the device doesn't tell.
 */
export function kindOfChannel(device: QuarvDevice, resourceIndex: number): Observable<SensorType | undefined> {
  const channels = new DeviceResources(device, CHANNELS);
  return channels.read({ resourceIndex }, MEANING, 'fresh').pipe(
    switchMap((channel) => {
      let present = channel;
      return channels
        .follow(() => [present], MEANING)
        .pipe(
          scan((before, change) => (present = { ...before, ...change }), channel),
          startWith(channel),
        );
    }),
    map(kindOf),
  );
}

function kindOf({ SourceType, SensorType: type }: DynamicNominalValueParas): SensorType | undefined {
  if (SourceType === null) return undefined;
  return SourceType === SOURCE.DNV_SOURCETYPE_NONE ? SensorType.NONE : valueType(type);
}
