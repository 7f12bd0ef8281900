import { CONSTANTS } from '@core/model/constants';
import { PRODUCT_IDS } from '@core/model/product-ids';
import { catalogue, CLOUD_HOST } from './catalogue';
import { startDevice } from './device';
import type { DeviceOptions, SimulatedDevice } from './device-types';
import { busDevices } from './features/bus-devices';
import { sensors } from './features/sensors';
import { switches } from './features/switches';
import { timers } from './features/timers';
import { startRelay } from './relay';

interface FleetDevice extends DeviceOptions {
  name: string;
  productId: number;
  /** One of the `DEVICEMODEL_` constants. */
  model: number;
  /** Has no Wi-Fi module, and so only the TCP port of the device bus. */
  isWired?: boolean;
}

const POWER_BAR = { serialNumber: 20118001, address: 261, type: 17, firmwareVersion: 105 };

/** One device of each family. */
const DEVICES: FleetDevice[] = [
  {
    name: 'Reef tank',
    productId: PRODUCT_IDS.PRODUCTID_MEDRIX_4,
    model: CONSTANTS.DEVICEMODEL_MEDRIX4,
    firmwareVersion: 753,
    features: [sensors, timers, switches, busDevices([POWER_BAR])],
  },
  {
    name: 'Planted tank',
    productId: PRODUCT_IDS.PRODUCTID_MEDRIX_3_V3,
    model: CONSTANTS.DEVICEMODEL_MEDRIX3,
    firmwareVersion: 650,
    isWired: true,
    features: [sensors, timers, switches],
  },
  {
    name: 'Nano tank',
    productId: PRODUCT_IDS.PRODUCTID_MEDRIX_REZUREDE2,
    model: CONSTANTS.DEVICEMODEL_MEDRIX_REZUREDE,
    firmwareVersion: 125,
    features: [sensors, timers, switches],
  },
  {
    name: 'Reef light',
    productId: PRODUCT_IDS.PRODUCTID_LIRRA_KQ7_B,
    model: CONSTANTS.DEVICEMODEL_LIRRAKQ7,
    firmwareVersion: 123,
  },
  {
    name: 'Frag light',
    productId: PRODUCT_IDS.PRODUCTID_LIRRA_KQ8_A,
    model: CONSTANTS.DEVICEMODEL_LIRRAKQ8,
    firmwareVersion: 205,
  },
  {
    name: 'Fertiliser doser',
    productId: PRODUCT_IDS.PRODUCTID_VARAREZUVO22_STANDALONE,
    model: CONSTANTS.DEVICEMODEL_VARAREZUVO22,
    firmwareVersion: 163,
    features: [timers],
  },
  {
    name: 'Calcium doser',
    productId: PRODUCT_IDS.PRODUCTID_VUDARORUVE3_STANDALONE,
    model: CONSTANTS.DEVICEMODEL_VUDARORUVE3,
    firmwareVersion: 104,
    features: [timers],
  },
];

/** Starts the devices of the demo, and the cloud through which they can be reached too. */
export async function startFleet() {
  const devices = await Promise.all(
    DEVICES.map((options, i) => startDevice({ cloudId: 123456 + i, serialNumber: 12185001 + i, ...options })),
  );
  const cloud = await startRelay(devices, catalogue);
  return {
    devices,
    stop: () => Promise.all([...devices, cloud].map((server) => server.stop())),
    /** What the development build reads about them. */
    info: {
      devices: devices.map(({ name, cloudId, serialNumber }, i) => {
        const { productId, model, isWired } = DEVICES[i]!;
        return {
          name,
          productId,
          deviceModel: model,
          cloudId,
          serialNumber,
          host: hostOf(i),
          port: isWired ? CONSTANTS.TCP_SWMBUS_SERVER_PORT : CONSTANTS.ESP32_WS_SERVER_PORT,
          connectionType: isWired ? 1 : 0,
          /** Chosen by hand: the app needn't ask the Wi-Fi module for the port. */
          communicationProtocol: isWired ? 1 : 2,
        };
      }),
      /** Which port of this machine answers in place of an address. */
      addresses: {
        [`${CLOUD_HOST}:443`]: cloud.port,
        ...Object.assign({}, ...devices.map((device, i) => addressesOf(hostOf(i), device, DEVICES[i]!.isWired))),
      } as Record<string, number>,
      relayUrl: `wss://${CLOUD_HOST}/WSRelayHandler.ashx`,
      catalogueUrl: `https://${CLOUD_HOST}/firmware/QuarvFirmwareCollection.json`,
    },
  };
}

export type Fleet = Awaited<ReturnType<typeof startFleet>>;

/** The first device answers as if the phone had joined its own access point, the others where no real network is. */
const hostOf = (index: number) => (index ? `192.0.2.${10 + index}` : '192.168.4.1');

function addressesOf(host: string, device: SimulatedDevice, isWired = false): Record<string, number> {
  const { ESP8266_WS_SERVER_PORT, ESP32_WS_SERVER_PORT, TCP_SWMBUS_SERVER_PORT } = CONSTANTS;
  const webPorts = isWired ? [] : [ESP8266_WS_SERVER_PORT, ESP32_WS_SERVER_PORT];
  return {
    [`${host}:${TCP_SWMBUS_SERVER_PORT}`]: device.tcpPort,
    ...Object.fromEntries(webPorts.map((port) => [`${host}:${port}`, device.webSocketPort])),
  };
}
