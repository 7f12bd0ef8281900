import { loadLayouts } from '@app/feature/records';
import type { QuarvDevice } from '@core/model/quarv-device';
import { map, type Observable } from 'rxjs';

/** The automatic feeders of a controller. */
export class QuarvDeviceProviderFeeder {
  constructor(private readonly quarvdev: QuarvDevice) {}

  /** Their indexes. */
  getInstalledResources(): Observable<number[]> {
    const { m_FeederResourceInfo: layout } = this.quarvdev;
    return loadLayouts(this.quarvdev, ['m_FeederResourceInfo']).pipe(
      map(() => Array.from({ length: layout.CalcResourceCount() }, (_, index) => index)),
    );
  }
}
