/*
 * Describes by which codes a device tells and takes its maintenances. MAINTENANCES holds the
 * settings that are edited and saved, MAINTENANCE_STATES what is followed while a maintenance may
 * be running. Both read the power cut settings through the same powercut fields, and conditions on
 * the rows choose the codes that suit the device.
 */
import { namesFrom, type SeveralFields } from '@app/feature/code-row';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import { GENERIC_DEFS } from '@core/model/codes/generic-defs';
import { watchesPower } from '@core/model/device-abilities';
import { isLuminaire } from '@core/model/family';
import type { MaintenancePara, MaintenanceState } from './maintenance-model';
import { block, EACH_OUTPUT, inLine, OUTPUTS } from './output-codes';

/** What starts a maintenance when the power fails, and how that ends. */
const powercutProps = packed<Pick<MaintenanceState, 'ActivatedDuringPowercut' | 'PowercutMode'>>({
  ActivatedDuringPowercut: 0,
  PowercutMode: [12, 4],
});
/**
 * Bit 0 tells whether a power cut starts it, and the mode begins at bit 12: 0x1001 is a
 * maintenance that a power cut starts and a hand ends.
 */
const powercut: SeveralFields<MaintenancePara> & SeveralFields<MaintenanceState> = {
  ...powercutProps,
  read(answer) {
    const { PowercutMode: mode, ...told } = powercutProps.read(answer);
    // Modes above 2 are shown as 0. A mode that wasn't told stays undefined, since undefined > 2
    // is false.
    return { ...told, PowercutMode: mode! > 2 ? 0 : mode };
  },
};

export const MAINTENANCES: Table<MaintenancePara> = {
  count: 'maintenanceCount',
  together: [...EACH_OUTPUT, ['ActivatedDuringPowercut', 'PowercutMode', 'PowercutTimeout']],
  empty: {
    resourceIndex: 0,
    duration: null,
    description: '',
    ActivatedDuringPowercut: null,
    PowercutMode: null,
    PowercutTimeout: null,
  },
  rows: [
    {
      ...block,
      code: 'MAINTENANCE1_TIMEOUT',
      // This condition and that of the next row for the same code exclude each other, so duration
      // has one row on each device.
      when: (device) => !isLuminaire(device),
      overview: true,
      field: 'duration',
    },
    { ...inLine, code: 'MAINTENANCE1_TIMEOUT', when: isLuminaire, overview: true, field: 'duration' },
    ...OUTPUTS,
    {
      code: 'DESCRIPTIONS_START',
      at: namesFrom(GENERIC_DEFS.CODE_GENERIC_DESCRIPTIONS_MAINTENANCE_OFFSET),
      overview: true,
      field: 'description',
    },
    { ...block, code: 'MAINTENANCE1_POWERCUTPROPS', when: watchesPower, meanwhile: {}, ...powercut },
    { ...block, code: 'MAINTENANCE1_POWERCUTTIMEOUT', when: watchesPower, field: 'PowercutTimeout' },
  ],
};

const live = { live: true } as const;
/** Settings, of which another phone may have other ones. */
const setting = { live: { every: 10_000, silence: () => ({}) } };

/** The minutes stand before what they belong to, so that both are shown at once. */
export const MAINTENANCE_STATES: Table<MaintenanceState> = {
  count: 'maintenanceCount',
  empty: {
    resourceIndex: 0,
    active: null,
    remainingTime: null,
    isLineCut: null,
    ActivatedDuringPowercut: null,
    PowercutMode: null,
  },
  rows: [
    { ...block, ...setting, code: 'MAINTENANCE1_POWERCUTPROPS', when: watchesPower, ...powercut },
    { ...live, code: 'LINEMON_ISPOWERCUT', when: watchesPower, field: 'isLineCut', as: 'flag' },
    { ...block, ...live, code: 'MAINTENANCE_REMAININGTIME', field: 'remainingTime' },
    { ...live, code: 'MAINTENANCE1_REMAININGTIME', at: 'maintenanceStateResourceInfo', field: 'remainingTime' },
    {
      ...block,
      ...live,
      code: 'MAINTENANCE_ISACTIVE',
      fields: ['active'],
      // Only the lowest bit counts: 1 and 257 both mean active. Without data it is inactive.
      read: ({ data = 0 }) => ({ active: data % 2 !== 0 }),
    },
    {
      ...live,
      code: 'MAINTENANCE_ACTIVITYSTATE',
      when: isLuminaire,
      fields: ['active'],
      // One word tells this for all maintenances, one bit for each: 5 means that those with index
      // 0 and 2 run. The shift works for indexes up to 31; 32 would look at bit 0 again.
      read: ({ data = 0 }, { resourceIndex }) => ({ active: ((data >> resourceIndex) & 1) === 1 }),
    },
  ],
};
