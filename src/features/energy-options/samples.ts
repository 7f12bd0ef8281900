/** The inputs with which the walk through all screens opens these, by their names; the others open with their defaults. */
export const samples = {
  'power-balancing-modal': { options: { factor0: 100, factor1: 80, factor2: 100 } },
};
