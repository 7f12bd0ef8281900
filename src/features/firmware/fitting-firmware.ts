import { Family } from '@core/model/family';
import { familyOfModel } from '@core/model/family-of-model';
import { MXBDefs } from '@core/model/mxb-defs';
import { MXBDeviceInfo } from '@core/model/mxb-device-info';
import { type Firmware, FirmwareFileError, isStart, readFirmware } from './firmware-records';

/** Reads a file for a type of device on the bus. Fails with the reason for which it must not be installed there. */
export async function firmwareForBus(type: number, text: string, told?: (part: number) => void): Promise<Firmware> {
  const firmware = await readFirmware(text, told);
  const isForType = MXBDeviceInfo.checkDeviceTypeByFilename(type, firmware.name) && firmware.version !== undefined;
  if (!isForType) throw new FirmwareFileError('OTHER_DEVICE');
  if (!firmware.records.some(isStart)) throw new FirmwareFileError('INCOMPLETE', 'start');
  return firmware;
}

/** The same for a model whose Wi-Fi module installs it. */
export async function firmwareForModel(model: number, text: string): Promise<Firmware> {
  const firmware = await readFirmware(text);
  const { MXB_DEVICETYPE_MEDRIX_4 } = MXBDefs.DeviceTypes;
  // How the files of the other families are named isn't known: only that they have none of these names.
  const isForModel =
    familyOfModel(model) === Family.Medrix4
      ? MXBDeviceInfo.checkDeviceTypeByFilename(MXB_DEVICETYPE_MEDRIX_4, firmware.name)
      : !MXBDeviceInfo.isOfKnownFiles(firmware.name);
  if (!isForModel) throw new FirmwareFileError('OTHER_DEVICE');
  return firmware;
}

/** The key of the text that tells people why. */
export function textOfFault(error: unknown): string {
  const isForOther = error instanceof FirmwareFileError && error.fault === 'OTHER_DEVICE';
  return `FIRMWARE_UPDATE_WIZARD_MXB.SLIDE_CHECK_FIRMWARE.${isForOther ? 'ERROR_OTHER_DEVICE' : 'ERROR_FILE'}`;
}
