const range = { TouchMin: 104, TouchMax: 160, steps: 255 };

/** The inputs with which the walk through all screens opens these, by their names; the others open with their defaults. */
export const samples = {
  'medrix-touch-sensor-range-modal': {
    data: [
      {
        ...range,
        resourceIndex: 0,
        name: 'Temperature 1',
        unit: { text: '°C', decimals: 2, factor: 40 / 255, whole: true },
      },
    ],
  },
};
