import type { ManagedDevice } from '@core/model/managed-device';

type Devices = readonly ManagedDevice[];

const entryOf = ({ ID }: ManagedDevice, list: Devices) => list.find((device) => device.ID === ID);

/** It is the same device, whatever its place in a list. */
const isSame = (one: ManagedDevice, other: ManagedDevice): boolean =>
  one.MyQuarvDevice === other.MyQuarvDevice &&
  (one.MyQuarvDevice ? one.MyQuarvID === other.MyQuarvID : one.Host === other.Host && one.Port === other.Port);

/**
 * The phone's own list with what another phone has made of the one that both had in common. What either has removed is gone; of
 * what both have changed the own holds.
 */
export function withOthersChanges(common: Devices, theirs: Devices, own: Devices): ManagedDevice[] {
  const kept = own.flatMap((device) => {
    const before = entryOf(device, common);
    if (!before) return [device];
    const now = entryOf(device, theirs);
    return now ? [{ ...now, ...changesOf(before, device) }] : [];
  });
  const isNew = (device: ManagedDevice) => !entryOf(device, common);
  const addedHere = own.filter(isNew);
  const firstID = Math.max(-1, ...[...own, ...theirs].map(({ ID = -1 }) => ID)) + 1;
  const added = theirs
    .filter((device) => isNew(device) && !addedHere.some((one) => isSame(one, device)))
    .map((device, i) => (entryOf(device, own) ? { ...device, ID: firstID + i } : device));
  return withOneDefault([...kept, ...added], own);
}

function changesOf(before: ManagedDevice, device: ManagedDevice): Partial<ManagedDevice> {
  const fields = Object.keys({ ...before, ...device }) as (keyof ManagedDevice)[];
  const changed = fields.filter((field) => JSON.stringify(before[field]) !== JSON.stringify(device[field]));
  return Object.fromEntries(changed.map((field) => [field, device[field]]));
}

/** Both phones may have chosen one. */
function withOneDefault(devices: ManagedDevice[], own: Devices): ManagedDevice[] {
  if (devices.filter(({ Default }) => Default).length < 2) return devices;
  const chosen = own.find(({ Default }) => Default)?.ID;
  return devices.map((device) => ({ ...device, Default: device.ID === chosen }));
}
