import { followRecord, readRecord } from '@app/feature/records';
import type { MaxAge } from '@core/link/quarv-device-provider';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { Observable } from 'rxjs';
import { CLOCK, IDENTITY } from './general-codes';
import { EMPTY_GENERAL, type GeneralParas } from './general-model';

/** The device's firmware and clock. */
export class QuarvDeviceProviderGeneral {
  constructor(private readonly quarvdev: QuarvDevice) {}

  getParasViewConnector(maxAge: MaxAge = false): Observable<GeneralParas> {
    const { firmwareVersion = null } = this.quarvdev;
    return readRecord(this.quarvdev, IDENTITY, 0, { ...EMPTY_GENERAL, firmwareVersion }, maxAge);
  }

  /** The clock as it goes on. A period counts 10 ms. */
  connectActivityStates(period = 100): Observable<Partial<GeneralParas>> {
    return followRecord(this.quarvdev, CLOCK, 0, () => EMPTY_GENERAL, period);
  }
}

export const generalProvider = (device: QuarvDevice) => new QuarvDeviceProviderGeneral(device);
