import { Family, type FamilyName } from '../family';
import { codeOfParameter, FAMILY_CODES } from './generic-code-map';
import type { Parameter } from './parameter';

/** What a code holds that isn't a signed number. */
export type ValueType = 'unsigned' | 'text' | 'bytes';

interface Special {
  readonly type?: ValueType;
  /** The first firmware version with it, on families that haven't always had it. */
  readonly since?: Partial<Record<FamilyName, number>>;
}

const UNSIGNED = { type: 'unsigned' } as const;
const TEXT = { type: 'text' } as const;
const BYTES = { type: 'bytes' } as const;
const ETHERNET = { since: { Medrix4: 736 } };
const FEEDER = { since: { Medrix4: 740 } };
const ION_SENSOR_SET = { since: { Medrix4: 734, Medrix3: 648, Roder2: 147 } };
const LIGHT_SCENES = { since: { Medrix4: 731, KQ7: 109, KQ8: 109 } };

/** All other parameters are signed numbers, and as old as their family. */
const SPECIAL: Partial<Record<Parameter, Special>> = {
  // identity, names and alarms
  SERIALNUMBER: UNSIGNED,
  VALIDATIONKEY: UNSIGNED,
  MYQUARV_ID: UNSIGNED,
  MXBSERIALNUMBER: UNSIGNED,
  MXBVALIDATIONKEY: UNSIGNED,
  MXB_FOUNDDEVICESERIAL: UNSIGNED,
  MXB_GETDEVICEINFO: BYTES,
  SENDMODULECMD: BYTES,
  DESCRIPTIONS_START: TEXT,
  TIMERDESCRIPTION1: TEXT,
  SENSORALARMMASK: UNSIGNED,
  LEVELCONTROLARMMASK: UNSIGNED,
  MISCALARMMASK: UNSIGNED,
  DOSERALARMMASK: UNSIGNED,
  DOSERWARNINGMASK: UNSIGNED,
  FEEDERALARMMASK: UNSIGNED,
  FEEDERWARNINGMASK: UNSIGNED,
  REMINDERMASK: { ...UNSIGNED, since: { Medrix3: 650, MedrixMini: 117 } },
  PN_EVENTNEWMASK: UNSIGNED,
  PN_EVENTONGOINGMASK: UNSIGNED,
  PN_EVENTOVERMASK: UNSIGNED,

  // network, e-mail and webcams
  WIFI_STA_SSID: TEXT,
  WIFI_STA_PASSPHRASE: TEXT,
  WIFI_AP_SSID: TEXT,
  WIFI_AP_PASSPHRASE: TEXT,
  WIFI_WEBINTERFACEADMIN: TEXT,
  WIFI_CONNECTIONSTATE: { since: { Medrix4: 725 } },
  WIFI_ESPCHIPMODEL: ETHERNET,
  WIFI_STA_IPA_DNS2: ETHERNET,
  WIFI_ETH_MODE: ETHERNET,
  WIFI_ETH_DHCP: ETHERNET,
  WIFI_ETH_CURRENTIP: ETHERNET,
  WIFI_ETH_IPA_ADDR: ETHERNET,
  WIFI_ETH_IPA_SUBNET: ETHERNET,
  WIFI_ETH_IPA_GW: ETHERNET,
  WIFI_ETH_IPA_DNS1: ETHERNET,
  WIFI_ETH_IPA_DNS2: ETHERNET,
  SMTP_ACCESSMODE: { since: { Medrix3: 604 } },
  SMTP_SERVERIP: UNSIGNED,
  SMTP_SERVERDOMAIN: TEXT,
  SMTP_ACCOUNT: TEXT,
  SMTP_PASSWORD: TEXT,
  SMTP_SENDER: TEXT,
  SMTP_USERNAME: TEXT,
  EMAIL1_RECIPIENT1: TEXT,
  EMAIL1_SUBJECT1: TEXT,
  EMAIL1_SUBJECT2: TEXT,
  EMAIL1_BODY1: TEXT,
  EMAIL1_BODY2: TEXT,
  EMAIL1_BODY3: TEXT,
  EMAIL1_BODY4: TEXT,
  EMAIL1_BODY5: TEXT,
  EMAIL1_BODY6: TEXT,
  EMAIL1_BODY7: TEXT,
  EMAIL1_BODY8: TEXT,
  WEBCAM_ADDRESS1: TEXT,
  WEBCAM_ADDRESS2: TEXT,

  // sensors and analysers
  SENSORPARA1_CHARTRANGE: { since: { Medrix4: 747 } },
  CALIBRATION_BUFFERTEMP: { since: { Medrix4: 732 } },
  IONW_SENSORPERFORMANCE: { since: { Medrix4: 726, Medrix3: 644, Roder2: 138 } },
  IONW_ACTIVATEPELSENSOR: { ...UNSIGNED, ...ION_SENSOR_SET },
  IONW_PELSENSOR1_SERIALNUMBER: { ...UNSIGNED, ...ION_SENSOR_SET },
  IONW_PELSENSOR1_SERIALNUMBERHIWORD: ION_SENSOR_SET,
  IONW_PELSENSOR1_SERIALNUMBERLOWORD: ION_SENSOR_SET,
  IONW_PELSENSOR1_INSTALLATIONDATE: ION_SENSOR_SET,
  IONW_PELSENSOR1_RESERVED: ION_SENSOR_SET,

  // switch channels, pumps, feeders and reminders
  SP1_OHM: UNSIGNED,
  SP_CURRENT_HIGHRES: BYTES,
  '1TO10VINT_1_X_VOLTAGE': BYTES,
  STIRRER_ALLSTATES: UNSIGNED,
  CURRENTPUMP1_COMPLETEINFO: { ...BYTES, since: { Medrix4: 730 } },
  CURRENTGROUP1_ACTINTERVAL: { since: { Medrix4: 732 } },
  FEEDER1_PROPS: FEEDER,
  FEEDER1_CAPACITY: FEEDER,
  FEEDER1_ALARMTHRESHOLD: FEEDER,
  FEEDER1_FILLINGLEVEL: FEEDER,
  FEEDER1_STATE: FEEDER,
  MEM1_NEXTMEM: UNSIGNED,
  MEM1_DAYS: UNSIGNED,
  MEM1_TEXT01: TEXT,

  // light and displays
  ILLUMINATION1_COLOR: { since: { MedrixMini: 118 } },
  ILLUMINATION1_RADIATIONPOWER: { since: { MedrixMini: 118, KQ7: 112, KQ8: 112 } },
  ILLUMINATION1_LIGHTSOURCEID: { since: { KQ7: 112, KQ8: 112 } },
  ILLUMINATIONALL_ACTPERCENT: BYTES,
  ILLUMINATION1_9_ACTPROMILLE: BYTES,
  LIGHTSCENES_TIMEOUT: LIGHT_SCENES,
  LIGHTSCENE1_PERCENT: { ...BYTES, ...LIGHT_SCENES },
  LIGHTSCENE1_DESCRIPTION: { ...TEXT, ...LIGHT_SCENES },
  LIGHTSCENE_STATUS: LIGHT_SCENES,
  QCP_SERIALNUMBER_SETFLASHADDRESS: UNSIGNED,
  QCP_SENDFLASHDATA: BYTES,
};

/** By family and code, since some codes have several names. */
const BY_CODE = Object.keys(FAMILY_CODES).map((family) => {
  const special = Object.entries(SPECIAL) as [Parameter, Special][];
  return new Map(special.map(([parameter, one]) => [codeOfParameter(Number(family), parameter), one]));
});

export const typeOfCode = (family: Family, code: number): ValueType | undefined => BY_CODE[family]!.get(code)?.type;

export const firstFirmwareWith = (family: Family, code: number): number =>
  BY_CODE[family]!.get(code)?.since?.[Family[family] as FamilyName] ?? 0;
