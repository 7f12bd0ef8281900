import type { Resource } from '@app/feature/bound-rows';
import { DeviceResources, type Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import type { ResourceSource } from '@app/feature/resource-lists';
import type { QuarvDevice } from '@core/model/quarv-device';

type Weekday = 'monday' | 'tuesday' | 'wednesday' | 'thursday' | 'friday' | 'saturday' | 'sunday';

/** Which illumination channel runs on each day of the week, counted from 0. Only the first 16 can. */
export type VariableIlluminationPara = Resource & Readonly<Record<Weekday, number>>;

const block = { at: 'variableIlluminationResourceInfo', required: true } as const;

const VARIABLE_ILLUMINATIONS: Table<VariableIlluminationPara> = {
  count: 'variableIlluminationCount',
  empty: {
    resourceIndex: 0,
    monday: 0,
    tuesday: 0,
    wednesday: 0,
    thursday: 0,
    friday: 0,
    saturday: 0,
    sunday: 0,
  },
  rows: [
    {
      ...block,
      code: 'VARIABLEILLUMINATION1_L',
      ...packed<VariableIlluminationPara>({ monday: [0, 4], tuesday: [4, 4], wednesday: [8, 4], thursday: [12, 4] }),
    },
    {
      ...block,
      code: 'VARIABLEILLUMINATION1_H',
      ...packed<VariableIlluminationPara>({ friday: [0, 4], saturday: [4, 4], sunday: [8, 4] }, 'cleared'),
    },
  ],
};

export const variableIlluminationsOf = (device: QuarvDevice) => new DeviceResources(device, VARIABLE_ILLUMINATIONS);

/** For lists of other features. */
export const listedVariableIlluminations: ResourceSource<VariableIlluminationPara> = {
  resources: variableIlluminationsOf,
  noun: 'VARIABLE_ILLUMINATION.VARIABLE_ILLUMINATION',
};
