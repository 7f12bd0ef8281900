const cloudHost = typeof CLOUD_HOST === 'undefined' ? '' : CLOUD_HOST;
const isCloudPage = typeof RUNNING_AS_WEBINTERFACE_MYQUARV !== 'undefined' && RUNNING_AS_WEBINTERFACE_MYQUARV;
/** The page that the cloud serves speaks to where it came from. */
const cloud = isCloudPage ? location.origin : `https://${cloudHost}`;

/** Fixed values of the whole app. */
export const CONSTANTS = {
  /** Milliseconds that one read or save of a device, or one call of the cloud's storage, may take. */
  TIMEOUT_DELAY: 70000,
  /** Milliseconds that opening a connection to a device may take. */
  CONNECT_TIMEOUT_DELAY: 25000,
  /** Milliseconds of silence after which a link counts as lost. */
  CONNECTION_LOST_DELAY: 7500,
  /** Milliseconds that one write takes at most, for limits of saves that send many. */
  MAX_SELECT_DURATION_IN_MS: 750,

  APP_LANGUAGES: ['en', 'de', 'fr', 'zh', 'it', 'es', 'nl'],

  // Stored in the device lists of the phones: never change a number.
  DEVICEMODEL_MEDRIX4: 0,
  DEVICEMODEL_MEDRIX3: 1,
  DEVICEMODEL_LIRRAKQ7: 2,
  DEVICEMODEL_VARAREZUVO2: 3,
  DEVICEMODEL_DUVEZEVAVIVEZA: 4,
  DEVICEMODEL_MEDRIX_REZUREDE: 5,
  DEVICEMODEL_MEDRIX_DADUROVAZ: 5,
  DEVICEMODEL_MEDRIX_VUVIZUZUD: 5,
  DEVICEMODEL_VARAREZUVO22: 6,
  DEVICEMODEL_DUVEZEVAVIVEZA22: 7,
  DEVICEMODEL_MEDRIX_ZE: 8,
  DEVICEMODEL_DOSERSTANDALONE_ZE: 9,
  DEVICEMODEL_DOSERMAXISTANDALONE_ZE: 10,
  DEVICEMODEL_LIRRAKQ7_ZE: 11,
  DEVICEMODEL_VUDARORUVE3: 12,
  DEVICEMODEL_VUDARORUVE3MAXISTANDALONE: 13,
  DEVICEMODEL_LIRRAKQ8: 14,
  DEVICEMODEL_MEDRIX41: 15,

  STORAGE_DEVICES_KEY: 'managedDevices',
  STORAGE_LOGGING_KEY: '_logging',
  /** Followed by the cloud id of a device. */
  STORAGE_MYQUARV_MEASUREMENT_VALUES_KEY: '_myQuarv_measurementValues',
  /** Followed by the kind of the presets. */
  STORAGE_PRESETS_KEY: '_presets_',
  STORAGE_SETTINGS_KEY: '_settings',
  STORAGE_TIMESTAMPS_KEY: '_storageTimestamps',
  STORAGE_LIGHT_SOURCES_KEY: '_lightSources',

  /** A device serves this build as its own web page. */
  RUNNING_AS_WEBINTERFACE: typeof RUNNING_AS_WEBINTERFACE !== 'undefined' && RUNNING_AS_WEBINTERFACE,
  /** The cloud service serves this build as its web page. */
  RUNNING_AS_WEBINTERFACE_MYQUARV: isCloudPage,
  /** Shows the keys for the translators' in-context tool. */
  RUNNING_AS_CROWDIN_IN_CONTEXT: false,
  API_MYQUARV_WEBSOCKET_V1_ENABLED: true,
  STORAGE_CLOUDSYNC: true,

  /** Shown where the platform reports no version. */
  APP_VERSION_NUMBER_AS_STRING: '3.35.5',

  API_MYQUARV_URL_ONLINE: `${cloud}/api/v2/Handler.ashx`,
  /** The cloud's older interface, which still serves the light sources. */
  URL_API_QUARV: `${cloud}/api-quarv/v1/Handler.ashx`,
  MYQUARVRELAY_WEBSOCKET_URL_ONLINE: `${cloud.replace('http', 'ws')}/WSRelayHandler.ashx`,
  QUARV_FIRMWARE_COLLECTION_URL: `${cloud}/firmware/QuarvFirmwareCollection.json`,
  /** The maker's lists of what the settings of each model are. */
  PARADEFS_URL: `https://${typeof PARADEFS_HOST === 'undefined' ? '' : PARADEFS_HOST}/ParaDefs/`,
  httpConfigPost: {
    method: 'post',
    headers: { 'Access-Control-Allow-Origin': '*', 'Content-Type': 'application/json;charset=UTF-8' },
  },

  /** 16 characters, with which the cloud deciphers passphrases. */
  MYQUARV_CIPHER_KEY: typeof CLOUD_CIPHER_KEY === 'undefined' ? '' : CLOUD_CIPHER_KEY,
  MYQUARV_DEMO: {
    USER: typeof CLOUD_DEMO_USER === 'undefined' ? '' : CLOUD_DEMO_USER,
    PASSWORD: typeof CLOUD_DEMO_PASSWORD === 'undefined' ? '' : CLOUD_DEMO_PASSWORD,
    /** Milliseconds after which a demonstration ends. */
    TIMEOUT: 300000,
  },

  // Texts, because the device records keep ports as texts.
  TCP_SWMBUS_SERVER_PORT: '10001',
  ESP32_WS_SERVER_PORT: '81',
  ESP8266_WS_SERVER_PORT: '80',
} as const;
