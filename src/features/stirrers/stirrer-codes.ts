import type { Resource } from '@app/feature/bound-rows';
import { namesFrom } from '@app/feature/code-row';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import { GENERIC_DEFS } from '@core/model/codes/generic-defs';

/** What starts a stirrer beside its own cycles. */
export enum ActivatedBy {
  Nothing,
  DosingPump,
  SwitchChannel,
}

/** A magnetic stirrer, which keeps an additive mixed. */
export interface StirrerPara extends Resource {
  readonly description: string;
  /** It runs; null while that isn't known. */
  readonly stirrerState: boolean | null;
  /** Counted from 0. */
  readonly Model: number;
  readonly activatedBy: ActivatedBy;
  /** Which dosing pump or switch channel, counted from 0. */
  readonly assignedIndex: number;
  /** Seconds that it runs ahead of that one, and that a cycle of its own takes. */
  readonly leadTime: number | null;
  readonly cyclesDuration: number | null;
  readonly CyclesPerDay: number;
  readonly Speed: number;
}

const block = { at: 'stirrerResourceInfo' } as const;

const props = packed<StirrerPara>({ Speed: [0, 4], CyclesPerDay: [4, 6], activatedBy: [10, 2], Model: [12, 1] });

export const STIRRERS: Table<StirrerPara> = {
  count: 'stirrerResourceInfo',
  together: [['activatedBy', 'assignedIndex']],
  empty: {
    resourceIndex: 0,
    description: '',
    stirrerState: null,
    Model: 0,
    activatedBy: ActivatedBy.Nothing,
    assignedIndex: 0,
    leadTime: null,
    cyclesDuration: null,
    CyclesPerDay: 0,
    Speed: 0,
  },
  rows: [
    {
      ...block,
      code: 'STIRRER1_PROPS',
      overview: true,
      required: true,
      always: true,
      meanwhile: {},
      ...props,
      read(answer) {
        const told = props.read(answer);
        // A bit for each of both. With both set the pump counts.
        const isWithPump = (told.activatedBy ?? 0) & ActivatedBy.DosingPump;
        return isWithPump ? { ...told, activatedBy: ActivatedBy.DosingPump } : told;
      },
    },
    { ...block, code: 'STIRRER1_LEADTIME', field: 'leadTime' },
    { ...block, code: 'STIRRER1_CYCLESDURATION', field: 'cyclesDuration' },
    {
      ...block,
      code: 'STIRRER1_ASSIGNEDINDEX',
      fields: ['assignedIndex'],
      // The device may still hold one from before.
      read: ({ data = 0 }, { activatedBy }) => ({ assignedIndex: activatedBy ? data : 0 }),
      write: ({ assignedIndex }) => assignedIndex,
      dependsOn: ['activatedBy'],
    },
    {
      code: 'DESCRIPTIONS_START',
      at: namesFrom(GENERIC_DEFS.CODE_GENERIC_DESCRIPTIONS_STIRRER_OFFSET),
      overview: true,
      field: 'description',
    },
    {
      code: 'STIRRER_ALLSTATES',
      overview: true,
      live: { every: 2000 },
      fields: ['stirrerState'],
      read: ({ data = 0 }, { resourceIndex }) => ({ stirrerState: ((data >>> resourceIndex) & 1) === 1 }),
    },
  ],
};
