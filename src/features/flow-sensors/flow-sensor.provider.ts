/*
 * Joins the flow sensors' table of codes to a device, for the editor as well as for lists
 * elsewhere; each call makes new `DeviceResources`.
 */
import { DeviceResources } from '@app/feature/device-resources';
import type { ResourceSource } from '@app/feature/resource-lists';
import type { QuarvDevice } from '@core/model/quarv-device';
import { FLOW_SENSORS, type FlowSensorPara } from './flow-sensor-codes';

export const flowSensorsOf = (device: QuarvDevice) => new DeviceResources(device, FLOW_SENSORS);

/** For lists of other features. */
export const listedFlowSensors: ResourceSource<FlowSensorPara> = {
  resources: flowSensorsOf,
  noun: 'FLOWSENSORS.FLOW_SENSOR',
};
