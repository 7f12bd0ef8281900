import type { Unit } from '@app/forms';
import { CONTAINER, type DosingPumpPara } from './dosing-pump-model';

/** In which people read what a container holds. */
export const containerUnit = ({ ContainerType }: DosingPumpPara): Unit =>
  ContainerType === CONTAINER.LARGE
    ? { text: 'DOSAGE.UNIT.L', factor: 0.001, decimals: 1 }
    : { text: 'DOSAGE.UNIT.ML' };
