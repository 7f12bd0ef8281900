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
  ['comPortResourceInfo', 'COM1_PORTTYPE'],
  ['currentPumpResourceInfo', 'CURRENTCONTROL_PUMP1_RES1'],
  ['currentPumpStateResourceInfo', 'CURRENTPUMP1_ACTPERCENT'],
  ['currentPumpState2ResourceInfo', 'CURRENTPUMP1_COMPLETEINFO'],
  ['currentPumpGroupResourceInfo', 'CURRENTCONTROL_GROUP1_NIGHTDECSTART'],
  ['currentPumpGroupResourceInfo', 'CURRENTCONTROL_GROUP1PUMPASSIGNMENTS'],
  ['currentPumpGroupStateResourceInfo', 'CURRENTGROUP1_ACTINTERVAL'],
  ['currentPumpGroupBlock2ResourceInfo', 'CURRENTCONTROL_GROUP5_NIGHTDECSTART'],
  ['digitalInputResourceInfo', 'DIGITALINPUT1_FUNCTION'],
  ['dosingPumpBlock1ResourceInfo', 'DOSINGPUMP1_PROPS'],
  ['dosingPumpBlock2ResourceInfo', 'DOSINGPUMP1_CAPACITY', { only: 'Medrix3' }],
  ['dosingPumpBlock3ResourceInfo', 'DOSINGPUMP1_START9'],
  ['dosingPumpBlock3ResourceInfo', 'DOSINGPUMP1_CONTROLMODE', { only: 'Medrix3' }],
  ['dosingPumpStateResourceInfo', 'DOSINGPUMP1_FILLINGLEVEL'],
  ['dosingPumpState2ResourceInfo', 'DOSINGPUMP1_CONTROLOUTPUT'],
  ['dynamicNominalValueResourceInfo', 'DYNAMICNOMINALVALUE1_SOURCETYPE'],
  ['dynamicNominalValueResourceInfo', 'DYNAMICNOMINALVALUE1_SOURCETYPE_724', { from: { Medrix4: 724 } }],
  ['emailNotificationResourceInfo', 'EMAIL1_RECIPIENT1'],
  ['feederResourceInfo', 'FEEDER1_PROPS'],
  ['feederStatesResourceInfo', 'FEEDER1_FILLINGLEVEL'],
  ['feedpauseResourceInfo', 'FEEDPAUSE1_DURATION', { from: { MedrixMini: 119 } }],
  ['flowSensorResourceInfo', 'FLOWSENSOR1_SOURCELEVELINPUT'],
  ['illuminationResourceInfo', 'ILLUMINATION1_SIMULATIONMASK_LIGHTSOURCEID'],
  ['illuminationBlock2ResourceInfo', 'ILLUMINATION17_SIMULATIONMASK_LIGHTSOURCEID', { from: { MedrixMini: 118 } }],
  ['illuminationStateResourceInfo', 'ILLUMINATION1_ACTPERCENT'],
  ['levelControlResourceInfo', 'LEVELSENSORCONTROL1_PROPS'],
  ['levelControlStateResourceInfo', 'LEVELSENSORCONTROL1_ACTSTATE'],
  ['levelInputResourceInfo', 'LEVELSENSORINPUT1_PROPS'],
  ['levelInputStateResourceInfo', 'LEVELSENSORINPUT1_ACTSTATE'],
  ['lightScenariosResourceInfo', 'LIGHTSCENE1_PERCENT', { from: { KQ7: 109 } }],
  ['maintenanceResourceInfo', 'MAINTENANCE1_SPSELMASK_1_16'],
  ['maintenanceStateResourceInfo', 'MAINTENANCE1_REMAININGTIME', { from: { KQ7: 109 } }],
  ['oneToTenVIntResourceInfo', '1TO10VINT1_FUNCTION'],
  ['progLogicResourceInfo', 'PROGLOGIC1_INPUT1'],
  ['reminderResourceInfo', 'MEM1_NEXTMEM'],
  ['sensorResourceInfo', 'SENSORPARA1_SENSORTYPE'],
  ['sensorStateResourceInfo', 'SENSORPARA1_ACTVALUE'],
  ['stirrerResourceInfo', 'STIRRER1_PROPS'],
  ['switchchannelsAndFunctionsResourceInfo', 'SWITCHPLUG1_FUNCTION'],
  ['switchchannelsAndFunctionsOhmResourceInfo', 'SP1_OHM'],
  ['timerResourceInfo', 'TIMER1_PROPS'],
  ['variableIlluminationResourceInfo', 'VARIABLEILLUMINATION1_H'],
] as const satisfies [field: string, parameter: string, exceptions?: Exceptions][];

export type LayoutName = (typeof FIRST_PARAMETERS)[number][0];

/** The codes with which a device tells its layouts. */
export function layoutCodes(family: Family, firmwareVersion = 0): number[] {
  const first = codeOfParameter(family, 'MULTIPLECODEINFO_0');
  return first < 0 ? [] : baseCodes(family, firmwareVersion).map(({ code }) => first + code);
}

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
