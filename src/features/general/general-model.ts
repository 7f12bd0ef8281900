/** What a device tells of itself. Null stands for what it doesn't have or hasn't told. */
export interface GeneralParas {
  /** Times 100. */
  firmwareVersion: number | null;
  /** That of the Wi-Fi module. */
  wifiFirmwareVersion: number | null;
  /** The device's clock: only the time of day in it counts, and the day. */
  time_ISO8601: string | null;
  date_ISO8601: string | null;
}

export const EMPTY_GENERAL: GeneralParas = {
  firmwareVersion: null,
  wifiFirmwareVersion: null,
  time_ISO8601: null,
  date_ISO8601: null,
};
