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
  m_COMPortCount: { told: 'COM_PORTCOUNT', before: { Medrix4: 1, Medrix3: 1 } },
  m_CurrentPumpCount: { told: 'GETCURRENTPUMPCOUNT', before: { Medrix4: 16, Medrix3: 16 } },
  m_CurrentPumpGroupCount: { told: 'GETCURRENTPUMPGROUPCOUNT', by: ['Medrix4'] },
  m_DigitalInputCount: { told: 'GETDIGITALINPUTCOUNT' },
  m_DosingPumpCount: { told: 'GETDOSINGPUMPCOUNT', before: { Medrix4: 16, Medrix3: 16, Roder2: 16, Zuzud3: 16 } },
  m_FeedpauseCount: { told: 'GETFEEDPAUSECOUNT', before: { KQ7: 4 } },
  m_FlowSensorCount: { told: 'GETFLOWSENSORCOUNT' },
  m_IlluminationCount: { told: 'GETILLUMINATIONCOUNT', before: { Medrix4: 32, Medrix3: 32, KQ7: 9, KQ8: 13 } },
  m_LevelSensorControlCount: { told: 'GETLEVELSENSORCONTROLCOUNT' },
  m_LevelSensorInputCount: { told: 'GETLEVELSENSORINPUTCOUNT' },
  m_MaintenanceCount: { told: 'GETMAINTENANCECOUNT', before: { KQ7: 4, KQ8: 4 } },
  m_OneToTenVIntCount: { told: 'GETONTETOTENVINTCOUNT', by: ['MedrixMini'], before: { Medrix4: 32, Medrix3: 30 } },
  m_ProgLogicCount: { told: 'GETPROGLOGICCOUNT', before: { Medrix4: 32, Medrix3: 32 } },
  m_ReminderCount: { told: 'GETREMINDERCOUNT', before: { Medrix4: 16, Medrix3: 16 } },
  m_SensorCount: { told: 'GETSENSORCOUNT', before: { Medrix4: 32, Medrix3: 32 } },
  m_StirrerCount: { before: { Medrix4: 16, Medrix3: 16, Roder2: 16, Zuzud3: 16 } },
  m_SwitchchannelsCount: {
    told: 'GETSWITCHCOUNT',
    by: ['Medrix4', 'MedrixMini'],
    before: { Medrix4: 64, Medrix3: 64 },
  },
  m_TimerCount: { told: 'GETTIMERCOUNT', before: { Medrix4: 32, Medrix3: 32, Roder2: 32, Zuzud3: 32 } },
  m_VariableIlluminationCount: { told: 'GETVARIABLEILLUMINATIONCOUNT', before: { Medrix4: 16, Medrix3: 8, KQ7: 16 } },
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
