import type { Resource } from '@app/feature/bound-rows';
import { type Age, DeviceResources, type Extent, type Listed, type Table } from '@app/feature/device-resources';
import { DODEV_DEFS } from '@core/model/codes/device-defs';
import { Family } from '@core/model/family';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { PRODUCT_IDS as IDS } from '@core/model/product-ids';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { Observable } from 'rxjs';

/** Which numbers the pumps of a doser have, and what drives their heads. */
export interface MXBDodevConfigPara extends Resource {
  /** The highest number that a pump can have. */
  startPumpIndexMax: number;
  pumpCount: number | null;
  /** The number of the first pump, counted from 1. */
  startPumpIndex: number | null;
  zuzud3PumpHeadsUpgradePresent: boolean;
}

const TWO_PUMPS: unknown[] = [
  IDS.PRODUCTID_DUVEZEVAVIVEZA_STANDALONE,
  IDS.PRODUCTID_DUVEZEVAVIVEZA22_STANDALONE,
  IDS.PRODUCTID_DOSERMAXISTANDALONE_ZE,
  IDS.PRODUCTID_VUDARORUVE3DUDA_STANDALONE,
  IDS.PRODUCTID_VUDARORUVE3DUDA_STANDALONE_ZE,
];

const { STEPPERTYPE_MNB_PM35L: OWN_HEADS, STEPPERTYPE_ZUZUD3PP3: UPGRADED_HEADS } = DODEV_DEFS;

const hasFourPumps = ({ productId }: QuarvDevice) => !TWO_PUMPS.includes(productId);
const isSince = (device: QuarvDevice, what: 'pumpCountMXBMinFirmware' | 'usedStepperTypeMXBMinFirmware') =>
  (device.firmwareVersion ?? 0) >= getValidationParas(device).mxb.Dosingpumps[what];

const CONFIG: Table<MXBDodevConfigPara> = {
  empty: {
    resourceIndex: 0,
    startPumpIndexMax: 16,
    pumpCount: null,
    startPumpIndex: null,
    zuzud3PumpHeadsUpgradePresent: false,
  },
  rows: [
    {
      code: 'STARTNUMBERDOSINGPUMP',
      fields: ['startPumpIndex'],
      read: ({ data = 0 }) => ({ startPumpIndex: data + 1 }),
      write: ({ startPumpIndex }) => (startPumpIndex === null ? undefined : startPumpIndex - 1),
    },
    {
      code: 'USEDPUMPSCOUNT',
      field: 'pumpCount',
      when: (device) =>
        hasFourPumps(device) && (device.family === Family.Zuzud3 || isSince(device, 'pumpCountMXBMinFirmware')),
    },
    {
      // Which of the other motors it has, nobody else knows: it is written only when the user has changed it.
      code: 'USEDSTEPPERTYPE',
      fields: ['zuzud3PumpHeadsUpgradePresent'],
      when: (device) => hasFourPumps(device) && isSince(device, 'usedStepperTypeMXBMinFirmware'),
      read: ({ data }) => ({ zuzud3PumpHeadsUpgradePresent: data === UPGRADED_HEADS }),
      write: ({ zuzud3PumpHeadsUpgradePresent }) => (zuzud3PumpHeadsUpgradePresent ? UPGRADED_HEADS : OWN_HEADS),
    },
  ],
};

/** The configuration of the connected doser. One that hangs on a bus is asked by other codes. */
class PumpConfig extends DeviceResources<MXBDodevConfigPara> {
  constructor(device: QuarvDevice) {
    super(device, CONFIG);
  }

  override read(one: Listed<MXBDodevConfigPara>, extent: Extent, age?: Age): Observable<MXBDodevConfigPara> {
    const startPumpIndexMax = getValidationParas(this.device).dosingPump.dosingPumpCount;
    // Not all tell how many they have.
    return super.read({ ...one, startPumpIndexMax, pumpCount: hasFourPumps(this.device) ? 4 : 2 }, extent, age);
  }
}

export const pumpConfigOf = (device: QuarvDevice) => new PumpConfig(device);

export const getPumpConfig = (device: QuarvDevice): Observable<MXBDodevConfigPara> =>
  pumpConfigOf(device).read({ resourceIndex: 0 }, 'all', 'fresh');

export const setPumpConfig = (
  device: QuarvDevice,
  config: MXBDodevConfigPara,
  changes: Partial<MXBDodevConfigPara>,
): Observable<true> => pumpConfigOf(device).write(config, changes);
