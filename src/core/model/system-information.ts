import {
  QUARVDEVICE_CONNECTIONTYPE_WS_SWMBUS,
  QUARVDEVICE_CONNECTIONTYPE_WS_ZIDIVIRUDA,
} from '@core/link/connection-types';
import { convertMyQuarvPropsWordToStruct } from '@core/link/myquarv-props';
import { map, type Observable } from 'rxjs';
import { GENERIC_CODES } from './codes/generic-codes';
import { getValidationParas } from './limits/validation-paras';
import type { QuarvDevice } from './quarv-device';
import { readParameters } from './read-parameters';

const MINUTES_OF_DAY = 1440;

/** Reads the device's clock, and who it is as far as that isn't known yet. */
export function loadSystemInformation(device: QuarvDevice): Observable<true> {
  const codes = {
    date: device.getDeviceDependentCode(GENERIC_CODES.CODE_GENERIC_DATE),
    time: device.getDeviceDependentCode(GENERIC_CODES.CODE_GENERIC_TIME),
    // Its Wi-Fi module may still tell that from before an update.
    firmware: GENERIC_CODES.CODE_GENERIC_FIRMWAREVERSION,
    serialNumber: device.getDeviceDependentCode(GENERIC_CODES.CODE_GENERIC_SERIALNUMBER),
    cloudId: !device.myQuarvID && device.getDeviceDependentCode(GENERIC_CODES.CODE_GENERIC_MYQUARV_ID),
  };
  // A clock read a while ago would be slow by that while.
  return readParameters(device, codes, true).pipe(
    map(({ date, time, firmware, serialNumber, cloudId }) => {
      device.timeOffsetToLocalTimeInSeconds =
        date?.dataUnsigned === undefined || time?.dataUnsigned === undefined
          ? 0
          : 60 * (date.dataUnsigned * MINUTES_OF_DAY + time.dataUnsigned - phoneMinutes());
      device.utcOffsetInSeconds = 0;
      device.firmwareVersion = firmware?.dataUnsigned ?? device.firmwareVersion;
      device.serialNumber ||= serialNumber?.dataUnsigned ?? 0;
      device.myQuarvID = cloudId?.dataUnsigned ?? device.myQuarvID;
      device.identity.know(codes.firmware, firmware?.dataUnsigned);
      device.identity.know(codes.serialNumber, serialNumber?.dataUnsigned);
      return true;
    }),
  );
}

/** What the phone's clock shows, as minutes since the beginning of 2000, whatever its time zone. */
function phoneMinutes(): number {
  const now = new Date();
  return Math.floor((now.getTime() - Date.UTC(2000, 0, 1)) / 60000) - now.getTimezoneOffset();
}

/** Reads the firmware version of the Wi-Fi module where it isn't known yet. */
export function loadSystemModuleNetworkInformation(device: QuarvDevice): Observable<true> {
  const wifiFirmware =
    !device.wifiFirmwareVersion && device.getDeviceDependentCode(GENERIC_CODES.CODE_GENERIC_WIFI_FIRMWAREVERSION);
  return readParameters(device, { wifiFirmware }).pipe(
    map((answers) => {
      device.wifiFirmwareVersion = answers.wifiFirmware?.dataUnsigned ?? device.wifiFirmwareVersion;
      return true;
    }),
  );
}

/** Reads what the device lets the cloud do, and changes to the faster protocol where the device speaks it. */
export function loadCommunicationProtocol(device: QuarvDevice): Observable<true> {
  const { min_ApiWiFi_Firmware, min_ApiWiFi_WiFiFirmware } = getValidationParas(device).network;
  const knowsItsChip = hasFirmware(device, min_ApiWiFi_Firmware, min_ApiWiFi_WiFiFirmware);
  const codes = {
    props: device.getDeviceDependentCode(GENERIC_CODES.CODE_GENERIC_MYQUARV_PROPS),
    chip: knowsItsChip && device.getDeviceDependentCode(GENERIC_CODES.CODE_GENERIC_WIFI_ESPCHIPMODEL),
  };
  return readParameters(device, codes).pipe(
    map(({ props, chip }) => {
      device.espChipModel = chip?.dataUnsigned ?? device.espChipModel;
      if (props?.dataUnsigned === undefined) return true;
      device.myQuarvProps = convertMyQuarvPropsWordToStruct(props.dataUnsigned);
      const isSlowProtocol = device.socket.getConnectionType() === QUARVDEVICE_CONNECTIONTYPE_WS_SWMBUS;
      if (isSlowProtocol && isZiDivirUdaLocalAvailableOnDevice(device)) {
        device.myQuarvProps = { ...device.myQuarvProps, Enabled: true, ReadWrite: true, Local: true };
        device.socket.reconnectCommunicationProtocolBus(QUARVDEVICE_CONNECTIONTYPE_WS_ZIDIVIRUDA);
      }
      return true;
    }),
  );
}

/** Whether the device speaks the cloud bus over its own WebSocket. */
export function isZiDivirUdaLocalAvailableOnDevice(device: QuarvDevice): boolean {
  const { minFirmware_ziDivirUdaLocal, minWifiFirmware } = getValidationParas(device).systemRequirements;
  return hasFirmware(device, minFirmware_ziDivirUdaLocal, minWifiFirmware);
}

/** An unknown version is too old for everything. */
function hasFirmware(device: QuarvDevice, firmware = Infinity, wifiFirmware = Infinity): boolean {
  const { firmwareVersion, wifiFirmwareVersion } = device;
  return (
    !!firmwareVersion && !!wifiFirmwareVersion && firmware <= firmwareVersion && wifiFirmware <= wifiFirmwareVersion
  );
}
