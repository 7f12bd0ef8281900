/** The inputs with which the walk through all screens opens these, by their names; the others open with their defaults. */
export const samples = {
  'sensor-change-meas-range-modal': { currentType: 2, types: [2, 3] },
  'sensor-temp-calibration-modal': { ADC1: 677, ADC2: 319 },
};
