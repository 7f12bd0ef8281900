import { BANK_SHAPES } from '@core/model/codes/bank-shapes';
import { codeOfParameter, FAMILY_CODES } from '@core/model/codes/generic-code-map';
import type { Parameter } from '@core/model/codes/parameter';
import type { Family } from '@core/model/family';
import type { ParameterRecord } from './parameter-file';

/** No settings: the device would do it, and again whenever its answer is lost. */
const COMMANDS = [
  /^(INVOKESPECIALFUNCTION|OPMODE|VALIDATIONKEY|STARTDOWNLOAD|SENDMODULECMD|SENDTESTEMAIL|FRAMTEST|CALIBRATECTOUCH)$/,
  /^(MXB_(?!EB_|GET)|MXBSERIAL|MXBVALIDATION|SWMMXBDIRECT|CANTRANSPARENT|CANLOOPBACK|UPDATE|SETDIGPB|PROGRAM_|DALI_SEND)/,
  /^(WIFI_(RESET|ENABLE|STATE|WPSSTART|CLEAR\w+|PREPARE\w+)|HF_CONFIG|QCP_SENDFLASHDATA|IONW_ACTIVATEPELSENSOR)$/,
  /^(DOSINGPUMP1_(STATE|CALIBRATION|DOSESPECIFICAMOUNT)|FEEDER1?_STATE|SP_(1_24_)?MANU|CALIBRATION_STATE)$/,
  /^(LEVELSENSORCONTROL1_ACTSTATE|THUNDERSTORM_MANUFLASH)$/,
];

/** The codes of all commands, also those of further resources. */
export function commandsOf(family: Family): ReadonlySet<number> {
  const first = codesNamed(family, ...COMMANDS);
  const repeated = BANK_SHAPES[family].flatMap(({ first: start, blocksize, countInOneBank, bankCount }) =>
    first
      .filter((code) => code >= start && code < start + blocksize)
      .flatMap((code) =>
        Array.from(
          { length: countInOneBank * bankCount },
          (_, i) => code + BANK * Math.floor(i / countInOneBank) + (i % countInOneBank) * blocksize,
        ),
      ),
  );
  return new Set([...first, ...repeated]);
}

const BANK = 1000;

/** What people know a way to the device by; a part of the texts' keys. */
export type WayName = 'PIN' | 'CLOUD' | 'WIFI' | 'ACCESS_POINT' | 'CABLE' | 'PASSWORD';

/**
 * By which people, or the cloud, reach the device. With that of a backup they would be locked out, and perhaps only weeks later, when
 * the device starts again.
 */
interface Way {
  /** Nobody misses one without a name. */
  readonly name?: WayName;
  readonly codes: RegExp;
  /** The device has this way if this holds something. Without it, it always has. */
  readonly by?: Parameter;
}

const PASSWORDS = ['WIFI_WEBINTERFACEADMIN', 'HF_ADMINPASSWORD', 'WEBSERVERADMINPW', 'WEBSERVERGUESTPW'] as const;
const WAYS: readonly Way[] = [
  { name: 'PIN', codes: /^PIN$/ },
  { name: 'CLOUD', codes: /^MYQUARV_PROPS$/, by: 'MYQUARV_PROPS' },
  { codes: /^MYQUARV_SECURITYKEY$/, by: 'MYQUARV_SECURITYKEY' },
  ...PASSWORDS.map((by): Way => ({ name: 'PASSWORD', codes: new RegExp(`^${by}$`), by })),
  { name: 'WIFI', codes: /^WIFI_(STA_|MODE$|DHCP$)/, by: 'WIFI_STA_SSID' },
  { name: 'WIFI', codes: /^HF_(STA|ISAP|WIFIENABLED)/, by: 'HF_STASSID' },
  { name: 'ACCESS_POINT', codes: /^WIFI_(AP_|WIFIMODE_BGN|WIFICHANNEL)/, by: 'WIFI_AP_SSID' },
  { name: 'ACCESS_POINT', codes: /^HF_(AP|WIFIMODE|WIFICHANNEL)/ },
  { name: 'CABLE', codes: /^(WIFI_ETH_|(LOCALIP|DEFGW|NETMASK|DNS_SERVERIP|WEBSERVERPORT)$)/ },
];

const NONE: readonly unknown[] = [undefined, '', 0, 0xffffffff, -1];

export function codesOfWays(family: Family): ReadonlySet<number> {
  return new Set(codesNamed(family, ...WAYS.map(({ codes }) => codes)));
}

/**
 * The codes that stay as they are, since the device has that way, and what people call those in which it differs from the file. `held`
 * is what the device tells: nothing of what it keeps to itself.
 */
export function keptWays(
  family: Family,
  records: readonly ParameterRecord[],
  held: ReadonlyMap<number, ParameterRecord['Value']>,
): { codes: ReadonlySet<number>; names: readonly WayName[] } {
  const kept = new Set<number>();
  const names = new Set<WayName>();
  for (const { name, codes, by } of WAYS) {
    const own = codesNamed(family, codes);
    const ofFile = records.filter(({ Code }) => own.includes(Code));
    const code = by ? codeOfParameter(family, by) : -1;
    const isMissing = held.has(code) && NONE.includes(held.get(code));
    if (isMissing && !NONE.includes(ofFile.find(({ Code }) => Code === code)?.Value)) continue;
    for (const { Code } of ofFile) kept.add(Code);
    const isOther = ({ Code, Value }: ParameterRecord) => held.has(Code) && `${held.get(Code)}` !== `${Value}`;
    if (name && ofFile.some(isOther)) names.add(name);
  }
  return { codes: kept, names: [...names] };
}

function codesNamed(family: Family, ...patterns: readonly RegExp[]): number[] {
  const { prefix, codes } = FAMILY_CODES[family];
  return Object.entries(codes)
    .filter(([name]) => patterns.some((pattern) => name.startsWith('CODE_') && pattern.test(name.replace(prefix, ''))))
    .map(([, code]) => code);
}
