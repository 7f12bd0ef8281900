import type { Unit } from '@app/forms';
import type { FlowSensorPara } from './flow-sensor-codes';

const LITRES: Unit = { text: 'FLOWSENSORS.UNIT_LPH', decimals: 0, whole: true };
/** Of the United States. */
const GALLONS: Unit = { ...LITRES, text: 'FLOWSENSORS.UNIT_GPH', factor: 1 / 3.785411784 };

/** In which people see the flows of a sensor. */
export const flowUnit = ({ unitIsGPH }: Pick<FlowSensorPara, 'unitIsGPH'>): Unit => (unitIsGPH ? GALLONS : LITRES);
