import { commandTo } from '@app/feature/command-to';
import { isLargeController } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { Observable } from 'rxjs';

/** Something that a device behind an interface can be told to do from now on. */
export interface DeviceFunction {
  /** With which its texts are found. */
  readonly name: string;
  readonly command: number;
  /** The second time undoes the first. */
  readonly isToggle?: boolean;
}

export interface ProgrammableDevice {
  readonly name: string;
  readonly code: 'PROGRAM_LED_LIGHT' | 'PROGRAM_PTC';
  readonly functions: readonly DeviceFunction[];
}

const LAMP: readonly DeviceFunction[] = [
  { name: 'SWAP_CHANNEL', command: 75, isToggle: true },
  { name: 'FLASH_ALL', command: 125 },
  { name: 'FLASH_1', command: 175 },
  { name: 'FLASH_2', command: 225 },
  { name: 'MOON_DARKBLUE', command: 100 },
  { name: 'MOON_LIGHTBLUE', command: 150 },
  { name: 'MOON_BLUEWHITE', command: 200 },
];
const DRIVER: readonly DeviceFunction[] = [
  { name: 'FLASH_ALL', command: 127 },
  { name: 'FLASH_1', command: 178 },
  { name: 'FLASH_2', command: 229 },
  { name: 'FLASH_50', command: 102 },
  { name: 'FLASH_75', command: 153 },
  { name: 'FLASH_100', command: 204 },
  { name: 'FLASH_SWITCH', command: 255, isToggle: true },
];
const INVERTIBLE_DRIVER: readonly DeviceFunction[] = [
  { name: 'INVERT_OUTPUT_SIGNAL', command: 76, isToggle: true },
  ...DRIVER,
];
const PTC: readonly DeviceFunction[] = [
  { name: 'SWAP_CHANNEL', command: 2, isToggle: true },
  { name: 'SILENT_MODE_ACTIVE', command: 3 },
  { name: 'SILENT_MODE_INACTIVE', command: 4 },
];

const DEVICES: readonly ProgrammableDevice[] = [
  { name: 'MEDRIX_GLIM', code: 'PROGRAM_LED_LIGHT', functions: LAMP },
  { name: 'LIRRA_GLIM', code: 'PROGRAM_LED_LIGHT', functions: DRIVER },
  { name: 'DIODRIVE4ACTIVE', code: 'PROGRAM_LED_LIGHT', functions: DRIVER },
  { name: 'DIODRIVE4PASSIVE', code: 'PROGRAM_LED_LIGHT', functions: INVERTIBLE_DRIVER },
  { name: 'DIODRIVE4V2', code: 'PROGRAM_LED_LIGHT', functions: INVERTIBLE_DRIVER },
  { name: 'PTC', code: 'PROGRAM_PTC', functions: PTC },
];

/** What a controller can program. */
export const programmableDevices = (device: QuarvDevice): readonly ProgrammableDevice[] =>
  DEVICES.filter(({ code }) => code !== 'PROGRAM_PTC' || isLargeController(device));

/** Emits once the controller has taken the command. What the device behind it makes of that, nobody tells. */
export const program = (
  device: QuarvDevice,
  { code }: ProgrammableDevice,
  { command, isToggle }: DeviceFunction,
): Observable<true> => commandTo(device, { code }, 0, command, isToggle ? 'start' : 'repeat');
