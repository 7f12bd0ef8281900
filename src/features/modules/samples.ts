/** The inputs with which the walk through all screens opens these, by their names; the others open with their defaults. */
export const samples = {
  'page-modules-config-modal': { module: { resourceIndex: 1, Class: 2, Version: 100, Identifier: 20 } },
};
