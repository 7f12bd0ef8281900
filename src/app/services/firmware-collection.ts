import { DestroyRef, Injectable, computed, inject } from '@angular/core';
import { CONSTANTS } from '@core/model/constants';
import { ESPChipModel } from '@core/model/wifi-module';
import { Http } from '@platform/http';
import { BUILTIN_FIRMWARE_COLLECTION } from './builtin-firmware';
import { mergeCatalogues, soundCatalogue, type FirmwareCatalogue, type FirmwareEntry } from './firmware-catalogue';
import { SettingsProvider } from './settings';

const MINUTE = 60_000;
const VALID_FOR = 60 * MINUTE;
const DAY = 24 * 60 * MINUTE;

/** The firmware catalogue in use, and its daily renewal from the cloud service. */
@Injectable({ providedIn: 'root' })
export class FirmwareCollection {
  private readonly settings = inject(SettingsProvider);
  private readonly http = inject(Http);
  private next?: ReturnType<typeof setTimeout>;

  /** What the app brings along, with the last download merged over it. */
  readonly catalogue = computed(() => {
    const downloaded = soundCatalogue(this.settings.allSettings().QuarvFirmwareCollection);
    return downloaded ? mergeCatalogues(BUILTIN_FIRMWARE_COLLECTION, downloaded) : BUILTIN_FIRMWARE_COLLECTION;
  });

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.next));
  }

  /** The newest firmware of a product; 0 when the catalogue has none. */
  latestVersion(productId: number): number {
    return this.catalogue().QuarvDevice.find((entry) => entry.ProductID.includes(productId))?.Version ?? 0;
  }

  /** The newest firmware of a Wi-Fi module with this chip. */
  ofModule(chip: ESPChipModel): FirmwareEntry {
    return this.catalogue().EspModule.Firmware[chip === ESPChipModel.CHIP_ESP32 ? 'ESP32' : 'ESP8266'];
  }

  /**
   * Downloads the catalogue if the last one is an hour old, or in any case, and keeps renewing it from then on. Fails
   * when the download does; the catalogue in use stays and the next try follows in an hour.
   */
  async renew(force = false): Promise<void> {
    const { QuarvFirmwareCollectionDownloadTimestamp: last } = this.settings.allSettings();
    const age = Date.now() - last * 1000;
    // A time in the future was written before the clock was set back.
    if (!force && age >= 0 && age < VALID_FOR) return this.renewIn(VALID_FOR - age);
    this.renewIn(VALID_FOR);
    const downloaded = await this.download();
    this.renewIn(DAY);
    await this.settings.saveAll({
      QuarvFirmwareCollection: downloaded,
      QuarvFirmwareCollectionDownloadTimestamp: Math.floor(Date.now() / 1000),
    });
  }

  private async download(): Promise<FirmwareCatalogue> {
    const reply = await this.http.send({ url: `${CONSTANTS.QUARV_FIRMWARE_COLLECTION_URL}?v=${Date.now()}` });
    if (!reply.ok) throw new Error(`${reply.status}: ${reply.statusText}`);
    const catalogue = soundCatalogue(await reply.json());
    if (!catalogue) throw new Error('Received JSON has wrong type');
    return catalogue;
  }

  private renewIn(milliseconds: number): void {
    clearTimeout(this.next);
    this.next = setTimeout(() => this.renew().catch(() => undefined), milliseconds);
  }
}
