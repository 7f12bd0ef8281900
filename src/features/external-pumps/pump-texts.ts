import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import {
  type DefaultMode,
  getDeviceError,
  getDeviceName,
  getDeviceStatus,
  type VTControllerPump,
} from './external-pump-model';
import { VT_MODES } from './pump-modes';

/** The text that names what a pump does outside its intervals. */
export const keyOfDefault = ({ name }: DefaultMode): string =>
  `VORTECH_CONTROLLER.VIEW_DETAILS.DEFAULT_INTERVALS.${name}`;

/** What people read of a pump. Made in a field. */
export function pumpTexts() {
  const translate = inject(TranslateService);
  const text = (key: string, values?: object): string => translate.instant(key, values);
  return {
    name: ({ resourceIndex }: VTControllerPump): string =>
      `${text('VORTECH_CONTROLLER.VORTECH_PUMP')} ${resourceIndex + 1}`,
    type: ({ DeviceType }: VTControllerPump): string =>
      DeviceType === null ? '---' : text(`VORTECH_CONTROLLER.DEVICE_TYPES.${getDeviceName(DeviceType)}`),
    state({ Status }: VTControllerPump): string {
      if (Status === null) return '---';
      const error = getDeviceError(Status);
      return text(`VORTECH_CONTROLLER.STATES.${getDeviceStatus(Status)}`) + (error ? ` ${error}` : '');
    },
    mode(mode: number): string {
      const known = VT_MODES.find(({ value }) => value === mode);
      return known
        ? text(`VORTECH_CONTROLLER.VIEW_DETAILS.MODES.${known.name}`)
        : text('VORTECH_CONTROLLER.VIEW_DETAILS.UNKNOWN_MODE', { mode });
    },
  };
}
