import { isWriting } from '@core/model/wifi-module-status';

/** The steps of both wizards, in the order of their slides. Their names are parts of the texts' keys. */
export enum FirmwareWizardStep {
  FIRMWARE_INFO,
  NETWORK_MODULE_REQUIREMENTS,
  AUTHPARAMS,
  UPDATE_WARNINGS,
  BACKUP_SETTINGS,
  FIRMWARE_SELECTION,
  FIRMWARE_UPLOAD,
  FIRMWARE_INSTALLATION_PREPARATION,
  FIRMWARE_INSTALLATION,
  UPDATE_ERROR,
  FIRMWARE_INSTALLATION_DONE,
}

const {
  UPDATE_WARNINGS,
  FIRMWARE_UPLOAD,
  FIRMWARE_INSTALLATION_PREPARATION: PREPARATION,
  FIRMWARE_INSTALLATION: INSTALLATION,
  UPDATE_ERROR: ERROR,
  FIRMWARE_INSTALLATION_DONE: DONE,
} = FirmwareWizardStep;

type Phase = 'opening' | 'transfer' | 'installation';

/** Codes that a module tells of the update of its device. Others lie between them. */
const IDLE = 0;
export const UNKNOWN = 999;
export const TRANSFERRED = 199;

/** Where a code leads; nothing: it is read again. Each row holds up to its code, from the one before. */
const NEXT: readonly ({ readonly upTo: number } & Partial<Record<Phase, FirmwareWizardStep>>)[] = [
  { upTo: IDLE, opening: UPDATE_WARNINGS },
  { upTo: 198, opening: FIRMWARE_UPLOAD },
  { upTo: TRANSFERRED, opening: PREPARATION, transfer: PREPARATION },
  { upTo: 498, opening: INSTALLATION, transfer: INSTALLATION },
  { upTo: 900, opening: DONE, transfer: DONE, installation: DONE },
  { upTo: 998, opening: ERROR, transfer: ERROR, installation: ERROR },
  { upTo: UNKNOWN, opening: UPDATE_WARNINGS },
];

/** How long a transfer may take to begin, and an installation to come to its next code, in milliseconds. */
const LONGEST_WAIT = { opening: Infinity, transfer: 60_000, installation: 240_000 };

interface Before {
  /** The code before this one. */
  readonly code: number;
  /** For how long nothing new has come. */
  readonly waited: number;
}

/** The step to which a module's code leads; nothing as long as it has to be read again. */
export function stepAfter(
  phase: Phase,
  code: number,
  { code: before, waited }: Before = { code, waited: 0 },
): FirmwareWizardStep | undefined {
  // A transfer takes as long as it takes, once it has begun.
  const isLate = waited > LONGEST_WAIT[phase] && (phase !== 'transfer' || isIdle(code));
  // The module has lost its way, and the device its firmware.
  const isLost = phase === 'installation' && code === IDLE && before >= 200;
  return isLate || isLost ? ERROR : NEXT.find(({ upTo }) => code <= upTo)?.[phase];
}

export const isIdle = (code: number): boolean => code === IDLE || code === UNKNOWN;

/** The device would be left without firmware if that ended now, or the module without its own content. */
export const isBusy = (code: number): boolean => isWriting(code) || (code >= 500 && code < 599);

const TITLES: readonly [from: number, name: string][] = [
  [950, 'ERROR_UNKNOWN'],
  [930, 'ERROR_STREAM_FILE_TO_QUARVDEVICE'],
  [920, 'ERROR_QUARVDEVICE_STARTDOWNLOADMODE'],
  [910, 'ERROR_HTTP_FILE_DOWNLOAD_MHX'],
  [499, 'ERROR_OK'],
  [400, 'STREAM_FILE_TO_QUARVDEVICE_BEGIN'],
  [300, 'QUARVDEVICE_FLASHERASE_BEGIN'],
  [200, 'QUARVDEVICE_STARTDOWNLOADMODE_BEGIN'],
  [1, 'HTTP_FILE_DOWNLOAD_MHX_BEGIN'],
];

/** The key of what a code means in words. */
export function getStatusModuleUpdateFirmwareHostAsString(code = UNKNOWN): string {
  const [, name = 'ERROR_UNKNOWN'] = TITLES.find(([from]) => code >= from) ?? [];
  return `QUARV_DEVICE_FIRMWARE_UPDATE.STATUS.${name}.TITLE`;
}
