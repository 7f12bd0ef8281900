import { forkJoin, map, type Observable } from 'rxjs';
import { LIRRAKQ7XXX_CODES } from './codes/lirra-kq7-codes';
import { Family } from './family';
import { LIGHTCOLORS, luminaireModel } from './luminaires';
import type { QuarvDevice } from './quarv-device';
import { readParameters } from './read-parameters';
import { countCodes, plausibleCount, type ResourceCounts } from './resource-counts';
import { baseCodes } from './resource-layouts';
import { LoadUtcOffset } from './utc-offset';

/** Reads how many there are of each resource, and how far the device's clock is from UTC. What it refuses stays as it is. */
export function getResourceCounts(device: QuarvDevice): Observable<true> {
  const counts = countCodes(device.family);
  const counted = readParameters(device, counts).pipe(
    map((answers) => {
      for (const field of Object.keys(counts) as (keyof ResourceCounts)[])
        device[field] = plausibleCount(answers[field]?.dataUnsigned ?? device[field]);
    }),
  );
  return forkJoin([counted, LoadUtcOffset(device)]).pipe(map(() => true));
}

/** The first firmware of these luminaires that tells its layouts. */
const KQ7_TELLS_LAYOUTS = 109;

/** A small controller keeps the others in a second block, which its first firmware lacks. */
const CHANNELS_OF_MINI = 16;

/** Tells the device object where the codes of its resources begin. */
export function placeResources(device: QuarvDevice): void {
  const { family, firmwareVersion = 0 } = device;
  for (const { field, code } of baseCodes(family, firmwareVersion)) device[field].m_BaseCode = code;

  // It doesn't tell how its maintenances lie, nor its first firmware its feed pauses: each has a bank of its own.
  if (family === Family.MedrixMini) {
    const { m_FeedpauseResourceInfo: feedPauses, m_MaintenanceResourceInfo: maintenances } = device;
    for (const layout of feedPauses.m_BaseCode ? [maintenances] : [maintenances, feedPauses])
      Object.assign(layout, { m_BaseCode: 0, m_CountInOneBank: 1, isFixed: true });
    if (!device.m_IlluminationBlock2ResourceInfo.m_BaseCode)
      device.m_IlluminationCount = Math.min(device.m_IlluminationCount, CHANNELS_OF_MINI);
  }
  // Its ports follow each other; it doesn't tell so.
  if (family === Family.Medrix3)
    Object.assign(device.m_COMPortResourceInfo, {
      m_CountInOneBank: 16,
      m_BankCount: 1,
      m_Blocksize: 1,
      isFixed: true,
    });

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
