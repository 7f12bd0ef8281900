import { CONSTANTS } from '@core/model/constants';
import {
  joined,
  NO_READINGS,
  type Period,
  placeOf,
  type Readings,
  readingsWithin,
  withChanges,
} from '@core/model/logbook-readings';
import type { Records } from '@platform/records';

const DAY = 86_400;
/** Of a phone whose clock is ahead no change is missed. */
const MARGIN = 3600;

/** A source of the logbook of a device, which has its clock so many seconds ahead of UTC. */
export interface StoredSource {
  readonly cloudId: number;
  readonly utcOffset: number;
  readonly source: number;
}

/** What the cloud is asked for, beside what is known. */
export interface LogbookRequestParams {
  /** Entries of the other days count when they have changed since. */
  readonly LastModified: number;
  /** Days of which nothing is known. */
  readonly MissingPeriods: readonly { readonly From: number; readonly To: number }[];
}

/**
 * Keeps the entries of logbooks that the cloud has sent, so that it is asked for what has changed only. Each source has a record
 * for each month: one for all would take a second to store.
 */
export class StoredReadings {
  /** The last change of each source: the next one waits for it, so that none loses what another has added. */
  private readonly turns = new Map<string, Promise<unknown>>();

  constructor(private readonly store: Records) {}

  /** What is known of whole days. */
  async getData(source: StoredSource, period: Period): Promise<Readings> {
    await this.turns.get(keyOf(source));
    return readingsWithin(await this.load(source, period), period);
  }

  /** Takes what the cloud has answered to a request of the given time, in seconds, and returns all that is known then. */
  updateData(source: StoredSource, period: Period, answer: Readings, requested: number): Promise<Readings> {
    const key = keyOf(source);
    const update = async () => {
      const known = await this.load(source, period);
      const { ID, ...rest } = readingsWithin(withChanges(known, answer), period);
      const upToDate = { ...rest, ID, LastModified: new Float64Array(ID.length).fill(requested - MARGIN) };
      const before = readingsWithin(known, { from: 0, to: period.from - 1 });
      const after = readingsWithin(known, { from: period.to + 1, to: Infinity });
      // Those of `known` may have changed since.
      const all = joined([before, upToDate, after], new Map(upToDate.others));
      const records = monthsOf(period).map((month) => [`${key}${month.name}`, readingsWithin(all, month)]);
      // Without room for them the entries are fetched anew the next time.
      await this.store.setAll(Object.fromEntries(records)).catch(warn);
      return upToDate;
    };
    const turn = (this.turns.get(key) ?? Promise.resolve()).then(update);
    this.turns.set(
      key,
      turn.catch(() => undefined),
    );
    return turn;
  }

  /** Forgets all that a device has measured. */
  async remove(cloudId: number): Promise<void> {
    const key = deviceKey(cloudId);
    await this.store.removeAll(key, `${key}~`).catch(warn);
  }

  private async load(source: StoredSource, period: Period): Promise<Readings> {
    const key = keyOf(source);
    const months = monthsOf(period);
    const names = [months[0]!, months.at(-1)!].map(({ name }) => `${key}${name}`) as [string, string];
    const parts = await this.store.getAll<Readings>(...names).catch(warn);
    return parts?.length ? joined(parts) : NO_READINGS;
  }
}

/** What has to be asked for, of whole days by the device's clock, when these entries are known. */
export function getParamsForRequest(
  { Timestamp, LastModified }: Readings,
  { from, to }: Period,
  utcOffset: number,
): LogbookRequestParams {
  const MissingPeriods: { From: number; To: number }[] = [];
  let next = from;
  for (let place = 0; place < Timestamp.length; place = placeOf(Timestamp, next)) {
    const day = Math.floor((Timestamp[place]! + utcOffset) / DAY) * DAY - utcOffset;
    if (day > next) MissingPeriods.push({ From: next, To: day - 1 });
    next = day + DAY;
  }
  if (next < to) MissingPeriods.push({ From: next, To: to });
  return {
    LastModified: LastModified.length ? LastModified.reduce((one, other) => Math.min(one, other)) : 0,
    MissingPeriods,
  };
}

const deviceKey = (cloudId: number) => `${CONSTANTS.STORAGE_MYQUARV_MEASUREMENT_VALUES_KEY}${cloudId}/`;

/** In summer time days begin at another hour, and what is known of them doesn't fit those of winter time. */
const keyOf = ({ cloudId, utcOffset, source }: StoredSource) => `${deviceKey(cloudId)}${utcOffset}/${source}/`;

interface Month extends Period {
  readonly name: string;
}

function monthsOf({ from, to }: Period): Month[] {
  const start = new Date(from * 1000);
  const months: Month[] = [];
  for (let month = start.getUTCMonth(); ; month++) {
    const [first, next] = [month, month + 1].map((month) => Date.UTC(start.getUTCFullYear(), month)) as [
      number,
      number,
    ];
    months.push({ name: new Date(first).toISOString().slice(0, 7), from: first / 1000, to: next / 1000 - 1 });
    if (next / 1000 > to) return months;
  }
}

export const warn = (error: unknown): undefined => void console.warn('logbook storage', error);
