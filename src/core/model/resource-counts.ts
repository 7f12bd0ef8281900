import { codeOfParameter } from './codes/generic-code-map';
import type { Parameter } from './codes/parameter';
import { Family, type FamilyName } from './family';

interface Count {
  /** The parameter with which a device tells how many it has. */
  told?: Parameter;
  /** The families that are asked; without it all that have the parameter. */
  by?: FamilyName[];
  /** How many there are until the device has told, and on families that don't; 0 where nothing is given. */
  before?: Partial<Record<FamilyName, number>>;
}

/** No device has more of anything. Whoever tells more is mistaken: the app would be busy with it for minutes. */
const MOST = 64;

export const plausibleCount = (told: number): number => Math.max(0, Math.min(told, MOST));

/** How many a device has of each resource, by the name of the device object's field. */
const COUNTS = {
  comPortCount: { told: 'COM_PORTCOUNT', before: { Medrix4: 1, Medrix3: 1 } },
  currentPumpCount: { told: 'GETCURRENTPUMPCOUNT', before: { Medrix4: 16, Medrix3: 16 } },
  currentPumpGroupCount: { told: 'GETCURRENTPUMPGROUPCOUNT', by: ['Medrix4'] },
  digitalInputCount: { told: 'GETDIGITALINPUTCOUNT' },
  dosingPumpCount: { told: 'GETDOSINGPUMPCOUNT', before: { Medrix4: 16, Medrix3: 16, Roder2: 16, Zuzud3: 16 } },
  feedpauseCount: { told: 'GETFEEDPAUSECOUNT', before: { KQ7: 4 } },
  flowSensorCount: { told: 'GETFLOWSENSORCOUNT' },
  illuminationCount: { told: 'GETILLUMINATIONCOUNT', before: { Medrix4: 32, Medrix3: 32, KQ7: 9, KQ8: 13 } },
  levelSensorControlCount: { told: 'GETLEVELSENSORCONTROLCOUNT' },
  levelSensorInputCount: { told: 'GETLEVELSENSORINPUTCOUNT' },
  maintenanceCount: { told: 'GETMAINTENANCECOUNT', before: { KQ7: 4, KQ8: 4 } },
  oneToTenVIntCount: { told: 'GETONTETOTENVINTCOUNT', by: ['MedrixMini'], before: { Medrix4: 32, Medrix3: 30 } },
  progLogicCount: { told: 'GETPROGLOGICCOUNT', before: { Medrix4: 32, Medrix3: 32 } },
  reminderCount: { told: 'GETREMINDERCOUNT', before: { Medrix4: 16, Medrix3: 16 } },
  sensorCount: { told: 'GETSENSORCOUNT', before: { Medrix4: 32, Medrix3: 32 } },
  stirrerCount: { before: { Medrix4: 16, Medrix3: 16, Roder2: 16, Zuzud3: 16 } },
  switchchannelsCount: {
    told: 'GETSWITCHCOUNT',
    by: ['Medrix4', 'MedrixMini'],
    before: { Medrix4: 64, Medrix3: 64 },
  },
  timerCount: { told: 'GETTIMERCOUNT', before: { Medrix4: 32, Medrix3: 32, Roder2: 32, Zuzud3: 32 } },
  variableIlluminationCount: { told: 'GETVARIABLEILLUMINATIONCOUNT', before: { Medrix4: 16, Medrix3: 8, KQ7: 16 } },
} satisfies Record<string, Count>;

export type ResourceCounts = Record<keyof typeof COUNTS, number>;

const counts = Object.entries(COUNTS) as [keyof ResourceCounts, Count][];

export function countsBeforeStart(family: Family): ResourceCounts {
  const name = Family[family] as FamilyName;
  return Object.fromEntries(counts.map(([field, { before }]) => [field, before?.[name] ?? 0])) as ResourceCounts;
}

/** The codes with which a device of the family tells its counts. */
export function countCodes(family: Family): Partial<ResourceCounts> {
  const name = Family[family] as FamilyName;
  const asked = counts.filter(([, { told, by }]) => told && (!by || by.includes(name)));
  return Object.fromEntries(asked.map(([field, { told }]) => [field, codeOfParameter(family, told!)]));
}
