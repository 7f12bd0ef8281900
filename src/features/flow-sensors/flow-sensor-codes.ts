import type { Resource } from '@app/feature/bound-rows';
import { namesFrom } from '@app/feature/code-row';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import { bitsOf } from '@core/model/bits';
import { GENERIC_DEFS } from '@core/model/codes/generic-defs';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';

/** A sensor that counts how much water moves. Flows are litres an hour, in whichever unit people see them. */
export interface FlowSensorPara extends Resource {
  readonly description: string;
  readonly actValue: number | null;
  readonly nominalValue: number | null;
  /** A lower flow raises the alarm; 0 for none. */
  readonly alarmThreshold: number | null;
  /** The maintenances and feed pauses that silence the alarm, counted from 0. */
  readonly offAtMaintenance: readonly number[];
  readonly offAtFeedpause: readonly number[];
  readonly unitIsGPH: boolean;
  /** mL. */
  readonly amountPerPulse: number | null;
  /** The level input that it is wired to, counted from 0, and those that take such a sensor. */
  readonly sourceLevelInput: number;
  readonly sourceLevelInputMaskForFlowSensors: readonly number[];
}

/** The level input of a sensor that isn't wired to any. */
export const NO_INPUT = 255;

/** Old firmware knows neither gallons nor what silences an alarm. */
export const knowsUnits = (device: QuarvDevice): boolean => supports(device, 'flowSensor', 'alarmMaskMinFirmware');

const block = { at: 'flowSensorResourceInfo' } as const;

export const FLOW_SENSORS: Table<FlowSensorPara> = {
  count: 'flowSensorCount',
  empty: {
    resourceIndex: 0,
    description: '',
    actValue: null,
    nominalValue: null,
    alarmThreshold: null,
    offAtMaintenance: [],
    offAtFeedpause: [],
    unitIsGPH: false,
    amountPerPulse: null,
    sourceLevelInput: NO_INPUT,
    sourceLevelInputMaskForFlowSensors: [],
  },
  rows: [
    {
      code: 'LEVELINPUTSFORFLOWMASK',
      fields: ['sourceLevelInputMaskForFlowSensors'],
      read: ({ data = 0 }) => ({ sourceLevelInputMaskForFlowSensors: bitsOf(data & 0xffff) }),
    },
    { ...block, code: 'FLOWSENSOR1_SOURCELEVELINPUT', field: 'sourceLevelInput' },
    { ...block, code: 'FLOWSENSOR1_ALARMTHRESHOLD', overview: true, field: 'alarmThreshold' },
    { ...block, code: 'FLOWSENSOR1_NOMINALVALUE', overview: true, field: 'nominalValue' },
    { ...block, code: 'FLOWSENSOR1_AMOUNTPERPULSE', field: 'amountPerPulse', decimals: () => 2 },
    {
      ...block,
      code: 'FLOWSENSOR1_PROPS',
      when: knowsUnits,
      overview: true,
      required: true,
      ...packed<FlowSensorPara>(
        { offAtMaintenance: { from: 0, count: 4 }, offAtFeedpause: { from: 4, count: 4 }, unitIsGPH: 15 },
        'cleared',
      ),
    },
    {
      code: 'DESCRIPTIONS_START',
      at: namesFrom(GENERIC_DEFS.CODE_GENERIC_DESCRIPTIONS_FLOWSENSOR_OFFSET),
      overview: true,
      field: 'description',
    },
    // It has no layout of its own.
    { ...block, code: 'FLOW1_ACTVOLUME', overview: true, live: true, field: 'actValue' },
  ],
};
