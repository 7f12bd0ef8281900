import { inject, Injectable, type Signal, signal } from '@angular/core';
import { CloudClient, CloudError, ApiResult } from '@app/cloud/cloud-client';
import { DEVICE } from '@app/services/current-device';
import { LoggingProvider } from '@app/services/logging';
import { SettingsProvider } from '@app/services/settings';
import { CONSTANTS } from '@core/model/constants';
import { getLightbarColorNameKeyFromColorCode } from '@core/model/light-colors';
import { type ApiLightsource, type Light, lightOf } from '@core/model/light-spectrum';
import { RecordStore } from '@platform/record-store';

/** The list as it was downloaded. */
interface StoredList {
  /** Seconds since 1970. */
  readonly lastUpdate: number;
  /** That of the device for which it was asked. */
  readonly firmwareVersion: number;
  readonly lightSources: readonly ApiLightsource[];
}

const KEY = CONSTANTS.STORAGE_LIGHT_SOURCES_KEY;
/** Seconds for which the stored list is good. */
const FRESH = 2 * 24 * 60 * 60;

/** The light sources that the cloud knows, with their spectra. They can take megabytes. */
@Injectable({ providedIn: 'root' })
export class LightSourceList {
  private readonly cloud = inject(CloudClient);
  private readonly store = inject(RecordStore);
  private readonly settings = inject(SettingsProvider);
  private readonly logging = inject(LoggingProvider);

  /** Never fails: without the cloud an older list has to do, or none. */
  async getLightsourcesArray(firmwareVersion = 0): Promise<readonly ApiLightsource[]> {
    const [stored] = await this.store.getAll<StoredList>(KEY, KEY).catch(() => []);
    const known = stored?.firmwareVersion === firmwareVersion ? stored : undefined;
    const now = Math.trunc(Date.now() / 1000);
    if (known && now - known.lastUpdate < FRESH) return known.lightSources;
    try {
      if (this.settings.allSettings().OfflineModeEnabled) throw new Error('OfflineModeEnabled');
      // A lost answer is asked for once more.
      const lightSources = await this.ask().catch((error) => (isLost(error) ? this.ask() : Promise.reject(error)));
      const downloaded: StoredList = { lastUpdate: now, firmwareVersion, lightSources };
      if (lightSources.length) void this.store.setAll({ [KEY]: downloaded }).catch(() => undefined);
      return lightSources;
    } catch (error) {
      this.logging.log('appEvents', `light sources: ${error}`);
      return known?.lightSources ?? [];
    }
  }

  private async ask(): Promise<readonly ApiLightsource[]> {
    const { data } = await this.cloud.send('getLightsources', {});
    if (!data) throw new Error('no data');
    return data.apiLightsources ?? [];
  }
}

const isLost = (error: unknown): boolean => error instanceof CloudError && error.status === ApiResult.ERROR;

/** In a field of a screen: the list, which is empty until it is there. Nothing waits for it. */
export function lightSources(): Signal<readonly ApiLightsource[]> {
  const list = signal<readonly ApiLightsource[]>([]);
  void inject(LightSourceList).getLightsourcesArray(inject(DEVICE).firmwareVersion).then(list.set);
  return list.asReadonly();
}

/** The key of the name of a light source's colour, or an empty text. */
export const getLightsourceShortNameKey = (sources: readonly ApiLightsource[], id: number): string =>
  getLightbarColorNameKeyFromColorCode(sources.find(({ ID }) => ID === id)?.ColorCode ?? -1);

const lights = new WeakMap<ApiLightsource, Light>();

/** Prepared once for each light source. */
export function lightOfSource(source: ApiLightsource): Light {
  const light = lights.get(source) ?? lightOf(source.spectrum);
  lights.set(source, light);
  return light;
}
