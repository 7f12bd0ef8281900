import {
  DEFINE_SOURCES_USERDEFINED_STARTADDRESS,
  type LogbookMeasurementValue,
  type LogbookSourceDetails,
} from '@core/model/logbook-records';
import { SensorType } from '@core/model/sensor-type';

const MINUTE = 60;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

type Content = Partial<LogbookMeasurementValue>;

/** What a source gets by itself: each so many seconds an entry, from so many seconds after midnight (UTC) on. */
interface Series {
  readonly every: number;
  readonly at?: number;
  entry(time: number): Content;
}

const sensor = (Details: SensorType, nominal: number, inOtherUnit?: (value: number) => number): Series => ({
  every: 15 * MINUTE,
  entry: (time) => {
    const Value1 = nominal + Math.round(8 * Math.sin((2 * Math.PI * time) / DAY));
    return { Details, Value1, ...(inOtherUnit && { Value2: Math.round(inOtherUnit(Value1)) }) };
  },
});
const pump = (every: number, tenths: number, at = 0): Series => ({
  every,
  at,
  entry: () => ({ Value1: tenths, Value2: tenths, Value3: 10 * MINUTE }),
});
const analyser = (Details: SensorType, every: number, Value1: number): Series => ({
  every,
  at: 10 * HOUR,
  entry: () => ({ Details, Value1 }),
});
const blob = (content: object) => JSON.stringify({ blob: content });
const entered = (days: number, entry: Content): Series => ({ every: days * DAY, at: 17 * HOUR, entry: () => entry });

const { TEMP, PH, REDOX, KH, CALCIUM, MAGNESIUM, POTASSIUM, SODIUM, NITRATE } = SensorType;

const SERIES: Record<number, Series> = {
  101: sensor(TEMP, 260, (value) => value * 1.8 + 320),
  102: sensor(PH, 820),
  103: sensor(REDOX, 400),
  32480: pump(HOUR, 50),
  32481: pump(DAY, 20, 8 * HOUR),
  32643: analyser(KH, DAY / 4, 75),
  32644: analyser(CALCIUM, DAY, 420),
  32645: analyser(MAGNESIUM, DAY, 1300),
  32646: analyser(POTASSIUM, DAY, 400),
  32647: analyser(SODIUM, DAY, 10500),
  32648: analyser(NITRATE, DAY, 5),
  32768: entered(7, { Value1: 780 }),
  32769: entered(30, { Comment: blob({ Comment: 'No algae', Title: 'All is well', State: 1, DurationInMinutes: 30 }) }),
  32770: entered(14, { Comment: blob({ Comment: '', Title: '40 litres', State: 0, DurationInMinutes: 45 }) }),
  32771: entered(1, { Value1: 1 }),
};
/** Readings of these can come more often. */
const SENSORS = [101, 102, 103];

const source = (SourceID: number, values: Partial<LogbookSourceDetails> = {}): LogbookSourceDetails => ({
  SourceID,
  SensorType: SourceID >= 32480 && SourceID < 32512 ? 21 : 20,
  SensorIndex: 0,
  SourceName: '',
  Comment: '',
  Unit1: '',
  Unit2: '',
  Unit3: '',
  Precision1: 2,
  Precision2: 2,
  Precision3: 2,
  ...values,
});

const category = (extended: object) =>
  blob({ Comment: '', ValueCount: 1, Icon: '', NextReminderTimestamp: -1, Repeat: 0, RepeatUnit: 'days', ...extended });

function sources(): LogbookSourceDetails[] {
  const tomorrow = new Date();
  tomorrow.setHours(24 + 15, 0, 0, 0);
  const reminder = { NextReminderTimestamp: tomorrow.getTime() / 1000, Repeat: 7 };
  return [
    ...Object.keys(SERIES)
      .map(Number)
      .filter(isDevices)
      .map((id) => source(id)),
    source(32768, {
      SensorType: 1,
      SourceName: 'Alkalinity',
      Unit1: 'dKH',
      Comment: category({ Color: '#00aba9', ...reminder }),
    }),
    source(32769, { SensorType: 0, SourceName: 'Diary', Comment: category({ Color: '#d8c100' }) }),
    source(32770, { SensorType: 2, SourceName: 'Water change', Comment: category({ Color: '#825a2c' }) }),
    source(32771, { SensorType: 1, SourceName: 'Never shown', SensorIndex: 255 }),
  ];
}

const isDevices = (id: number): boolean => id < DEFINE_SOURCES_USERDEFINED_STARTADDRESS;

/** What is asked for entries. */
export interface Enquiry {
  sourceIDs?: readonly number[];
  timestamp_From?: number;
  timestamp_To?: number;
  lastModified?: number;
  missingPeriods?: readonly { From: number; To: number }[];
}

/** The logbook of one device: a year of entries, computed when they are asked for, and beside it what was changed. */
export class Logbook {
  /** Seconds from one reading of a sensor to the next. */
  sampleEvery = 15 * MINUTE;
  private sources = sources();
  private readonly changes = new Map<number, LogbookMeasurementValue>();
  private nextSource = DEFINE_SOURCES_USERDEFINED_STARTADDRESS + 4;

  getSources(ofUser: boolean, ofDevice: boolean): LogbookSourceDetails[] {
    return this.sources.filter(({ SourceID }) => (isDevices(SourceID) ? ofDevice : ofUser));
  }

  /** New ones get their ids. */
  setSources(changed: readonly LogbookSourceDetails[]): LogbookSourceDetails[] {
    const stored = changed.map((one) => (one.SourceID < 0 ? { ...one, SourceID: this.nextSource++ } : one));
    const isKnown = (id: number) => this.sources.some(({ SourceID }) => SourceID === id);
    const added = stored.filter(({ SourceID }) => !isKnown(SourceID));
    this.sources = this.sources.map((one) => stored.find(({ SourceID }) => SourceID === one.SourceID) ?? one);
    this.sources.push(...added);
    return stored;
  }

  rename(names: Record<number, string>): void {
    this.sources = this.sources.map((one) => ({ ...one, SourceName: names[one.SourceID] ?? one.SourceName }));
  }

  removeSources(removed: readonly LogbookSourceDetails[]): void {
    this.sources = this.sources.filter((one) => !removed.some(({ SourceID }) => SourceID === one.SourceID));
  }

  set(values: readonly LogbookMeasurementValue[]): void {
    for (const value of values) {
      const ID = value.ID ?? this.changes.size + 1;
      this.changes.set(ID, { ...value, ID });
    }
  }

  get(enquiry: Enquiry): LogbookMeasurementValue[] {
    const { sourceIDs = [], timestamp_From: from = 0, timestamp_To: to = 0, lastModified = 0 } = enquiry;
    const isWithin = (time: number, from: number, to: number) => time >= from && time <= to;
    const isMissing = (time: number) => enquiry.missingPeriods?.some(({ From, To }) => isWithin(time, From, To));
    const isAsked = (time: number) => (!from && !to) || isWithin(time, from, to);
    return sourceIDs
      .filter((id) => this.sources.some(({ SourceID }) => SourceID === id))
      .flatMap((id) => this.entriesOf(id))
      .filter(
        (entry) => isMissing(entry.Timestamp) || (isAsked(entry.Timestamp) && entry.LastModified! >= lastModified),
      );
  }

  private entriesOf(source: number): LogbookMeasurementValue[] {
    const changed = [...this.changes.values()].filter(({ SourceID }) => SourceID === source);
    return [...this.computed(source).filter(({ ID }) => !this.changes.has(ID!)), ...changed];
  }

  /** An entry reaches the cloud after a minute. */
  private computed(SourceID: number): LogbookMeasurementValue[] {
    const series = SERIES[SourceID];
    if (!series) return [];
    const every = SENSORS.includes(SourceID) ? this.sampleEvery : series.every;
    const { at = 0 } = series;
    const now = Math.floor(Date.now() / 1000) - MINUTE;
    const entries: LogbookMeasurementValue[] = [];
    for (let time = Math.ceil((now - 365 * DAY - at) / every) * every + at; time <= now; time += every)
      entries.push({
        ID: SourceID * 1e8 + time / MINUTE,
        SourceID,
        Timestamp: time,
        Value4: 0,
        Comment: '',
        LastModified: time + MINUTE,
        ...series.entry(time),
      });
    return entries;
  }
}
