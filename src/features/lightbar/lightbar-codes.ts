import type { Resource } from '@app/feature/bound-rows';
import { byteList } from '@app/feature/byte-list';
import { type CodeRow, whenChanging } from '@app/feature/code-row';
import type { Table } from '@app/feature/device-resources';
import { knowsLightbar3 } from '@core/model/device-abilities';
import { Family } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';

/**
 * A lightbar. What belongs to one of its colours has a field of its own, counted from 0: `assignment3` is the illumination channel
 * that the fourth one follows, `factor3` how bright it is compared with the others.
 */
export interface LirraLightbarPara
  extends Resource, Readonly<Record<`assignment${number}`, number> & Record<`factor${number}`, number | null>> {
  /** One of the `LIGHTBAR_TYPE` numbers; null where there is only one kind. */
  readonly lirraLightbarType: number | null;
  /** Percent. */
  readonly maxPowerOutput: number | null;
}

export const LIGHTBAR_TYPE = { NONE: 0, LIGHTBAR1AND2: 1, CORVANE: 2, LIGHTBAR3: 3 } as const;

export const knowsCorvane = (device: QuarvDevice): boolean =>
  supports(device, 'lirraLightbar', 'typeCorvaneMinFirmware');
/** The first small controllers know one kind of lightbar, and take it for granted. */
const hasType = (device: QuarvDevice): boolean => device.family !== Family.MedrixMini || knowsCorvane(device);

const numbered = <Name extends string>(name: Name, first: number, count: number) =>
  Array.from({ length: count }, (_, i): `${Name}${number}` => `${name}${first + i}`);

/** The one on the controller itself, or on its bus. Families call the same codes differently. */
const rows = (place: '' | 'MXB'): CodeRow<LirraLightbarPara>[] => {
  const assignments = byteList(numbered('assignment', 0, 16));
  const factors = byteList(numbered('factor', 0, 16));
  return [
    {
      code: `LIRRALB${place}TYPE`,
      when: hasType,
      required: true,
      field: 'lirraLightbarType',
      meanwhile: whenChanging<LirraLightbarPara>(['lirraLightbarType'], { lirraLightbarType: LIGHTBAR_TYPE.NONE }),
    },
    { code: `LIRRALB${place}MAXOUTPUTPOWER`, field: 'maxPowerOutput' },
    { code: `LIRRALB${place}CHNASSIGNMENT0TO15`, ...assignments },
    { code: `LIRRALB${place}CHNASSIGNMENT0`, ...assignments },
    { code: `LIRRALB${place}POWERBALANCINGFACTOR0TO15`, ...factors },
    { code: `LIRRALB${place}POWERBALANCINGFACTOR0`, ...factors },
    {
      code: `LIRRALB${place}CHNASSIGNMENT16TO19`,
      when: knowsLightbar3,
      ...byteList(numbered('assignment', 16, 4)),
    },
  ];
};

const table = (place: '' | 'MXB'): Table<LirraLightbarPara> => ({
  // What is right for the colours of one is wrong for another.
  together: ['maxPowerOutput' as const, ...numbered('assignment', 0, 20), ...numbered('factor', 0, 16)].map((field) => [
    'lirraLightbarType',
    field,
  ]),
  empty: { resourceIndex: 0, lirraLightbarType: null, maxPowerOutput: null },
  rows: rows(place),
});

export const CONTROLLER_LIGHTBAR = table('');
export const BUS_LIGHTBAR = table('MXB');
