/** The inputs with which the walk through all screens opens these, by their names; the others open with their defaults. */
export const samples = {
  'vt-controller-interval-modal': { interval: { Start: 480, End: 720, ModeAndData: [848, 50] } },
};
