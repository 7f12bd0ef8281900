/*
 * Builds the form for a controller of two pumps: the number of the first pump, and for each pump
 * the least flow, greatest flow and wave duration of its fallback. The table maps one code to each
 * field, and `fallbackOf` makes the same group of rows for either pump. `settle` goes along with
 * the form, and the editor calls it once a changed and valid row has been left, to keep least and
 * greatest flow in order.
 */
import type { Resource } from '@app/feature/bound-rows';
import type { Table } from '@app/feature/device-resources';
import { MXBDefs } from '@core/model/mxb-defs';
import { configForm, type ConfigGroup, type FormMaker, standard } from './config-form';

const { MXBCodes } = MXBDefs;
const TEXTS = 'SYSTEM.MXB.CONFIG.CASPOCONTROLLER';

/** Which numbers its two pumps have, and how each runs as long as the controller says nothing. */
interface PumpController extends Resource {
  /**
   * The number of the first pump. The second has the next one, which isn't stored but worked out
   * in `numberOf`.
   */
  readonly startnumber: number | null;
  readonly fallbackMin1: number | null;
  readonly fallbackMin2: number | null;
  readonly fallbackMax1: number | null;
  readonly fallbackMax2: number | null;
  readonly fallbackWaveDuration1: number | null;
  readonly fallbackWaveDuration2: number | null;
}

const PUMP_CONTROLLER: Table<PumpController> = {
  empty: {
    resourceIndex: 0,
    startnumber: null,
    fallbackMin1: null,
    fallbackMin2: null,
    fallbackMax1: null,
    fallbackMax2: null,
    fallbackWaveDuration1: null,
    fallbackWaveDuration2: null,
  },
  rows: [
    { ...standard(MXBCodes.MXB_CASPOCONTROLLER_STARTNUMBER), field: 'startnumber', as: 'counted' },
    { ...standard(MXBCodes.MXB_CASPOCONTROLLER_FALLBACKFLOWMIN0), field: 'fallbackMin1' },
    { ...standard(MXBCodes.MXB_CASPOCONTROLLER_FALLBACKFLOWMIN1), field: 'fallbackMin2' },
    { ...standard(MXBCodes.MXB_CASPOCONTROLLER_FALLBACKFLOWMAX0), field: 'fallbackMax1' },
    { ...standard(MXBCodes.MXB_CASPOCONTROLLER_FALLBACKFLOWMAX1), field: 'fallbackMax2' },
    { ...standard(MXBCodes.MXB_CASPOCONTROLLER_FALLBACKFLOWWAVEDURATION0), field: 'fallbackWaveDuration1' },
    { ...standard(MXBCodes.MXB_CASPOCONTROLLER_FALLBACKFLOWWAVEDURATION1), field: 'fallbackWaveDuration2' },
  ],
};

/**
 * The pairs that `settle` keeps in order, the least flow first in each.
 */
const FLOWS = [
  ['fallbackMin1', 'fallbackMax1'],
  ['fallbackMin2', 'fallbackMax2'],
] as const;

/** The least flow is never above the greatest: the one that was left alone follows the other. */
function settle(record: PumpController, edited: string): PumpController {
  for (const [min, max] of FLOWS) {
    const [least, greatest] = [record[min], record[max]];
    // A pair with an untold value can't be compared and stays as it is, like one already in order.
    if (least === null || greatest === null || least <= greatest) continue;
    // With a greatest flow of 50, a least flow edited to 60 lifts the greatest to 60. Lowering the
    // greatest to 20 below a least of 30 brings the least down to 20.
    if (edited === min) return { ...record, [max]: least };
    if (edited === max) return { ...record, [min]: greatest };
  }
  // The same object goes back if nothing had to follow, also after editing a field outside these
  // pairs.
  return record;
}

export const pumpController: FormMaker = ({ mxb }) => {
  const limits = mxb.CaspoController;
  // The limits named for the first pump's least flow hold for all four flow rows, as those of its
  // wave duration do for both pumps.
  const flow = () => ({ min: limits.fallbackMin1_Min, max: limits.fallbackMin1_Max });
  const wave = () => ({ min: limits.fallbackWaveDuration1_Min, max: limits.fallbackWaveDuration1_Max });
  // With a start number of 3, pump 1 is 3 and pump 2 is 4. Null or 0 passes through unchanged,
  // without any adding.
  const numberOf = ({ startnumber }: PumpController, pump: number) => startnumber && startnumber + pump - 1;

  const numbers: ConfigGroup<PumpController> = {
    rows: [
      {
        ...{ field: 'startnumber', label: 'SYSTEM.MXB.CONFIG.STARTINDEX' },
        // The limits are given for the second pump, and the first is always one lower: a range of
        // 2 to 10 there means 1 to 9 here.
        limits: () => ({ min: limits.pumpNumber2_Min - 1, max: limits.pumpNumber2_Max - 1 }),
      },
    ],
    note: `${TEXTS}.NUMBER_HINT`,
  };
  const fallbackOf = (pump: 1 | 2): ConfigGroup<PumpController> => ({
    heading: `${TEXTS}.FALLBACK`,
    count: (record) => numberOf(record, pump),
    rows: [
      { field: `fallbackMin${pump}`, label: `${TEXTS}.MIN`, limits: flow },
      { field: `fallbackMax${pump}`, label: `${TEXTS}.MAX`, limits: flow },
      { field: `fallbackWaveDuration${pump}`, label: `${TEXTS}.WAVE`, limits: wave },
    ],
  });
  // Where the limits say unsupported, a note takes the place of the number row, while both
  // fallback groups remain. The hint on fallbacks hangs on the last group, so it appears once.
  return configForm<PumpController>({
    table: PUMP_CONTROLLER,
    groups: [
      limits.isSupported ? numbers : { rows: [], note: `${TEXTS}.UNSUPPORTED` },
      fallbackOf(1),
      { ...fallbackOf(2), note: `${TEXTS}.FALLBACK_HINT` },
    ],
    settle,
  });
};
