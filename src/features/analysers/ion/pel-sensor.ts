/** One of the sensors that the analyser has had. They wear out, and each new one is activated by its serial number. */
export interface IonWardenPELSensorData {
  readonly Serialnumber: number;
  /** Days since 2000-01-01; 0 where nobody knows. */
  readonly InstallationDate: number;
  readonly Checksum: number;
}

/** How many the analyser remembers. The first one is in use. */
export const IONW_PELSENSORDATACOUNT = 4;

/** As a sensor is stored that was activated without its serial number. */
export const NO_SERIALNUMBER = 1;

export const NO_PEL_SENSOR: IonWardenPELSensorData = { Serialnumber: 0, InstallationDate: 0, Checksum: 0 };

const calcPelSensorDataChecksum = ({ Serialnumber, InstallationDate }: IonWardenPELSensorData): number =>
  ~(Serialnumber + InstallationDate - 17) & 255;

/** False for a place that was never used, and for one that is damaged. */
export const isDataValid = (sensor: IonWardenPELSensorData): boolean =>
  sensor.Serialnumber !== 0 && sensor.Checksum === calcPelSensorDataChecksum(sensor);

/** Without it the analyser can't measure. */
export const sensorInUse = ([first]: readonly IonWardenPELSensorData[]): IonWardenPELSensorData | undefined =>
  first && isDataValid(first) ? first : undefined;

export function serialNumberText({ Serialnumber }: IonWardenPELSensorData = NO_PEL_SENSOR): string {
  if (!Serialnumber) return '---';
  return Serialnumber === NO_SERIALNUMBER ? 'S/N?' : `${Serialnumber}`;
}

/** What to tell people before they activate a sensor; nothing of a new one. Those without a number can't be told apart. */
export function objectionTo(
  serialNumber: number,
  sensors: readonly IonWardenPELSensorData[],
): 'MESSAGE_CURRENTLY_ACTIVE' | 'MESSAGE_WAS_ACTIVE' | undefined {
  if (serialNumber !== NO_SERIALNUMBER && sensorInUse(sensors)?.Serialnumber === serialNumber)
    return 'MESSAGE_CURRENTLY_ACTIVE';
  const isKnown = sensors.some((sensor) => isDataValid(sensor) && sensor.Serialnumber === serialNumber);
  return isKnown ? 'MESSAGE_WAS_ACTIVE' : undefined;
}
