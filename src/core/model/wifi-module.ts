/** The chip of a device's Wi-Fi module. */
export enum ESPChipModel {
  CHIP_ESP8266 = 0,
  CHIP_ESP32 = 1,
  CHIP_ESP32S2 = 2,
  CHIP_ESP32C3 = 5,
  CHIP_ESP32H2 = 6,
  CHIP_ESP32S3 = 9,
}

/** The boards that carry the newer chip. */
export enum ModuleType {
  ESP32DEV = 0,
  /** With a LAN port. */
  WESP32 = 1,
}

/** How a network encrypts, as a module's scan tells it. */
export enum auth_mode {
  ENC_TYPE_TKIP = 2,
  ENC_TYPE_CCMP = 4,
  ENC_TYPE_WEP = 5,
  /** Open to everybody. */
  ENC_TYPE_NONE = 7,
  ENC_TYPE_AUTO = 8,
}

/** What a Wi-Fi module asks for on its HTTP interface. A new record holds what the modules leave the factory with. */
export class ApiAuth {
  authUserName = 'admin';
  authPassphrase = typeof WIFI_MODULE_PASSWORD === 'undefined' ? 'Lanterns' : WIFI_MODULE_PASSWORD;
}
