/** The inputs with which the walk through all screens opens these, by their names; the others open with their defaults. */
export const samples = {
  'calibration-wizard': {
    sensorPagePara: {
      resourceIndex: 1,
      sensorType: 2,
      name: 'pH 1',
      calibrationDataValue1: 4,
      calibrationDataValue2: 7,
    },
  },
};
