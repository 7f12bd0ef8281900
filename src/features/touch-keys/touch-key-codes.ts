import type { Resource } from '@app/feature/bound-rows';
import type { Table } from '@app/feature/device-resources';

export const CTOUCH_SENSORCOUNT = 6;

/** A key that feels the finger. */
export interface TouchKey extends Resource {
  /** What it measures now, which falls while it is touched. */
  readonly value: number | null;
  /** What its calibration has found. */
  readonly calibration: number | null;
}

/** By which calibration a device judges its keys. */
export interface CalibrationMode extends Resource {
  /** By the one made on this device, and not by the standard one. */
  readonly isOwn: boolean | null;
}

const byKey = (index: number): number => index;

export const TOUCH_KEYS: Table<TouchKey> = {
  empty: { resourceIndex: 0, value: null, calibration: null },
  count: () => CTOUCH_SENSORCOUNT,
  rows: [
    { code: 'CTOUCH_ACTVALUE1', at: byKey, overview: true, live: true, field: 'value' },
    { code: 'CTOUCH_CALI1', at: byKey, overview: true, live: { every: 2000 }, field: 'calibration' },
  ],
};

export const CALIBRATION_MODE: Table<CalibrationMode> = {
  empty: { resourceIndex: 0, isOwn: null },
  rows: [{ code: 'CTOUCH_CALIISVALID', overview: true, live: { isSettable: true }, field: 'isOwn', as: 'flag' }],
};
