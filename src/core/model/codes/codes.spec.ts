// @vitest-environment node

import { describe, expect, it } from 'vitest';
import { Family } from '../family';
import { BANK_SHAPES, type BankShape } from './bank-shapes';
import { CodeParaType } from './codes-paras';
import { codeOfParameter, FAMILY_CODES, GENERIC_CODE_MAP } from './generic-code-map';
import { GENERIC_CODES } from './generic-codes';
import { GENERIC_BLOCKSIZES, GENERIC_DEFS } from './generic-defs';
import { GENERIC_PARAMETERS } from './generic-parameters';
import * as lookups from './lookups';
import { PARAMETER_LIMITS } from './parameter-limits';
import type { Parameter } from './parameter';

const { Roder2, Medrix4, Medrix3, KQ7, MedrixMini, Zuzud3, KQ8 } = Family;
const FAMILIES = [Roder2, Medrix4, Medrix3, KQ7, MedrixMini, Zuzud3, KQ8];

function codesOfShape({ first, blocksize, countInOneBank, bankCount }: BankShape): number[] {
  const inOneBank = blocksize * countInOneBank;
  return Array.from(
    { length: inOneBank * bankCount },
    (_, i) => first + 1000 * Math.floor(i / inOneBank) + (i % inOneBank),
  );
}

describe('code tables', () => {
  it.each(FAMILIES)('give every parameter of family %i codes of its own, over all banks', (family) => {
    const owners = new Map<number, string>();
    const clashes: string[] = [];
    const take = (code: number, owner: string) => {
      if (owners.has(code)) clashes.push(`${code}: ${owners.get(code)} and ${owner}`);
      owners.set(code, owner);
    };

    const shapes = BANK_SHAPES[family];
    for (const shape of shapes) {
      for (const code of codesOfShape(shape)) take(code, `the block at ${shape.first}`);
      // The layout word has a byte for each number, and its code lies 20000 above the first one.
      expect(Math.max(shape.blocksize, shape.countInOneBank, shape.bankCount)).toBeLessThan(256);
      expect(shape.first).toBeLessThan(20000);
    }

    const inFirstBlock = (code: number) =>
      shapes.some(({ first, blocksize }) => code >= first && code < first + blocksize);
    const named = Object.entries(FAMILY_CODES[family].codes).filter(([name]) => name.startsWith('CODE_'));
    const members = new Map<number, string>();
    for (const [name, code] of named) {
      if (/SPF1_STRING|GETLEVELSENSORCOUNT/.test(name)) continue; // second names of a code
      if (/VALUE2_|(START|DURATION)[234]$/.test(name)) continue; // members of a later block
      if (!inFirstBlock(code)) take(code, name);
      else if (members.has(code)) clashes.push(`${code}: ${members.get(code)} and ${name}`);
      members.set(code, name);
    }
    expect(clashes).toEqual([]);
  });

  it('key every parameter differently', () => {
    const keys = GENERIC_CODE_MAP.map(({ GenericCode }) => GenericCode);
    expect(keys.filter((key, i) => keys.indexOf(key) !== i)).toEqual([]);
  });

  it('keep the sensor block in the order in which a settings backup walks it', () => {
    const first = GENERIC_CODES.CODE_GENERIC_SENSORPARA1_CAL1VALUE;
    const blocksize = { [Medrix4]: 26, [Medrix3]: 24, [MedrixMini]: 24 };
    for (const [family, size] of Object.entries(blocksize)) {
      const walked = Array.from({ length: size }, (_, r) => lookups.getDeviceDependentCode(Number(family), first + r));
      expect(walked).toEqual(Array.from({ length: size }, (_, r) => (walked[0] ?? -1) + r));
    }
  });
});

describe('parameters of the families', () => {
  const controllers = [Medrix4, Medrix3, MedrixMini];
  const withPumps = [Roder2, Medrix4, Medrix3, Zuzud3];
  const withLight = [...controllers, KQ7, KQ8];
  const withWifi = FAMILIES.filter((family) => family !== Medrix3);

  it.each<[Family[], RegExp]>([
    [
      FAMILIES,
      /^(FIRMWAREVERSION|PRODUCTID|SERIALNUMBER|ADDRESS|DATE|TIME|PIN|MYQUARV_\w+|MEMORYSTATE|VALIDATIONKEY)$/,
    ],
    [FAMILIES, /^(MULTIPLECODEINFO_0|INVOKESPECIALFUNCTION|UPDATECOMMUNICATIONSETTINGS)$/],
    [[...withPumps, MedrixMini], /^(TIMER1_(PROPS|DAYOFFSET|DOW_INT|START1|END1)|LEVELSENSOR\w+)$/],
    [[...withPumps, MedrixMini], /^(SENSOR|LEVELCONTROL|MISC)ALARMMASK$/],
    [withPumps, /^(TIMER1_(RATEPERDOSING|FLOWRATE)|TIMERDESCRIPTION1|STIRRER\w+|MXB\w+|DOSER\w+)$/],
    [withPumps, /^(CALIBRATION_(STATE|ACTADC|TIMEOUT)|IONW_(?!PELSENSOR1_SERIAL)\w+)$/],
    [withPumps, /^DOSINGPUMP1_(?!START9|RATE9|OPERATIONMODE)\w+$/],
    [controllers, /^(SENSORPARA1_(?!CHARTRANGE|SENSORID)\w+|SWITCHPLUG1_FUNCTION|SP_\w+|MEM1_\w+|REMINDERMASK)$/],
    [controllers, /^(FEEDPAUSE\w+|1TO10V\w+|PROGRAM_\w+|DISPLAY_(?!BRIGHT|DARK)\w+)$/],
    [[Medrix4, Medrix3], /^(DESCRIPTIONS_\w+|EMAIL1_\w+|SMTP_\w+|DYNAMICNOMINALVALUE1_\w+|DIGITAL\w+|SETDIGPB\w+)$/],
    [[Medrix4, Medrix3], /^(PROGLOGIC1_\w+|MODUL0\w+|SENDMODULECMD|SLOTCOUNT)$/],
    [withLight, /^(ILLUMINATION1_(TIME1|BRIGHTNESS1|PROPS|ACTPERCENT|OHM)|OPMODE|LIGHTSCENETESTTIME)$/],
    [[Medrix4, MedrixMini, KQ7, KQ8], /^ILLUMINATION1_RADIATIONPOWER$/],
    [[Medrix4, MedrixMini], /^(ILLUMINATION1_COLOR|FEEDER\w+)$/],
    [[Medrix4, Medrix3, KQ7, KQ8], /^WIRELESS_ADDRESS_CHANNEL$/],
    [withWifi, /^WIFI_(?!ESPCHIPMODEL|STA_IPA_DNS2|ETH_)\w+$/],
    [[Medrix4, KQ8, Zuzud3], /^WIFI_(ESPCHIPMODEL|STA_IPA_DNS2|ETH_\w+)$/],
    [[Medrix4, MedrixMini, Roder2, Zuzud3], /^PN_\w+$/],
    [[Medrix4, KQ7, KQ8], /^LIGHTSCENE(?!TEST)\w+$/],
    [[Medrix4, KQ7], /^(CTOUCH\w+|CALIBRATECTOUCH)$/],
    [[Medrix4], /^(QCP_\w+|CURRENTCONTROL_GROUP\w+|SP1_OHM|SWITCHPLUG1_PROPS2|DOSINGPUMP1_(START9|RATE9))$/],
    [[Medrix4], /^(UPDATEEMAILSETTINGS|SENSORPARA1_CHARTRANGE|CALIBRATION_BUFFERTEMP)$/],
    [[Medrix3], /^(ILLUMINATIONCOLOR1|WEBCAM_\w+)$/],
    [[KQ7, KQ8], /^(WIRELESS_MODE|ILLUMINATIONTIMEOFFSETMASTER|ILLUMINATION1_LIGHTSOURCEID)$/],
  ])('only %j have %s', (families, names) => {
    const parameters = GENERIC_PARAMETERS.filter((parameter) => names.test(parameter));
    expect(parameters).not.toEqual([]);
    for (const parameter of parameters) {
      const having = FAMILIES.filter((family) => codeOfParameter(family, parameter) >= 0);
      expect([parameter, ...having]).toEqual([parameter, ...families.toSorted((a, b) => a - b)]);
    }
  });
});

describe('lookups', () => {
  it('translate keys for the connected family, and shift only what it has', () => {
    const { CODE_GENERIC_WIRELESS_MODE, CODE_GENERIC_FEEDER1_STATE } = GENERIC_CODES;
    expect(CODE_GENERIC_FEEDER1_STATE).toBe(10451);
    expect(lookups.getDeviceDependentCode(Medrix4, CODE_GENERIC_FEEDER1_STATE, 1000)).toBe(11451);
    expect(lookups.getDeviceDependentCode(Medrix3, CODE_GENERIC_FEEDER1_STATE, 1000)).toBe(-1);
    expect(lookups.getDeviceDependentCode(Medrix4, CODE_GENERIC_WIRELESS_MODE, 5)).toBe(-1);
    expect(lookups.getDeviceDependentCode(KQ7, -1, 1000)).toBe(-1);
    // The names of the timers and of the illumination channels begin at slots of the descriptions.
    expect(lookups.getDeviceDependentCode(Medrix3, GENERIC_CODES.CODE_GENERIC_TIMERDESCRIPTION1, 3)).toBe(18155);
    expect(lookups.getDeviceDependentCode(Medrix4, GENERIC_CODES.OFFSET_GENERIC_DESCRIPTIONS_ILLUMINATION, 1)).toBe(33);

    const { CODE_GENERIC_DESCRIPTIONS_FEEDER_OFFSET: feeders, CODE_GENERIC_DESCRIPTIONS_SENSOR_OFFSET: sensors } =
      GENERIC_DEFS;
    expect(FAMILIES.map((family) => lookups.getDeviceDependentDefs(family, feeders, 5))).toEqual([
      -1, 349, -1, -1, -1, -1, -1,
    ]);
    expect(lookups.getDeviceDependentDefs(Medrix3, sensors)).toBe(0);
    expect(lookups.getDeviceDependentDefs(MedrixMini, GENERIC_DEFS.CODE_GENERIC_ILLUMINATIONPOINTSCOUNT)).toBe(16);

    const { CODE_GENERIC_BLOCKSIZE_IONW_PELSENSORS: ionSensors } = GENERIC_BLOCKSIZES;
    expect(FAMILIES.map((family) => lookups.getDeviceDependentBlockSize(family, ionSensors))).toEqual([
      4, 3, 3, -1, -1, 4, -1,
    ]);
  });

  it('describe parameters in copies of the caller', () => {
    const time = GENERIC_CODES.CODE_GENERIC_ILLUMINATION1_TIME1;
    const fifth = lookups.getDeviceDependentCodeParas(Medrix3, time, 1000)!;
    expect(fifth).toMatchObject({ Code: 1362, Min: 0, Max: 1439, MinFirmware: 0, MaxFirmware: 65535, Precision: 0 });
    fifth.Max = 1;
    expect(lookups.getDeviceDependentCodeParas(Medrix3, time)).toMatchObject({ Code: 362, Max: 1439 });
    expect(lookups.getDeviceDependentCodeParas(Zuzud3, time)).toBeUndefined();

    const list = lookups.getDeviceDependentCodeStructArray(KQ8);
    list.forEach((description) => (description.Max = 1));
    expect(lookups.getDeviceDependentCodeParas(KQ8, time)?.Max).toBe(1439);
  });

  it('know from which firmware on a family has a parameter', () => {
    const since = (family: Family, parameter: keyof typeof GENERIC_CODES) =>
      lookups.getDeviceDependentCodeParas(family, GENERIC_CODES[parameter])?.MinFirmware;
    expect([Roder2, Medrix4, Medrix3, Zuzud3].map((f) => since(f, 'CODE_GENERIC_IONW_SENSORPERFORMANCE'))).toEqual([
      138, 726, 644, 0,
    ]);
    expect([Medrix4, KQ7, KQ8].map((f) => since(f, 'CODE_GENERIC_LIGHTSCENE1_PERCENT'))).toEqual([731, 109, 109]);
    expect(since(Medrix3, 'CODE_GENERIC_SMTP_ACCESSMODE')).toBe(604);
    expect(since(MedrixMini, 'CODE_GENERIC_ILLUMINATION1_COLOR')).toBe(118);
  });

  it('describe as many parameters of each kind as the devices have', () => {
    const kinds = (family: Family) => {
      const types = lookups.getDeviceDependentCodeStructArray(family).map(({ Type }) => Type);
      return [0, 1, 2, 3, 4, 5].map((type: CodeParaType) => types.filter((other) => other === type).length);
    };
    expect({
      Medrix3: kinds(Medrix3),
      MedrixMini: kinds(MedrixMini),
      KQ7: kinds(KQ7),
      KQ8: kinds(KQ8),
      Roder2: kinds(Roder2),
      Zuzud3: kinds(Zuzud3),
    }).toEqual({
      Medrix3: [93, 15, 20, 3, 2, 3],
      MedrixMini: [62, 8, 6, 3, 0, 5],
      KQ7: [65, 2, 6, 2, 0, 5],
      KQ8: [93, 2, 6, 2, 0, 7],
      Roder2: [62, 8, 5, 0, 0, 3],
      Zuzud3: [73, 8, 5, 0, 0, 3],
    });
    // Limits under a mistyped name would be lost silently.
    const unknown = Object.keys(PARAMETER_LIMITS).filter((name) =>
      FAMILIES.every((f) => codeOfParameter(f, name as Parameter) < 0),
    );
    expect(unknown).toEqual([]);
  });
});
