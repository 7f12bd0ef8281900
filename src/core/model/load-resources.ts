import { forkJoin, map, type Observable } from 'rxjs';
import { LIRRAKQ7XXX_CODES } from './codes/lirra-kq7-codes';
import { Family } from './family';
import { LIGHTCOLORS, luminaireModel } from './luminaires';
import type { QuarvDevice } from './quarv-device';
import { readParameters } from './read-parameters';
import { countCodes, plausibleCount, type ResourceCounts } from './resource-counts';
import { baseCodes } from './resource-layouts';
import { loadUtcOffset } from './utc-offset';

/** Reads how many there are of each resource, and how far the device's clock is from UTC. What it refuses stays as it is. */
export function getResourceCounts(device: QuarvDevice): Observable<true> {
  const counts = countCodes(device.family);
  const counted = readParameters(device, counts).pipe(
    map((answers) => {
      for (const field of Object.keys(counts) as (keyof ResourceCounts)[])
        device[field] = plausibleCount(answers[field]?.dataUnsigned ?? device[field]);
    }),
  );
  return forkJoin([counted, loadUtcOffset(device)]).pipe(map(() => true));
}

/** The first firmware of these luminaires that tells its layouts. */
const KQ7_TELLS_LAYOUTS = 109;

/** A small controller keeps the others in a second block, which its first firmware lacks. */
const CHANNELS_OF_MINI = 16;

/** Tells the device object where the codes of its resources begin. */
export function placeResources(device: QuarvDevice): void {
  const { family, firmwareVersion = 0 } = device;
  for (const { field, code } of baseCodes(family, firmwareVersion)) device[field].baseCode = code;

  // It doesn't tell how its maintenances lie, nor its first firmware its feed pauses: each has a bank of its own.
  if (family === Family.MedrixMini) {
    const { feedpauseResourceInfo: feedPauses, maintenanceResourceInfo: maintenances } = device;
    for (const layout of feedPauses.baseCode ? [maintenances] : [maintenances, feedPauses])
      Object.assign(layout, { baseCode: 0, countInOneBank: 1, isFixed: true });
    if (!device.illuminationBlock2ResourceInfo.baseCode)
      device.illuminationCount = Math.min(device.illuminationCount, CHANNELS_OF_MINI);
  }
  // Its ports follow each other; it doesn't tell so.
  if (family === Family.Medrix3)
    Object.assign(device.comPortResourceInfo, {
      countInOneBank: 16,
      bankCount: 1,
      blocksize: 1,
      isFixed: true,
    });

  const channels = luminaireModel(device)?.ColorMixture.filter((color) => color !== LIGHTCOLORS.LIGHTCOLOR_NONE);
  if (channels) device.illuminationCount = channels.length;
  if (family === Family.KQ7 && firmwareVersion < KQ7_TELLS_LAYOUTS) {
    const layout = { countInOneBank: device.illuminationCount, bankCount: 1, isFixed: true };
    const { BLOCKSIZE_LIRRAKQ7_ILLUMINATIONCHANNEL, BLOCKSIZE_LIRRAKQ7_ILLUMINATIONSTATES } = LIRRAKQ7XXX_CODES;
    Object.assign(device.illuminationResourceInfo, layout, { blocksize: BLOCKSIZE_LIRRAKQ7_ILLUMINATIONCHANNEL });
    Object.assign(device.illuminationStateResourceInfo, layout, {
      blocksize: BLOCKSIZE_LIRRAKQ7_ILLUMINATIONSTATES,
    });
  }
}
