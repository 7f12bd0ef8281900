import { CONSTANTS } from '@core/model/constants';
import { catalogue, CLOUD_HOST } from './catalogue';
import { startDevice } from './device';
import type { DeviceOptions, SimulatedDevice } from './device-types';
import { startRelay } from './relay';

interface FleetDevice extends DeviceOptions {
  name: string;
  productId: number;
  cloudId: number;
  serialNumber: number;
  /** Belongs to no real network, and stays the same from one start to the next. */
  host: string;
}

const DEVICES: FleetDevice[] = [
  { name: 'Reef tank', host: '192.168.4.1', productId: 23, cloudId: 123456, serialNumber: 12185001 },
  { name: 'Planted tank', host: '192.0.2.12', productId: 23, cloudId: 123457, serialNumber: 12185002 },
];

/** Starts the devices of the demo, and the cloud through which they can be reached too. */
export async function startFleet() {
  const devices = await Promise.all(DEVICES.map(startDevice));
  const cloud = await startRelay(devices, catalogue);
  return {
    devices,
    stop: () => Promise.all([...devices, cloud].map((server) => server.stop())),
    /** What the development build reads about them. */
    info: {
      devices: DEVICES.map(({ name, host, productId, cloudId, serialNumber }) => ({
        name,
        host,
        port: CONSTANTS.ESP32_WS_SERVER_PORT,
        productId,
        cloudId,
        serialNumber,
        /** The device's own WebSocket, chosen by hand: the Wi-Fi module isn't asked for another port. */
        connectionType: 0,
        communicationProtocol: 2,
      })),
      /** Which port of this machine answers in place of an address. */
      addresses: {
        [`${CLOUD_HOST}:443`]: cloud.port,
        ...Object.assign({}, ...devices.map((device, i) => addressesOf(DEVICES[i]!.host, device))),
      } as Record<string, number>,
      relayUrl: `wss://${CLOUD_HOST}/WSRelayHandler.ashx`,
      catalogueUrl: `https://${CLOUD_HOST}/firmware/QuarvFirmwareCollection.json`,
    },
  };
}

export type Fleet = Awaited<ReturnType<typeof startFleet>>;

function addressesOf(host: string, { tcpPort, webSocketPort }: SimulatedDevice): Record<string, number> {
  return {
    [`${host}:${CONSTANTS.ESP8266_WS_SERVER_PORT}`]: webSocketPort,
    [`${host}:${CONSTANTS.ESP32_WS_SERVER_PORT}`]: webSocketPort,
    [`${host}:${CONSTANTS.TCP_SWMBUS_SERVER_PORT}`]: tcpPort,
  };
}
