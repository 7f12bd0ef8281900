import { MAINTENANCES } from './maintenance-codes';
import type { MaintenancePara } from './maintenance-model';

/** The inputs with which the walk through all screens opens these, by their names; the others open with their defaults. */
export const samples = {
  'maintenance-advanced': {
    group: 'lightbar',
    maintenance: {
      ...MAINTENANCES.empty,
      lightUsed0: true,
      light0: 30,
      lightUsed1: false,
      light1: 0,
      busLightUsed7: false,
      busLight7: 0,
    } satisfies MaintenancePara,
  },
};
