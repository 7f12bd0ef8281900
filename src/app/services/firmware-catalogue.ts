/** Texts per language; the first one is everyone's. */
export type LanguageStringList = readonly { readonly Language: string; readonly Value: string }[];

/** A file of the maker's server. */
export interface FirmwareEntry {
  /** Of devices times 100, of Wi-Fi modules as it is. */
  readonly Version: number;
  /** Seconds since 1970. */
  readonly Date: number;
  readonly DownloadUrl: LanguageStringList;
  /** MD5 in lower-case hexadecimal digits. */
  readonly Checksum: LanguageStringList;
}

/** The firmware of a kind of device, which is named by product ids, by its types on the device bus, or both. */
export interface DeviceFirmware extends FirmwareEntry {
  readonly DeviceClass: number;
  readonly ProductID: readonly number[];
  readonly MxbDeviceType: readonly number[];
}

type PerChip = Readonly<Record<'ESP8266' | 'ESP32', FirmwareEntry>>;

/** The newest firmware of every device and Wi-Fi module of the maker. */
export interface FirmwareCatalogue {
  readonly version: number;
  readonly QuarvDevice: readonly DeviceFirmware[];
  readonly EspModule: {
    readonly Firmware: PerChip;
    readonly Filesystem: PerChip;
    readonly Webinterface: FirmwareEntry;
  };
  /** Seconds since 1970. */
  readonly Timestamp: number;
}

/** Whether something stored or downloaded is a catalogue at all. */
export function isCatalogue(value: unknown): value is FirmwareCatalogue {
  const { QuarvDevice, EspModule } = (value ?? {}) as Partial<FirmwareCatalogue>;
  return Array.isArray(QuarvDevice) && typeof EspModule === 'object' && EspModule !== null;
}

/** The newer of both for every device and module; at equal versions the overlay's. */
export function mergeCatalogues(base: FirmwareCatalogue, overlay: FirmwareCatalogue): FirmwareCatalogue {
  const devices = [...base.QuarvDevice];
  for (const received of overlay.QuarvDevice) {
    const entry = { ...received, ProductID: received.ProductID ?? [], MxbDeviceType: received.MxbDeviceType ?? [] };
    const at = devices.findIndex((other) => isSameKind(other, entry));
    if (at < 0) devices.push(entry);
    else devices[at] = newerDevice(devices[at]!, entry);
  }
  return {
    ...base,
    QuarvDevice: devices,
    EspModule: newerModule(base.EspModule, overlay.EspModule),
    Timestamp: Math.max(base.Timestamp ?? 0, overlay.Timestamp ?? 0),
  };
}

const haveCommon = (some: readonly number[], others: readonly number[]): boolean =>
  some.some((id) => others.includes(id));

const isSameKind = (one: DeviceFirmware, other: DeviceFirmware): boolean =>
  one.DeviceClass === other.DeviceClass &&
  (haveCommon(one.ProductID, other.ProductID) || haveCommon(one.MxbDeviceType, other.MxbDeviceType));

function newerDevice(base: DeviceFirmware, overlay: DeviceFirmware): DeviceFirmware {
  const [newer, older] = overlay.Version >= base.Version ? [overlay, base] : [base, overlay];
  const all = (some: readonly number[], others: readonly number[]) => [...new Set([...some, ...others])];
  return {
    ...newer,
    ProductID: all(newer.ProductID, older.ProductID),
    MxbDeviceType: all(newer.MxbDeviceType, older.MxbDeviceType),
  };
}

/** Goes down to the entries that carry a version; what only one side has stays. */
function newerModule<T extends object>(base: T, overlay: T | undefined): T {
  if (!overlay) return base;
  if ('Version' in base && 'Version' in overlay)
    return Number(overlay.Version) >= Number(base.Version) ? overlay : base;
  const parts = Object.entries(overlay).map(([key, part]) => {
    const own = (base as Record<string, object | undefined>)[key];
    return [key, own ? newerModule(own, part) : part];
  });
  return { ...base, ...Object.fromEntries(parts) };
}
