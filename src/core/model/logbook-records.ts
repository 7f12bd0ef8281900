// The names are those that the cloud reads and writes. Times are seconds since 1970.

export enum RecordState {
  Pristine = 1,
  Modified = 2,
  Removed = 4,
}

/** One entry of the logbook. */
export interface LogbookMeasurementValue {
  /** Null for one that the cloud doesn't have yet. */
  readonly ID: number | null;
  readonly SourceID: number;
  /** Of a sensor's reading the type of the sensor. */
  readonly Details?: number;
  readonly Timestamp: number;
  /** Each multiplied by 10 to the power of the source's precision; absent where there is none. */
  readonly Value1?: number;
  readonly Value2?: number;
  readonly Value3?: number;
  readonly Value4?: number;
  /** JSON, in which the app keeps what it adds as "blob". */
  readonly Comment?: string;
  readonly LastModified?: number;
  readonly Status?: RecordState;
}

/** What entries belong to: a sensor, a dosing pump, or a category that the user has made. */
export interface LogbookSourceDetails {
  readonly SourceID: number;
  /** One of the `LogbookCategoryTypes`. */
  readonly SensorType: number;
  readonly SensorIndex: number;
  readonly SourceName: string;
  /** As that of an entry. */
  readonly Comment: string;
  readonly Unit1: string;
  readonly Unit2: string;
  readonly Unit3: string;
  readonly Precision1: number;
  readonly Precision2: number;
  readonly Precision3: number;
}

/** The ids of what the device records itself, where they are fixed. Of several things the first one's: the others follow it. */
export const MeasurementSourceId = { TEMP_DODEV: 0, DOSINGPUMP1: 32480, KH_WARDEN: 32643, IONWARDEN1: 32644 } as const;

/** The user's own sources have ids from here on. */
export const DEFINE_SOURCES_USERDEFINED_STARTADDRESS = 32768;
