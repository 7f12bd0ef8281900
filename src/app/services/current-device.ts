import { InjectionToken } from '@angular/core';
import { CurrentDevice } from '@core/link/current-device';

/** The app's one holder of the connected device. */
export const CURRENT_DEVICE = new InjectionToken('current device', {
  providedIn: 'root',
  factory: () => new CurrentDevice(),
});
