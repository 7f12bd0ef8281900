import { map, type Observable, timeout } from 'rxjs';
import { codeOfParameter } from './codes/generic-code-map';
import { LIRRAKQ7XXX_CODES } from './codes/lirra-kq7-codes';
import { CONSTANTS } from './constants';
import { Family, isLargeController } from './family';
import { supports } from './limits/supports';
import { LIGHTCOLORS, luminaireModel } from './luminaires';
import type { QuarvDevice } from './quarv-device';
import { readParameters } from './read-parameters';
import { countCodes, type ResourceCounts } from './resource-counts';
import { baseCodes } from './resource-layouts';

/** Reads how many there are of each resource, and how far the device's clock is from UTC. What it refuses stays as it is. */
export function getResourceCounts(device: QuarvDevice): Observable<true> {
  const counts = countCodes(device.family);
  return readParameters(device, { ...counts, ...clockCodes(device) }).pipe(
    timeout({ first: CONSTANTS.TIMEOUT_DELAY }),
    map((answers) => {
      for (const field of Object.keys(counts) as (keyof ResourceCounts)[])
        device[field] = answers[field]?.dataUnsigned ?? device[field];
      const hours = answers.hourOffset ?? answers.timeZone;
      if (hours?.data !== undefined) device.m_utcOffsetInSeconds = hours.data * 3600;
      if (answers.summerTime?.data && isSummerTime()) device.m_utcOffsetInSeconds += 3600;
      return true;
    }),
  );
}

/** Newer firmware tells the hours from UTC in one number; before that, the time zone and whether it has summer time. */
function clockCodes(device: QuarvDevice) {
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

/** Whether the phone's time zone has its clocks put forward now. */
function isSummerTime(): boolean {
  const now = new Date();
  const inMonth = (month: number) => new Date(now.getFullYear(), month, 1).getTimezoneOffset();
  return now.getTimezoneOffset() < Math.max(inMonth(0), inMonth(6));
}

/** The first firmware of these luminaires that tells its layouts. */
const KQ7_TELLS_LAYOUTS = 109;

/** Tells the device object where the codes of its resources begin. */
export function placeResources(device: QuarvDevice): void {
  const { family, firmwareVersion = 0 } = device;
  for (const { field, code } of baseCodes(family, firmwareVersion)) device[field].m_BaseCode = code;

  // Its first firmware doesn't tell how its feed pauses lie: each has a bank of its own.
  if (family === Family.MedrixMini && !device.m_FeedpauseResourceInfo.m_BaseCode)
    Object.assign(device.m_FeedpauseResourceInfo, { m_CountInOneBank: 1, isFixed: true });

  const channels = luminaireModel(device)?.ColorMixture.filter((color) => color !== LIGHTCOLORS.LIGHTCOLOR_NONE);
  if (channels) device.m_IlluminationCount = channels.length;
  if (family === Family.KQ7 && firmwareVersion < KQ7_TELLS_LAYOUTS) {
    const layout = { m_CountInOneBank: device.m_IlluminationCount, m_BankCount: 1, isFixed: true };
    const { BLOCKSIZE_LIRRAKQ7_ILLUMINATIONCHANNEL, BLOCKSIZE_LIRRAKQ7_ILLUMINATIONSTATES } = LIRRAKQ7XXX_CODES;
    Object.assign(device.m_IlluminationResourceInfo, layout, { m_Blocksize: BLOCKSIZE_LIRRAKQ7_ILLUMINATIONCHANNEL });
    Object.assign(device.m_IlluminationStateResourceInfo, layout, {
      m_Blocksize: BLOCKSIZE_LIRRAKQ7_ILLUMINATIONSTATES,
    });
  }
}
