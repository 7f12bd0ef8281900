import { DeviceResources, numbered } from '@app/feature/device-resources';
import type { ResourceSource } from '@app/feature/resource-lists';
import { Family } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import { of } from 'rxjs';
import { STIRRERS, type StirrerPara } from './stirrer-codes';

/** The magnetic stirrers of a controller or a doser. */
class Stirrers extends DeviceResources<StirrerPara> {
  constructor(device: QuarvDevice) {
    super(device, STIRRERS);
  }

  /** A Medrix3 has all of them, whatever its layout says. */
  override installed() {
    const { family, stirrerCount } = this.device;
    return family === Family.Medrix3 ? of(numbered<StirrerPara>(stirrerCount)) : super.installed();
  }
}

export const stirrersOf = (device: QuarvDevice) => new Stirrers(device);

/** For lists of other features. */
export const listedStirrers: ResourceSource<StirrerPara> = { resources: stirrersOf, noun: 'STIRRERS.STIRRER' };
