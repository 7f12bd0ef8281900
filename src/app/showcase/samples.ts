/** The inputs with which the walk through all screens opens these, by their names; the others open with their defaults. */
export const samples = { 'showcase-charts': { tab: 'Charts' }, 'showcase-widgets': { tab: 'Widgets' } };
