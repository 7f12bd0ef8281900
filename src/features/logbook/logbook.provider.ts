import { inject, Injectable } from '@angular/core';
import { CloudClient, CloudError, ApiResult } from '@app/cloud/cloud-client';
import { type ListedResource, type ResourceKindName, ResourceLists } from '@app/feature/resource-lists';
import { DEVICE } from '@app/services/current-device';
import { LogbookStorage } from '@app/services/logbook-storage';
import { getParamsForRequest } from '@app/services/stored-readings';
import { keepsMeasurements } from '@core/model/device-abilities';
import { DeviceTime } from '@core/model/device-time';
import { NO_READINGS, type Period, type Readings } from '@core/model/logbook-readings';
import { DEFINE_SOURCES_USERDEFINED_STARTADDRESS, type LogbookSourceDetails } from '@core/model/logbook-records';
import { concat, defer, firstValueFrom, map, type Observable, of, switchMap } from 'rxjs';
import { DOSING_PUMP, SENSOR } from './category-types';
import { categoryOf, type LogbookCategory, type LogbookEvent, storedCategory } from './logbook-model';

/** What the device measures or does, and which type of category that is. */
const KINDS: readonly (readonly [ResourceKindName, number])[] = [
  ['sensors', SENSOR],
  ['khWarden', SENSOR],
  ['ionWarden', SENSOR],
  ['dosingPumps', DOSING_PUMP],
];
const ATTEMPTS = 6;
/** As the cloud says that there are no entries. */
const NO_DATA = 901;
/** Marks a source that is never shown. */
const HIDDEN = 255;

/** What the device records itself. */
export interface DeviceSources {
  readonly categories: readonly LogbookCategory[];
  /** Without an answer of the device whole kinds are missing, but not gone. */
  readonly isWhole: boolean;
}

/** The logbook that the cloud keeps for the connected device. Provided by each page or tile that shows it. */
@Injectable()
export class LogbookProvider {
  private readonly device = inject(DEVICE);
  private readonly client = inject(CloudClient);
  private readonly storage = inject(LogbookStorage);
  private readonly lists = inject(ResourceLists);

  /** The device has sources of its own, whose entries the cloud records. */
  readonly supportSensorCharts = keepsMeasurements(this.device);

  /** Seconds that the tank's clock is ahead of UTC. */
  get utcOffset(): number {
    return this.device.utcOffsetInSeconds;
  }

  private get myQuarvID(): number {
    return this.device.myQuarvID;
  }

  /** What the user has made. */
  async getCategories(): Promise<readonly LogbookCategory[]> {
    return (await this.getSources(true)).map((source) => categoryOf(source, this.utcOffset));
  }

  /**
   * Sensors, analysers and dosing pumps, named by the device, or only those of one kind, or the one with this index. A slow device
   * may need minutes for all names.
   */
  async getSensorCategories(only?: ResourceKindName, index?: number): Promise<DeviceSources> {
    if (!this.supportSensorCharts) return { categories: [], isWhole: true };
    const kinds = KINDS.filter(([name]) => !only || name === only);
    const list = ([name]: (typeof KINDS)[number]) =>
      firstValueFrom(this.lists.of(this.device, name, index)).catch(() => undefined);
    const [sources, ...lists] = await Promise.all([this.getSources(false), ...kinds.map(list)]);
    const categories = lists.flatMap((list = [], kind) =>
      list.flatMap((one) => {
        const source = sources.find(({ SourceID }) => SourceID === one.measured?.source);
        return source ? [this.named(source, one, kinds[kind]![1])] : [];
      }),
    );
    return { categories, isWhole: !lists.includes(undefined) };
  }

  /** Gives the categories as the cloud has them then, new ones with their ids. */
  async setCategories(changed: readonly LogbookCategory[]): Promise<readonly LogbookCategory[]> {
    const sourcedetails = changed.map((category) => storedCategory(category, this.utcOffset));
    const { data = [] } = await this.client.send('setSourcedetails', { myQuarvID: this.myQuarvID, sourcedetails });
    return sourcedetails.map((category, i) => {
      const SourceID = data[i]?.SourceID ?? -1;
      if (SourceID < 0) throw new CloudError('setSourcedetails', ApiResult.ERROR);
      return { ...category, SourceID };
    });
  }

  async removeCategories(sourcedetails: readonly LogbookCategory[]): Promise<void> {
    await this.client.send('removeSourcedetails', { myQuarvID: this.myQuarvID, sourcedetails });
  }

  /** Writes entries in their stored form. The cloud gives new ones their ids, but doesn't tell them. */
  async setMeasurementValues(events: readonly LogbookEvent[]): Promise<void> {
    const measurementValues = events.map((event) => ({ ...event, ID: event.ID < 0 ? null : event.ID }));
    await this.client.send('setMeasurementValues', { myQuarvID: this.myQuarvID, measurementValues });
  }

  /** Under which ids the cloud has kept new entries that were sent to it; those that it never got have none. */
  async idsOf(sent: readonly LogbookEvent[]): Promise<ReadonlyMap<number, number>> {
    const ids = new Map<number, number>();
    const since = sent.reduce((first, { LastModified = 0 }) => Math.min(first, LastModified), Infinity);
    for (const source of new Set(sent.map(({ SourceID }) => SourceID))) {
      const found = await this.ask(source, { from: 0, to: 0 }, since, []);
      const places = [...found.ID.keys()];
      for (const { ID, Timestamp, LastModified, Comment } of sent.filter(({ SourceID }) => SourceID === source)) {
        const place = places.findIndex(
          (at) =>
            found.Timestamp[at] === Timestamp &&
            found.LastModified[at] === LastModified &&
            found.others.get(found.ID[at]!)?.Comment === Comment,
        );
        if (place >= 0) ids.set(ID, found.ID[places.splice(place, 1)[0]!]!);
      }
    }
    return ids;
  }

  /**
   * The entries of sources on whole days: at first what is known, then what the cloud has, which is the same object where that has
   * nothing new. Fails when one can't be read.
   */
  readings(sources: readonly number[], wanted: Period): Observable<ReadonlyMap<number, Readings>> {
    const period = DeviceTime.days(wanted, this.utcOffset);
    const known = () => Promise.all(sources.map((source) => this.storage.getData(this.stored(source), period)));
    return defer(known).pipe(
      switchMap((known) => {
        const updated = () => Promise.all(sources.map((source, i) => this.update(source, period, known[i]!)));
        return concat(of(known), defer(updated));
      }),
      map((readings) => new Map(sources.map((source, i) => [source, readings[i]!]))),
    );
  }

  private async update(source: number, period: Period, known: Readings): Promise<Readings> {
    const requested = Math.floor(Date.now() / 1000);
    const { LastModified, MissingPeriods } = getParamsForRequest(known, period, this.utcOffset);
    // An entry of the user may have been moved to another time: it is no longer in the period, but changed.
    const mayMove = source >= DEFINE_SOURCES_USERDEFINED_STARTADDRESS && LastModified > 0;
    const answer = await this.ask(source, mayMove ? { from: 0, to: 0 } : period, LastModified + 1, MissingPeriods);
    const isNew = answer.ID.length > 0;
    const updated = await this.storage.updateData(this.stored(source), period, answer, requested);
    return isNew ? updated : known;
  }

  private async ask(
    source: number,
    { from, to }: Period,
    lastModified: number,
    missingPeriods: readonly { readonly From: number; readonly To: number }[],
  ): Promise<Readings> {
    const parameters = {
      myQuarvID: this.myQuarvID,
      timestamp_From: from,
      timestamp_To: to,
      sourceIDs: [source],
      lastModified,
      missingPeriods,
    };
    try {
      const ask = () => this.client.send('getMeasurementValuesLogbook', parameters);
      return (await persistently(ask)).data ?? NO_READINGS;
    } catch (error) {
      if (error instanceof CloudError && error.status === NO_DATA) return NO_READINGS;
      throw error;
    }
  }

  private async getSources(includeLogbookCategories: boolean): Promise<readonly LogbookSourceDetails[]> {
    const parameters = {
      myQuarvID: this.myQuarvID,
      includeLogbookCategories,
      includeSensorCategories: !includeLogbookCategories,
    };
    const { data = [] } = await persistently(() => this.client.send('getSourcedetails', parameters));
    return data.filter((source) => source && source.SensorIndex !== HIDDEN);
  }

  private named(source: LogbookSourceDetails, { name, description, measured }: ListedResource, SensorType: number) {
    const { units, decimals, shownUnit, shownDecimals, color } = measured!;
    const category = categoryOf(source, this.utcOffset);
    return {
      ...category,
      SourceName: description || name,
      SensorType,
      Unit1: units[0] ?? '',
      Unit2: units[1] ?? '',
      Unit3: units[2] ?? '',
      Precision1: decimals[0] ?? 0,
      Precision2: decimals[1] ?? 0,
      Precision3: decimals[2] ?? 0,
      extendedPara: {
        ...category.extendedPara,
        DefaultUnit: shownUnit,
        Color: color,
        PrecisionForView: shownDecimals,
      },
    };
  }

  private stored(source: number) {
    return { cloudId: this.myQuarvID, utcOffset: this.utcOffset, source };
  }
}

/** Asks again at once when there was no answer. */
async function persistently<T>(ask: () => Promise<T>): Promise<T> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await ask();
    } catch (error) {
      const isUnanswered = error instanceof CloudError && error.status === ApiResult.ERROR;
      if (!isUnanswered || attempt === ATTEMPTS) throw error;
    }
  }
}
