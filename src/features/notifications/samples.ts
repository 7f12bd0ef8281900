import { ManagedDevice } from '@core/model/managed-device';

/** The inputs with which the walk through all screens opens these, by their names; the others open with their defaults. */
export const samples = {
  'push-notifications-wizard': {
    quarvDeviceConnections: ['Reef tank', 'The small tank in the living room'].map((DisplayName, ID) =>
      Object.assign(new ManagedDevice(), { ID, DisplayName }),
    ),
  },
};
