import type { MaxAge } from '@core/link/quarv-device-provider';
import { map, type Observable } from 'rxjs';
import { codeOfParameter } from './codes/generic-code-map';
import { isLargeController } from './family';
import { supports } from './limits/supports';
import type { QuarvDevice } from './quarv-device';
import { readParameters } from './read-parameters';

/** In seconds. The time zones are whole quarters of an hour apart. */
const [DAY, QUARTER] = [86_400, 900];

/** Reads how far the device's clock is from UTC. Where it doesn't tell that, the phone's counts, and what is known of their difference. */
export function loadUtcOffset(device: QuarvDevice, maxAge?: MaxAge): Observable<true> {
  return readParameters(device, clockCodes(device), maxAge).pipe(
    map(({ hourOffset, timeZone, summerTime }) => {
      const hours = (hourOffset ?? timeZone)?.data;
      const summerHour = summerTime?.data && isSummerTime() ? 1 : 0;
      device.utcOffsetInSeconds = hours === undefined ? offsetByPhone(device) : 3600 * (hours + summerHour);
      return true;
    }),
  );
}

/** Newer firmware tells the hours from UTC in one number; before that, the time zone and whether it has summer time. */
export function clockCodes(device: QuarvDevice) {
  const { family } = device;
  const hourOffset = codeOfParameter(family, 'REALTIMEINCLUDEHOUROFFSET');
  const tellsHours = supports(device, 'general', 'realTimeIncludeHourOffsetWithClockAutoSettingNone');
  const tellsTimeZone = hourOffset >= 0 && !tellsHours && supports(device, 'general', 'timeZoneMinFirmware');
  return {
    hourOffset: tellsHours && hourOffset,
    timeZone: tellsTimeZone && codeOfParameter(family, 'TIMEZONE'),
    summerTime: tellsTimeZone && isLargeController(device) && codeOfParameter(family, 'MESMESZ_CHANGE'),
  };
}

/** A clock that is some minutes wrong is in no other zone, and one that was never set in none. */
function offsetByPhone({ timeOffsetToLocalTimeInSeconds: difference }: QuarvDevice): number {
  const zones = Math.abs(difference) < DAY ? Math.round(difference / QUARTER) * QUARTER : 0;
  return zones - 60 * new Date().getTimezoneOffset();
}

/** Whether the phone's time zone has its clocks put forward now. */
function isSummerTime(): boolean {
  const now = new Date();
  const inMonth = (month: number) => new Date(now.getFullYear(), month, 1).getTimezoneOffset();
  return now.getTimezoneOffset() < Math.max(inMonth(0), inMonth(6));
}
