import { CONSTANTS } from '@core/model/constants';
import { type DeviceModel, getModel } from '@core/model/device-models';
import { ManagedDevice } from '@core/model/managed-device';

/** The record of a device that has just come out of its box: it is reached in its own Wi-Fi. */
export function newDevice({ ID, DefaultHost, DefaultPort, ConnectionType } = getModel(0)!): ManagedDevice {
  const defaults = { DeviceModel: ID, Host: DefaultHost, Port: DefaultPort, ConnectionType };
  return Object.assign(new ManagedDevice(), defaults);
}

/** What it is called until people think of something better. The one long name leaves no room for a word behind it. */
export const nameOfNew = ({ ID, Name }: DeviceModel): string =>
  ID === CONSTANTS.DEVICEMODEL_MEDRIX_REZUREDE ? Name.replace('Medrix', 'MD') : Name;
