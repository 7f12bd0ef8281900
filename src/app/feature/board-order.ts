import { Family } from '@core/model/family';

/** The tiles that a device can have, in the order in which they are offered, and those on the board of a new device. */
interface BoardOrder<Name = string> {
  readonly all: readonly Name[];
  readonly first: readonly Name[];
}

const LARGE = {
  all: [
    'datetime',
    'sensors',
    'feedPauses',
    'feeders',
    'maintenances',
    'lightscenes',
    'info',
    'dosingPumps',
    'illumination',
    'switches',
    'thunderstorm',
    'flashes',
    'ionWarden',
    'khWarden',
    'levelControls',
    'flowSensors',
    'streamGroups',
    'stirrers',
    'webcam',
    'charts',
  ],
  first: ['datetime', 'sensors', 'feedPauses', 'maintenances'],
} as const;

const DOSING_PUMP = {
  all: [
    'datetime',
    'temperature',
    'dosingPumps',
    'info',
    'stirrers',
    'levelControls',
    'ionWarden',
    'khWarden',
    'webcam',
    'charts',
  ],
  first: ['datetime', 'temperature', 'dosingPumps'],
} as const;

const KQ8 = {
  all: [
    'datetime',
    'illumination',
    'thunderstorm',
    'flashes',
    'maintenances',
    'lightscenes',
    'info',
    'energyOptions',
    'webcam',
    'charts',
  ],
  first: ['datetime', 'illumination', 'thunderstorm', 'flashes'],
} as const;

const ORDERS = {
  [Family.Medrix4]: LARGE,
  [Family.Medrix3]: LARGE,
  [Family.MedrixMini]: {
    all: [
      'datetime',
      'feedPauses',
      'feeders',
      'maintenances',
      'info',
      'illumination',
      'switches',
      'thunderstorm',
      'flashes',
      'sensors',
      'levelControls',
      'streamGroups',
      'webcam',
      'charts',
    ],
    first: LARGE.first,
  },
  [Family.Roder2]: DOSING_PUMP,
  [Family.Zuzud3]: DOSING_PUMP,
  [Family.KQ7]: { ...KQ8, all: [...KQ8.all.slice(0, -2), 'pwmMode', 'webcam', 'charts'] },
  [Family.KQ8]: KQ8,
} as const satisfies Record<Family, BoardOrder>;

/** Under which a tile is stored with the board. */
export type TileName = (typeof ORDERS)[Family]['all'][number];

export const BOARD_ORDER: Readonly<Record<Family, BoardOrder<TileName>>> = ORDERS;
