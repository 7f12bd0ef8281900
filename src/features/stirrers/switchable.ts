import { isDosingPump } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';

/** Whether stirrers can be switched by hand: those of a controller only with newer firmware. */
export const areSwitchable = (device: QuarvDevice): boolean =>
  isDosingPump(device) || supports(device, 'stirrer', 'stirrerManualOperationMinFirmware');
