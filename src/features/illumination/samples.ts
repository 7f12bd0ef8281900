/** The inputs with which the walk through all screens opens these, by their names; the others open with their defaults. */
export const samples = {
  'lightsource-spectrum-modal': {
    lightSource: {
      ID: 19,
      name: 'Sample',
      ColorCode: 5,
      spectrum: [0, 4, 90, 25, 60, 100, 80, 40, 12, 0].map((y, i) => ({ x: 400 + 35 * i, y: y / 100 })),
    },
  },
};
