import { InjectionToken } from '@angular/core';
import { CurrentDevice } from '@core/link/current-device';
import type { QuarvDevice } from '@core/model/quarv-device';

/** The app's one holder of the connected device. */
export const CURRENT_DEVICE = new InjectionToken('current device', {
  providedIn: 'root',
  factory: () => new CurrentDevice(),
});

/** The device that a feature's page belongs to, for all that the page holds. */
export const DEVICE = new InjectionToken<QuarvDevice>('device');
