import { MXBDefs } from './mxb-defs';
import { PRODUCT_IDS } from './product-ids';

const d = MXBDefs.DeviceTypes;

interface BusDeviceType {
  /** As the maker sells it. */
  name: string;
  /** The model parts of its serial numbers. */
  deviceNumbers: number[];
  /** The group of its firmware files. */
  files?: string;
  isPeripheral: boolean;
  /** The first firmware version of the device that can be set up from the app. */
  configurableFrom: number;
}

/** A controller or stand-alone doser: found on the bus, but never assigned to another controller. */
function master(name: string, deviceNumbers: number[], files?: string): BusDeviceType {
  return { name, deviceNumbers, files, isPeripheral: false, configurableFrom: Infinity };
}

function peripheral(name: string, deviceNumbers: number[], files?: string, configurableFrom = Infinity): BusDeviceType {
  return { name, deviceNumbers, files, isPeripheral: true, configurableFrom };
}

const TYPES: Record<number, BusDeviceType | undefined> = {
  [d.MXB_DEVICETYPE_MEDRIX_3]: master('Medrix 3', [51], 'MXBFILE-01'),
  [d.MXB_DEVICETYPE_MEDRIX_3_EX]: master('Medrix 3 EX', [52], 'MXBFILE-01'),
  [d.MXB_DEVICETYPE_POWERBAR_6]: peripheral('Powerbar 6', [54, 55], 'MXBFILE-06', 108),
  [d.MXB_DEVICETYPE_EXPANSIONBOX]: peripheral('Expansion Box', [53], 'MXBFILE-02', 0),
  [d.MXB_DEVICETYPE_SMSMODULE]: peripheral('SMS Module', [67], 'MXBFILE-03'),
  [d.MXB_DEVICETYPE_VORTECHCONTROLLER]: peripheral('VorTech Controller', [56], 'MXBFILE-04'),
  [d.MXB_DEVICETYPE_MEDRIXTOUCH]: peripheral('Medrix Touch', [57], 'MXBFILE-05'),
  [d.MXB_DEVICETYPE_POWERHUB]: peripheral('Powerhub', [59], 'MXBFILE-06', 108),
  [d.MXB_DEVICETYPE_POWERBAR_5_1]: peripheral('Powerbar 5.1', [114], 'MXBFILE-07', 0),
  [d.MXB_DEVICETYPE_VARAREZUVO2SLAVE]: peripheral('Dodev 2 EXT', [82], 'MXBFILE-08', 0),
  [d.MXB_DEVICETYPE_EXPANSIONBOX2]: peripheral('Expansion Box 2', [83], 'MXBFILE-10', 0),
  [d.MXB_DEVICETYPE_VARAREZUVO2STANDALONE]: master('Dodev 2', [81]),
  [d.MXB_DEVICETYPE_KHWARDEN]: peripheral('KH Warden', [88], 'MXBFILE-12'),
  [d.MXB_DEVICETYPE_DUVEZEVAVIVEZASTANDALONE]: master('Dodev 2 Duda', [89]),
  [d.MXB_DEVICETYPE_DUVEZEVAVIVEZASLAVE]: peripheral('Dodev 2 Duda EXT', [90], 'MXBFILE-08', 0),
  [d.MXB_DEVICETYPE_MEDRIX_4]: master('Medrix 4', [119], 'MXBFILE-13'),
  [d.MXB_DEVICETYPE_SMSMODULE3]: peripheral('SMS Module 3', [126]),
  [d.MXB_DEVICETYPE_POWERBAR_6E]: peripheral('Powerbar 6E', [118], 'MXBFILE-15', 0),
  [d.MXB_DEVICETYPE_IONWARDEN]: peripheral('ION Warden', [91], 'MXBFILE-11'),
  [d.MXB_DEVICETYPE_CASPOCONTROLLER]: peripheral('Caspo Controller', [98], undefined, 0),
  [d.MXB_DEVICETYPE_VARAREZUVO22STANDALONE]: master('Dodev 2.2', [151]),
  [d.MXB_DEVICETYPE_VARAREZUVO22EXT]: peripheral('Dodev 2.2 EXT', [150], 'MXBFILE-08', 0),
  [d.MXB_DEVICETYPE_DUVEZEVAVIVEZA22STANDALONE]: master('Dodev 2.2 Duda', [153]),
  [d.MXB_DEVICETYPE_DUVEZEVAVIVEZA22EXT]: peripheral('Dodev 2.2 Duda EXT', [152], 'MXBFILE-08', 0),
  [d.MXB_DEVICETYPE_MEDRIX_4E]: master('Medrix 4E', [127], 'MXBFILE-13'),
  [d.MXB_DEVICETYPE_VARAREZUVO22ESTANDALONE]: master('Dodev 2.2E', [158]),
  [d.MXB_DEVICETYPE_VARAREZUVO22EEXT]: peripheral('Dodev 2.2E EXT', [159], 'MXBFILE-08', 0),
  [d.MXB_DEVICETYPE_DOSERSTANDALONE_ZE]: master('Dodev ZE', [160]),
  [d.MXB_DEVICETYPE_DOSEREXT_ZE]: peripheral('Dodev ZE EXT', [162], 'MXBFILE-08', 0),
  [d.MXB_DEVICETYPE_DOSERMAXISTANDALONE_ZE]: master('Dodev Duda ZE', [163]),
  [d.MXB_DEVICETYPE_DOSERMAXIEXT_ZE]: peripheral('Dodev Duda ZE EXT', [164], 'MXBFILE-08', 0),
  [d.MXB_DEVICETYPE_KHWARDEN_ZE]: peripheral('KH Warden ZE', [166], 'MXBFILE-12'),
  [d.MXB_DEVICETYPE_IONWARDEN_ZE]: peripheral('ION Warden ZE', [167], 'MXBFILE-11'),
  [d.MXB_DEVICETYPE_EXPANSIONBOX_ZE]: peripheral('Expansion Box ZE', [168], 'MXBFILE-02', 0),
  [d.MXB_DEVICETYPE_POWERBARC13_ZE]: peripheral('Powerbar C13 ZE', [169], 'MXBFILE-15', 0),
  [d.MXB_DEVICETYPE_POWERHUB1_ZE]: peripheral('Powerhub 1 ZE', [172], 'MXBFILE-15', 0),
  [d.MXB_DEVICETYPE_VUDARORUVE3STANDALONE]: master('Dodev 3', [173]),
  [d.MXB_DEVICETYPE_VUDARORUVE3EXT]: peripheral('Dodev 3 EXT', [174], 'MXBFILE-09', 0),
  [d.MXB_DEVICETYPE_VUDARORUVE3MAXISTANDALONE]: master('Dodev 3 Duda', [175]),
  [d.MXB_DEVICETYPE_VUDARORUVE3MAXIEXT]: peripheral('Dodev 3 Duda EXT', [176], 'MXBFILE-09', 0),
  [d.MXB_DEVICETYPE_VUDARORUVE3STANDALONE_ZE]: master('Dodev 3 ZE', [161]),
  [d.MXB_DEVICETYPE_VUDARORUVE3EXT_ZE]: peripheral('Dodev 3 ZE EXT', [178], 'MXBFILE-09', 0),
  [d.MXB_DEVICETYPE_VUDARORUVE3MAXISTANDALONE_ZE]: master('Dodev 3 Duda ZE', [180]),
  [d.MXB_DEVICETYPE_VUDARORUVE3MAXIEXT_ZE]: peripheral('Dodev 3 Duda ZE EXT', [179], 'MXBFILE-09', 0),
  [d.MXB_DEVICETYPE_MEDRIX_41]: master('Medrix 4.1', [185], 'MXBFILE-13'),
  [d.MXB_DEVICETYPE_MEDRIX_41_ZE]: master('Medrix 4.1 ZE', [187], 'MXBFILE-13'),
  [d.MXB_DEVICETYPE_MEDRIX_5]: master('Medrix 5', [186], 'MXBFILE-14'),
  [d.MXB_DEVICETYPE_MEDRIX_5_ZE]: master('Medrix 5 ZE', [188], 'MXBFILE-14'),
  [d.MXB_DEVICETYPE_MEDRIX_41E]: master('Medrix 4.1E', [189], 'MXBFILE-13'),
};

/** A device on the controller's bus. */
export interface MXBDeviceInfo {
  Serialnumber?: number;
  Address?: number;
  /** One of the `MXB_DEVICETYPE_` constants. */
  Type?: number;
  Firmwareversion?: number;
  /** Its place in the controller's list. */
  deviceIndex?: number;
  deviceName?: string;
  isAssigned?: boolean;
}

/** What the app knows of the types of bus devices. */
export const MXBDeviceInfo = {
  /** Reads what the controller tells of a device; less than a whole record tells nothing. */
  deserializeDeviceInfo(bytes: number[]): MXBDeviceInfo {
    if (bytes.length < 6) return {};
    const [serial0 = 0, serial1 = 0, serial2 = 0, serial3 = 0, address = 0, type, version = 0, versionHigh = 0] = bytes;
    return {
      Serialnumber: (serial0 | (serial1 << 8) | (serial2 << 16) | (serial3 << 24)) >>> 0,
      Address: address + 256 * (bytes[8] ?? 0),
      Type: type,
      Firmwareversion: version | (versionHigh << 8),
    };
  },

  getDeviceType(serialNumber: number): number {
    const deviceNumber = PRODUCT_IDS.getDevicenumber(serialNumber);
    const entry = Object.entries(TYPES).find(([, type]) => type?.deviceNumbers.includes(deviceNumber));
    return entry ? Number(entry[0]) : d.MXB_DEVICETYPE_UNKNOWN;
  },

  /** What the device is called; the empty text for a type that has no name. */
  getDeviceName: (type = d.MXB_DEVICETYPE_UNKNOWN as number) => TYPES[type]?.name ?? '',

  isPeripheral: (type: number) => !!TYPES[type]?.isPeripheral,

  isConfigurable: (type: number, firmwareVersion: number) =>
    firmwareVersion >= (TYPES[type]?.configurableFrom ?? Infinity),

  /** Whether there are firmware files for a type of device at all. */
  hasFirmwareFiles: (type: number) => !!TYPES[type]?.files,

  /** Whether a firmware file, by the name in its header, is made for a type of device. */
  checkDeviceTypeByFilename: (type: number, name: string) => TYPES[type]?.files === name.toUpperCase(),

  /** Whether it is made for one of these types. */
  isOfKnownFiles: (name: string) => Object.values(TYPES).some((type) => type?.files === name.toUpperCase()),
};
