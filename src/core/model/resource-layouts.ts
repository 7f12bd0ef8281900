import { codeOfParameter } from './codes/generic-code-map';
import { Family, type FamilyName } from './family';

interface Exceptions {
  /** The families of which this holds; without it all that have the parameter. */
  only?: FamilyName;
  /** The first firmware version with it, on families that haven't always had it. */
  from?: Partial<Record<FamilyName, number>>;
}

/**
 * The parameter with which the block of each repeated resource begins, by the name of the device object's field. Of two rows
 * for one field the later one holds.
 */
const FIRST_PARAMETERS = [
  ['m_COMPortResourceInfo', 'COM1_PORTTYPE'],
  ['m_CurrentPumpResourceInfo', 'CURRENTCONTROL_PUMP1_RES1'],
  ['m_CurrentPumpStateResourceInfo', 'CURRENTPUMP1_ACTPERCENT'],
  ['m_CurrentPumpState2ResourceInfo', 'CURRENTPUMP1_COMPLETEINFO'],
  ['m_CurrentPumpGroupResourceInfo', 'CURRENTCONTROL_GROUP1_NIGHTDECSTART'],
  ['m_CurrentPumpGroupResourceInfo', 'CURRENTCONTROL_GROUP1PUMPASSIGNMENTS'],
  ['m_CurrentPumpGroupStateResourceInfo', 'CURRENTGROUP1_ACTINTERVAL'],
  ['m_CurrentPumpGroupBlock2ResourceInfo', 'CURRENTCONTROL_GROUP5_NIGHTDECSTART'],
  ['m_DigitalInputResourceInfo', 'DIGITALINPUT1_FUNCTION'],
  ['m_DosingPumpBlock1ResourceInfo', 'DOSINGPUMP1_PROPS'],
  ['m_DosingPumpBlock2ResourceInfo', 'DOSINGPUMP1_CAPACITY', { only: 'Medrix3' }],
  ['m_DosingPumpBlock3ResourceInfo', 'DOSINGPUMP1_START9'],
  ['m_DosingPumpBlock3ResourceInfo', 'DOSINGPUMP1_CONTROLMODE', { only: 'Medrix3' }],
  ['m_DosingPumpStateResourceInfo', 'DOSINGPUMP1_FILLINGLEVEL'],
  ['m_DosingPumpState2ResourceInfo', 'DOSINGPUMP1_CONTROLOUTPUT'],
  ['m_DynamicNominalValueResourceInfo', 'DYNAMICNOMINALVALUE1_SOURCETYPE'],
  ['m_DynamicNominalValueResourceInfo', 'DYNAMICNOMINALVALUE1_SOURCETYPE_724', { from: { Medrix4: 724 } }],
  ['m_EmailNotificationResourceInfo', 'EMAIL1_RECIPIENT1'],
  ['m_FeederResourceInfo', 'FEEDER1_PROPS'],
  ['m_FeederStatesResourceInfo', 'FEEDER1_FILLINGLEVEL'],
  ['m_FeedpauseResourceInfo', 'FEEDPAUSE1_DURATION', { from: { MedrixMini: 119 } }],
  ['m_FlowSensorResourceInfo', 'FLOWSENSOR1_SOURCELEVELINPUT'],
  ['m_IlluminationResourceInfo', 'ILLUMINATION1_SIMULATIONMASK_LIGHTSOURCEID'],
  ['m_IlluminationBlock2ResourceInfo', 'ILLUMINATION17_SIMULATIONMASK_LIGHTSOURCEID', { from: { MedrixMini: 118 } }],
  ['m_IlluminationStateResourceInfo', 'ILLUMINATION1_ACTPERCENT'],
  ['m_LevelControlResourceInfo', 'LEVELSENSORCONTROL1_PROPS'],
  ['m_LevelControlStateResourceInfo', 'LEVELSENSORCONTROL1_ACTSTATE'],
  ['m_LevelInputResourceInfo', 'LEVELSENSORINPUT1_PROPS'],
  ['m_LevelInputStateResourceInfo', 'LEVELSENSORINPUT1_ACTSTATE'],
  ['m_LightScenariosResourceInfo', 'LIGHTSCENE1_PERCENT', { from: { KQ7: 109 } }],
  ['m_MaintenanceResourceInfo', 'MAINTENANCE1_SPSELMASK_1_16'],
  ['m_MaintenanceStateResourceInfo', 'MAINTENANCE1_REMAININGTIME', { from: { KQ7: 109 } }],
  ['m_OneToTenVIntResourceInfo', '1TO10VINT1_FUNCTION'],
  ['m_ProgLogicResourceInfo', 'PROGLOGIC1_INPUT1'],
  ['m_ReminderResourceInfo', 'MEM1_NEXTMEM'],
  ['m_SensorResourceInfo', 'SENSORPARA1_SENSORTYPE'],
  ['m_SensorStateResourceInfo', 'SENSORPARA1_ACTVALUE'],
  ['m_StirrerResourceInfo', 'STIRRER1_PROPS'],
  ['m_SwitchchannelsAndFunctionsResourceInfo', 'SWITCHPLUG1_FUNCTION'],
  ['m_SwitchchannelsAndFunctionsOHMResourceInfo', 'SP1_OHM'],
  ['m_TimerResourceInfo', 'TIMER1_PROPS'],
  ['m_VariableIlluminationResourceInfo', 'VARIABLEILLUMINATION1_H'],
] as const satisfies [field: string, parameter: string, exceptions?: Exceptions][];

export type LayoutName = (typeof FIRST_PARAMETERS)[number][0];

/** Where the block of each resource begins that the device has. */
export function baseCodes(family: Family, firmwareVersion: number): { field: LayoutName; code: number }[] {
  const name = Family[family] as FamilyName;
  return FIRST_PARAMETERS.filter(([, , exceptions]: readonly [string, string, Exceptions?]) => {
    const { only = name, from } = exceptions ?? {};
    return only === name && firmwareVersion >= (from?.[name] ?? 0);
  })
    .map(([field, parameter]) => ({ field, code: codeOfParameter(family, parameter) }))
    .filter(({ code }) => code >= 0);
}
