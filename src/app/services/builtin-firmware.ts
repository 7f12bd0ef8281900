import type { DeviceFirmware, FirmwareCatalogue } from './firmware-catalogue';

// Where the files are and what they must contain is told by the maker's server alone, with the downloaded catalogue.
const files = { DownloadUrl: [], Checksum: [] };

const range = (from: number, to: number): number[] => Array.from({ length: to - from + 1 }, (_, at) => from + at);

// Device class, version, date, product ids, types on the device bus. Class 255: devices on the bus.
const devices: [number, number, number, number[], number[]][] = [
  [1, 122, 1525910400, [100, 101, 102, 103, 106, 107], []], // luminaires, first line
  [2, 650, 1704931200, range(11, 19), [0, 1]], // controllers, third generation
  [3, 304, 1382659200, [209], [4, 16]], // SMS module
  [4, 163, 1794960000, [50, 51, 52, 53, 54, 56, 57], [11, 13, 20, 22, 25, 27, 29]], // stand-alone dosing pumps
  [255, 163, 1794960000, [206, 208, 213, 214, 215], [9, 14, 21, 23, 26]], // dosing pumps
  [10, 104, 1781079575, [59, 60, 61, 62], [38, 40, 42, 44]], // stand-alone dosing pumps, newer line
  [255, 105, 1795046400, [223, 224, 225, 226], [39, 41, 43, 45]], // dosing pumps, newer line
  [6, 125, 1794960000, [20, 21, 22, 24, 25, 26, 68, 69, 70], []], // compact controllers
  [9, 106, 1524528000, [32], []], // a partner brand's controller
  [7, 123, 1794960000, [104, 105, ...range(108, 117)], []], // luminaires, second line
  [8, 754, 1794960000, [23, 27, 55, 58, 63, 64, 67], [15, 24, 31, 36, 46, 47, 50]], // controllers, fourth generation
  [255, 105, 1794960000, [210], [17]], // power bar
  [255, 108, 1327017600, [200, 201, 202], [2, 7]], // power bars and power hub
  [255, 102, 1738713600, [203], [8]], // power bar
  [255, 214, 1732579200, [205], [10]], // expansion box, second model
  [255, 109, 1471824000, [204], [3]], // expansion box
  [255, 101, 1721606400, [211], [18]], // ion analyser
  [255, 101, 1689897600, [207], [12]], // carbonate-hardness analyser
  [255, 107, 1742256000, [], [6]], // touch display
  [255, 101, 1669766400, [212], [19]], // pump controller
  [255, 104, 1444262400, [], [5]], // controller for VorTech pumps
  [11, 205, 1791404109, [118, 119, 120], []], // luminaires, third line
];

const webinterface = { Version: 3310, Date: 1718006748, ...files };

/** The catalogue that the app brings along; a downloaded one is merged over it. */
export const BUILTIN_FIRMWARE_COLLECTION: FirmwareCatalogue = {
  version: 3,
  Timestamp: 1795161206,
  QuarvDevice: devices.map(([DeviceClass, Version, Date, ProductID, MxbDeviceType]): DeviceFirmware => ({
    DeviceClass,
    ProductID,
    MxbDeviceType,
    Version,
    Date,
    ...files,
  })),
  EspModule: {
    Firmware: {
      ESP8266: { Version: 7613, Date: 1788519397, ...files },
      ESP32: { Version: 7613, Date: 1790348144, ...files },
    },
    Filesystem: { ESP8266: webinterface, ESP32: webinterface },
    Webinterface: webinterface,
  },
};
