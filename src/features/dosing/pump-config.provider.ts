import type { Resource } from '@app/feature/bound-rows';
import type { CodeRow } from '@app/feature/code-row';
import type { Table } from '@app/feature/device-resources';
import { DODEV_DEFS } from '@core/model/codes/device-defs';
import { Family } from '@core/model/family';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { PRODUCT_IDS as IDS } from '@core/model/product-ids';
import type { QuarvDevice } from '@core/model/quarv-device';

/** Which numbers the pumps of a doser have, and what drives their heads. What it hasn't told is null. */
export interface MXBDodevConfigPara extends Resource {
  pumpCount: number | null;
  /** The number of the first pump, counted from 1. */
  startPumpIndex: number | null;
  zuzud3PumpHeadsUpgradePresent: boolean | null;
}

const TWO_PUMPS: unknown[] = [
  IDS.PRODUCTID_DUVEZEVAVIVEZA_STANDALONE,
  IDS.PRODUCTID_DUVEZEVAVIVEZA22_STANDALONE,
  IDS.PRODUCTID_DOSERMAXISTANDALONE_ZE,
  IDS.PRODUCTID_VUDARORUVE3DUDA_STANDALONE,
  IDS.PRODUCTID_VUDARORUVE3DUDA_STANDALONE_ZE,
];

const { STEPPERTYPE_MNB_PM35L: OWN_HEADS, STEPPERTYPE_ZUZUD3PP3: UPGRADED_HEADS } = DODEV_DEFS;

/** Of a doser with two pumps neither their number nor their heads can be changed. */
export const hasFourPumps = ({ productId }: QuarvDevice) => !TWO_PUMPS.includes(productId);
const isSince = (device: QuarvDevice, what: 'pumpCountMXBMinFirmware' | 'usedStepperTypeMXBMinFirmware') =>
  (device.firmwareVersion ?? 0) >= getValidationParas(device).mxb.Dosingpumps[what];

/** Which of the other motors it has, nobody else knows: it is written only when the user has changed it. */
export const PUMP_HEADS = {
  fields: ['zuzud3PumpHeadsUpgradePresent'],
  read: ({ data }) => ({ zuzud3PumpHeadsUpgradePresent: data === UPGRADED_HEADS }),
  write: ({ zuzud3PumpHeadsUpgradePresent }) => (zuzud3PumpHeadsUpgradePresent ? UPGRADED_HEADS : OWN_HEADS),
} satisfies Partial<CodeRow<MXBDodevConfigPara>>;

const ROWS: readonly CodeRow<MXBDodevConfigPara>[] = [
  { code: 'STARTNUMBERDOSINGPUMP', field: 'startPumpIndex', as: 'counted' },
  {
    code: 'USEDPUMPSCOUNT',
    field: 'pumpCount',
    when: (device) =>
      hasFourPumps(device) && (device.family === Family.Zuzud3 || isSince(device, 'pumpCountMXBMinFirmware')),
  },
  {
    code: 'USEDSTEPPERTYPE',
    when: (device) => hasFourPumps(device) && isSince(device, 'usedStepperTypeMXBMinFirmware'),
    ...PUMP_HEADS,
  },
];

/** The configuration of the connected doser; one that hangs on a bus has codes of its own. */
export const pumpConfigTable = (device: QuarvDevice): Table<MXBDodevConfigPara> => ({
  empty: {
    resourceIndex: 0,
    pumpCount: hasFourPumps(device) ? null : 2,
    startPumpIndex: null,
    zuzud3PumpHeadsUpgradePresent: null,
  },
  rows: ROWS,
});
