/** What a sensor measures. Sensors of a controller have the types below 12; the others belong to the analysers. */
export enum SensorType {
  NONE = 0,
  TEMP = 1,
  PH = 2,
  REDOX = 3,
  CONDUCTANCE_F = 4,
  CONDUCTANCE_S = 5,
  FREE = 6,
  HUMIDITY = 7,
  AIRTEMP = 8,
  OXYGEN = 9,
  VOLTAGE = 10,
  CONDUCTANCE_B = 11,
  KH = 100,
  CALCIUM = 101,
  MAGNESIUM = 102,
  POTASSIUM = 103,
  SODIUM = 104,
  NITRATE = 105,
}

/** Under this index a device addresses the pH electrode of its carbonate-hardness analyser, which is none of its sensors. */
export const KHW_PSEUDOSENSORINDEX = 128;
