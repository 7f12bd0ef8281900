// A new device, whose Wi-Fi module still has its first password.
/** The inputs with which the walk through all screens opens these, by their names. */
const quarvDeviceConnection = { DeviceModel: 15, Host: '192.168.4.1', MyQuarvDevice: false };

export const samples = {
  'quarv-device-firmware-update': { quarvDeviceConnection },
  'network-module-update-in-app': { quarvDeviceConnection },
};
