import type { CodeRow } from '@app/feature/code-row';
import { Family } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { DOSINGPUMP_SWITCHMODE, type DosingPumpPara, type DosingTime } from './dosing-pump-model';

type Row = CodeRow<DosingPumpPara>;
type Place = Pick<Row, 'code' | 'at' | 'plus' | 'when'>;

/** Half of an entry in the list. */
const half = (part: keyof DosingTime, slot: number, place: Place): Row => ({
  ...place,
  // As many are read as the device counts; a save names them all.
  index: ({ SwitchMode, dosingsPerDay, dosingTimes, resourceIndex }) =>
    SwitchMode !== DOSINGPUMP_SWITCHMODE.AUTODOSING && slot < Math.max(dosingsPerDay ?? 0, dosingTimes.length)
      ? resourceIndex
      : undefined,
  required: true,
  fields: ['dosingTimes'],
  read({ data = 0 }, { dosingTimes }) {
    const entry = { start: 0, rate: 0, ...dosingTimes[slot], [part]: part === 'rate' ? data / 10 : data };
    return { dosingTimes: [...dosingTimes.slice(0, slot), entry] };
  },
  write({ dosingTimes }) {
    const { start, rate } = { start: 0, rate: 0, ...dosingTimes[slot] };
    return part === 'rate' ? Math.round(10 * rate) : start;
  },
});

/** Entries whose codes follow each other from that of the entry `base` on. */
const slots = (from: number, to: number, base: 0 | 8, place: Pick<Row, 'at' | 'when'>): Row[] =>
  Array.from({ length: to - from }, (_, i) => {
    const plus = 2 * (from + i - base);
    return [
      half('start', from + i, { ...place, plus, code: base ? 'DOSINGPUMP1_START9' : 'DOSINGPUMP1_START1' }),
      half('rate', from + i, { ...place, plus, code: base ? 'DOSINGPUMP1_RATE9' : 'DOSINGPUMP1_RATE1' }),
    ];
  }).flat();

const block = { at: 'dosingPumpBlock1ResourceInfo' } as const;

/** The list of doses: every device has room for 8, a Zuzud3 for 12 and newer Medrix4 for 24. */
export const SLOTS: readonly Row[] = [
  ...slots(0, 8, 0, block),
  ...slots(8, 12, 0, { ...block, when: ({ family }) => family === Family.Zuzud3 }),
  ...slots(8, 24, 8, {
    at: 'dosingPumpBlock3ResourceInfo',
    when: (device) => supports(device, 'dosingPump', 'dosingpumptimes24MinFirmware'),
  }),
];
