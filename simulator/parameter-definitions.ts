import { BANK_SHAPES, type BankShape } from '@core/model/codes/bank-shapes';
import { codeOfParameter, FAMILY_CODES } from '@core/model/codes/generic-code-map';
import { descriptionOfCode } from '@core/model/codes/lookups';
import { getParaDefsFileName } from '@core/model/definition-file';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { SimulatedDevice, Value } from './device-types';
import { familyOf } from './identity';
import { urlOf } from './servers';

/** Measured and counted values, clocks, commands, and who the device is. The sensors have a file of their own. */
const NO_SETTINGS = [
  /^(SENSORPARA|MXB_|MXB(SERIALNUMBER|VALIDATIONKEY)|MODUL|FILE|GET|SET|SEND|UPDATE|INVOKE|PROGRAM_|CALIBRATION_|DALI_)/,
  /^(SCREENLINE|PWM0|READ|SWMMXB|CANTRANS|AUX_|IONW_DELTA|KHW_(EXTMEM|USED)|MEASTOKEN|MEASUREMENT_INC|MULTIPLECODE)/,
  /^(DATE|TIME|OPMODE|ADDRESS|SERIALNUMBER|VALIDATIONKEY|QUARVAPI|RESETCAUSE|FREESTACK|STARTDOWNLOAD|HF_CONFIG)$/,
  /^(MYQUARV_(ID|KEEPALIVETIME)|(FIRM|SOFT)WAREDATE|CALIBRATECTOUCH|WEBSERVER_DELETEOWNFILES|COM_PORTCOUNT|SLOTCOUNT)$/,
  /^WIFI(MODULETYPE|_(RESET|ENABLE|FIRMWAREVERSION|ESPCHIPMODEL|WPSSTART|CLEAR\w+|PREPARE\w+|RSSIDBM))$/,
  /^(DOSINGPUMP1_(CALIBRATION|RESERVED)|ILLUMINATION1_RES\d|USEDPUMPSCOUNT|USEDSTEPPERTYPE|LEVELINPUTSFORFLOWMASK)$/,
  /^QCP_(FLASH|SEND|SERIAL)|^LIGHTDEMO_(RGB_)?ACTIVE|(^|_)ACT(?!IVE|IVATIONDETAILS)|TEST|LAST(ERROR|MEASUREMENT|UPDATE|SFORDAYS)/,
  /(STATES?|STATUS|PWMVALUE|ARMMASK|WARNINGMASK|REMINDERMASK|OHM|CURRENTIP|ISPOWERCUT|VOLTAGE|FREQUENCY|_MANU|PORTTYPE)$/,
  /(FILLINGLEVEL|AMOUNT|CONTROLOUTPUT1?|REMAININGTIME|ISACTIVE|COMPLETE(INFO|STRING)|MANUFLASH)$/,
  /(CURRENT(ACTION|PERCENTS|_HIGHRES)|^REALTIMEINCLUDEHOUROFFSET)$/,
];

/** Some settings of the large controllers have other codes since this firmware. */
const MOVED_WITH = 724;

/** Settings that repeat together, by the codes of the first resource. */
interface Block {
  readonly shape: BankShape;
  readonly settings: readonly { label: string; code: number }[];
}

const once = (first: number, countInOneBank = 1): BankShape => ({ first, blocksize: 1, countInOneBank, bankCount: 1 });

const codesIn = ({ first, blocksize, countInOneBank, bankCount }: BankShape, code = first): number[] =>
  Array.from(
    { length: countInOneBank * bankCount },
    (_, i) => code + 1000 * Math.floor(i / countInOneBank) + (i % countInOneBank) * blocksize,
  );

/** What a backup of the device holds. */
function settingsOf(device: SimulatedDevice): Block[] {
  const { family, firmwareVersion } = identityOf(device);
  const { prefix, codes } = FAMILY_CODES[family];
  const isCurrent = (name: string) =>
    firmwareVersion < MOVED_WITH
      ? !name.endsWith(`_${MOVED_WITH}`)
      : codes[`${prefix}${name}_${MOVED_WITH}`] === undefined;
  const isSetting = (name: string) => isCurrent(name) && !NO_SETTINGS.some((others) => others.test(name));

  const names = new Map<number, string>();
  for (const [name, code] of Object.entries(codes))
    if (name.startsWith('CODE_') && !names.has(code)) names.set(code, name.replace(prefix, '').replace(/^CODE_/, ''));

  const start = codeOfParameter(family, 'DESCRIPTIONS_START');
  const descriptions = once(start, start < 0 ? 0 : codeOfParameter(family, 'DESCRIPTIONS_END') - start + 1);
  const blocks = BANK_SHAPES[family].map((shape) => {
    const first = names.get(shape.first) ?? '';
    const codes = isCurrent(first) ? Array.from({ length: shape.blocksize }, (_, place) => shape.first + place) : [];
    // Those without a name of their own go with the first one.
    const settings = codes
      .filter((code) => isSetting(names.get(code) ?? first))
      .map((code) => ({ code, label: names.get(code) ?? `${first}_${code - shape.first}` }));
    return { shape, settings };
  });
  const repeated = new Set(
    [descriptions, ...BANK_SHAPES[family]].flatMap((shape) =>
      codesIn(shape).flatMap((code) => Array.from({ length: shape.blocksize }, (_, place) => code + place)),
    ),
  );
  const others = [...names]
    .filter(([code, name]) => !repeated.has(code) && isSetting(name))
    .map(([code, label]) => ({ shape: once(code), settings: [{ code, label }] }));
  return [...others, ...blocks, { shape: descriptions, settings: [{ code: start, label: 'DESCRIPTION' }] }].filter(
    ({ shape, settings }) => settings.length && shape.countInOneBank,
  );
}

/** Every device tells its firmware and its product by the same codes. */
function identityOf(device: SimulatedDevice) {
  const [firmwareVersion, productId] = [Number(device.get(0)), Number(device.get(2))];
  return { firmwareVersion, productId, family: familyOf(productId) };
}

/** The maker's file that lists the settings of the device, and its name. */
export function definitionOf(device: SimulatedDevice): { name?: string; text: string } {
  const { firmwareVersion, productId } = identityOf(device);
  const lines = settingsOf(device).flatMap(({ shape, settings }) => {
    const records = settings.map(({ code, label }) => `${code}, CODE_${label}, ${written(emptyOf(device.get(code)))}`);
    const { blocksize, countInOneBank, bankCount } = shape;
    if (countInOneBank * bankCount === 1) return records;
    const sizes = [`BLOCKSIZE = ${blocksize}`, `BLOCKCOUNT = ${countInOneBank}`, `BANKCOUNT = ${bankCount}`];
    return ['[STARTBLOCK]', ...sizes, ...records, '[ENDBLOCK]'];
  });
  return { name: getParaDefsFileName(productId, firmwareVersion), text: lines.map((line) => `${line}\r\n`).join('') };
}

/** What comes in place of a file: none, a page that says sorry, or nothing at all. */
export type DefinitionFault = 'missing' | 'page' | 'silent';

/** The maker's server, with the files of these devices; false: the request is for something else. */
export function answersDefinition(
  devices: readonly SimulatedDevice[],
  faults: Readonly<Record<string, DefinitionFault>>,
  request: IncomingMessage,
  response: ServerResponse,
): boolean {
  const [, folder, asked = ''] = urlOf(request).pathname.split('/');
  if (folder !== 'ParaDefs') return false;
  const fault = faults[asked];
  const file = devices.map(definitionOf).find(({ name }) => name === asked);
  if (fault === 'page') response.end('<!doctype html><title>Sorry</title>');
  else if (fault === 'missing' || !file) response.writeHead(404).end();
  else if (fault !== 'silent') response.end(file.text, 'latin1');
  return true;
}

/** Gives every setting its default, and takes the names away. Which probes there are, the device finds anew. */
export function resetToFactory(device: SimulatedDevice): void {
  const { family } = identityOf(device);
  const sensors = BANK_SHAPES[family].find(({ first }) => first === codeOfParameter(family, 'SENSORPARA1_CAL1VALUE'));
  const found = (['SENSORPARA1_SENSORTYPE', 'SENSORPARA1_SENSORID'] as const).map((name) =>
    codeOfParameter(family, name),
  );
  const ofSensors = Array.from({ length: sensors?.blocksize ?? 0 }, (_, place) => sensors!.first + place)
    .filter((code) => !found.includes(code))
    .map((code) => ({ code }));
  for (const { shape, settings } of [
    ...settingsOf(device),
    ...(sensors ? [{ shape: sensors, settings: ofSensors }] : []),
  ])
    for (const { code } of settings) {
      const standard = descriptionOfCode(family, code)?.Default;
      for (const one of codesIn(shape, code)) {
        const empty = emptyOf(device.get(one));
        if (one !== 0 && one !== 2) device.set(one, empty === 0 ? Number(standard ?? 0) : empty);
      }
    }
}

function emptyOf(value: Value | undefined): Value {
  if (typeof value === 'string') return '';
  return typeof value === 'object' ? new Uint8Array(value.length) : 0;
}

const written = (value: Value): string => (typeof value === 'string' ? '""' : typeof value === 'object' ? '{}' : '0');
