// @vitest-environment node

import { describe, expect, it } from 'vitest';
import { Family } from '../family';
import { BANK_SHAPES, type BankShape } from './bank-shapes';
import { codeOfParameter, FAMILY_CODES } from './generic-code-map';
import type { Parameter } from './parameter';
import { firstFirmwareWith, typeOfCode } from './parameter-values';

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
});

describe('parameters of the families', () => {
  const controllers = [Medrix4, Medrix3, MedrixMini];
  const withPumps = [Roder2, Medrix4, Medrix3, Zuzud3];
  const withWifi = FAMILIES.filter((family) => family !== Medrix3);

  it.each<[Family[], string]>([
    [FAMILIES, 'FIRMWAREVERSION FIRMWAREDATE PRODUCTID SERIALNUMBER DATE TIME MYQUARV_ID MYQUARV_PROPS MEMORYSTATE'],
    [FAMILIES, 'MULTIPLECODEINFO_0 INVOKESPECIALFUNCTION UPDATECOMMUNICATIONSETTINGS'],
    [FAMILIES.filter((family) => family !== KQ7), 'AUTOTIMESETSOURCE'],
    [[...withPumps, MedrixMini], 'TIMER1_PROPS LEVELSENSORCONTROL1_PROPS SENSORALARMMASK'],
    [withPumps, 'TIMERDESCRIPTION1 STIRRER1_PROPS MXBSERIALNUMBER DOSERALARMMASK CALIBRATION_STATE DOSINGPUMP1_PROPS'],
    [withPumps, 'IONW_PROPS KHW_PROPS KHW_MEASUREMENTSPERDAY'],
    [controllers, 'SENSORPARA1_PROPS SWITCHPLUG1_FUNCTION SP_STATE SP_MANU SP_CURRENT_HIGHRES 1TO10VINT_1_X_VOLTAGE'],
    [controllers, 'FEEDPAUSE1_DURATION FEEDPAUSE1_MODE MEM1_DAYS REMINDERMASK DISPLAY_SHOWMASK1'],
    [controllers, 'MAINTENANCE1_SPSELMASK_1_16 MAINTENANCE1_SPSTATEMASK_1_16 MAINTENANCE1_ONETOTENSELMASK_1_16'],
    [[Medrix4, Medrix3], 'DESCRIPTIONS_START EMAIL1_RECIPIENT1 SMTP_SENDER SMTP_USERNAME DIGITALINPUT1_FUNCTION'],
    [[...controllers, KQ7, KQ8], 'ILLUMINATION1_TIME1 ILLUMINATION1_ACTPERCENT ILLUMINATIONALL_ACTPROMILLE OPMODE'],
    [[...controllers, KQ7, KQ8], 'ILLUMINATION1_SIMULATIONMASK_LIGHTSOURCEID MAINTENANCE1_TIMEOUT'],
    [[...controllers, KQ8], 'ILLUMINATIONALL_ACTPERCENT'],
    [[Medrix4, MedrixMini, KQ7, KQ8], 'ILLUMINATION1_RADIATIONPOWER'],
    [[Medrix4, Medrix3, KQ7, KQ8], 'WIRELESS_ADDRESS_CHANNEL'],
    [[Medrix4, KQ7, KQ8], 'LIGHTSCENE1_PERCENT'],
    [[KQ7, KQ8], 'WIRELESS_MODE ILLUMINATIONTIMEOFFSETMASTER'],
    [[Medrix4, MedrixMini], 'ILLUMINATION1_COLOR FEEDER1_PROPS FEEDER1_CAPACITY FEEDER1_FILLINGLEVEL FEEDER1_STATE'],
    [withWifi, 'WIFI_MODE WIFI_STA_IPA_DNS'],
    [[Medrix4, KQ8, Zuzud3], 'WIFI_ESPCHIPMODEL WIFI_ETH_MODE'],
    [[Medrix4, MedrixMini, Roder2, Zuzud3], 'PN_EVENTNEWMASK'],
    [[Medrix4], 'QCP_SERIALNUMBER_SETFLASHADDRESS SP1_OHM SENSORPARA1_CHARTRANGE'],
    [[Medrix3], 'WEBCAM_ADDRESS1'],
  ])('only %j have %s', (families, names) => {
    for (const parameter of names.split(' ')) {
      const having = FAMILIES.filter((family) => codeOfParameter(family, parameter as Parameter) >= 0);
      expect([parameter, ...having]).toEqual([parameter, ...families.toSorted((a, b) => a - b)]);
    }
  });
});

it('knows from which firmware on a family has a parameter, whatever it calls it', () => {
  const since = (family: Family, parameter: Parameter) => firstFirmwareWith(family, codeOfParameter(family, parameter));
  expect([Roder2, Medrix4, Medrix3, Zuzud3].map((f) => since(f, 'IONW_SENSORPERFORMANCE'))).toEqual([138, 726, 644, 0]);
  expect([Medrix4, MedrixMini].map((f) => since(f, 'FEEDER1_PROPS'))).toEqual([740, 0]);
  expect([Medrix4, MedrixMini].map((f) => typeOfCode(f, codeOfParameter(f, '1TO10VINT_1_X_VOLTAGE')))).toEqual([
    'bytes',
    'bytes',
  ]);
});
