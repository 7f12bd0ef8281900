import { MEDRIX4_CODES } from '@core/model/codes/medrix4-codes';
import { MEDRIXMINI_CODES } from '@core/model/codes/medrix-mini-codes';
import { Family } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { ParameterRecord } from './parameter-file';

const {
  CODE_MEDRIX4_DYNAMICNOMINALVALUE1_SOURCETYPE: NOMINAL_VALUES,
  CODE_MEDRIX4_DYNAMICNOMINALVALUE2_RESERVED4: NOMINAL_VALUES_END,
  CODE_MEDRIX4_DYNAMICNOMINALVALUE1_SOURCETYPE_724: NOMINAL_VALUES_724,
  CODE_MEDRIX4_MAINTENANCE1_LIRRALBMXBBRIGHTNESS: BRIGHTNESS,
  CODE_MEDRIX4_MAINTENANCE1_LIRRALBMXBBRIGHTNESS_724: BRIGHTNESS_724,
} = MEDRIX4_CODES;

const BANK = 1000;
const BANKS = 4;
/** With this firmware the large controllers got new codes for some settings, in each of four banks. */
const MOVED_WITH = 724;
const MOVES = [
  { before: NOMINAL_VALUES, since: NOMINAL_VALUES_724, length: NOMINAL_VALUES_END - NOMINAL_VALUES + 1 },
  { before: BRIGHTNESS, since: BRIGHTNESS_724, length: 1 },
];

/** With this one the small controllers began to keep the light source of each channel in the same word as its effects. */
const LIGHT_SOURCES_WITH = 118;
const LIGHT_CHANNELS = 16;
const NO_LIGHT_SOURCE = 0xff00;

/** Puts a setting from a file where the device has it, which may have another firmware than the one that the file is from. */
export function asDeviceHasIt(device: QuarvDevice, fileVersion: number): (record: ParameterRecord) => ParameterRecord {
  const { family, firmwareVersion = 0 } = device;
  const checkSoftwareChange = (threshold: number) => firmwareVersion >= threshold !== fileVersion >= threshold;
  if (family === Family.Medrix4 && checkSoftwareChange(MOVED_WITH)) return moved(firmwareVersion >= MOVED_WITH);
  if (family === Family.MedrixMini && checkSoftwareChange(LIGHT_SOURCES_WITH)) return withoutLightSource;
  return (record) => record;
}

const moved = (isNewer: boolean) => (record: ParameterRecord) => {
  for (const { before, since, length } of MOVES) {
    const [from, to] = isNewer ? [before, since] : [since, before];
    const place = (record.Code - from) % BANK;
    const isMoved = record.Code >= from && record.Code < from + BANKS * BANK && place < length;
    if (isMoved) return { ...record, Code: record.Code - from + to };
  }
  return record;
};

function withoutLightSource(record: ParameterRecord): ParameterRecord {
  const { Code, Value } = record;
  const place = Code - MEDRIXMINI_CODES.CODE_MDXMINI_ILLUMINATION1_SIMULATIONMASK_LIGHTSOURCEID;
  const channel = place / MEDRIXMINI_CODES.BLOCKSIZE_MDXMINI_ILLUMINATIONCHANNEL;
  const isChannel = Number.isInteger(channel) && channel >= 0 && channel < LIGHT_CHANNELS;
  return isChannel && typeof Value === 'number' ? { ...record, Value: Value | NO_LIGHT_SOURCE } : record;
}
