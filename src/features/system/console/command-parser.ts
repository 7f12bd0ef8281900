const COMMANDS = ['GET', 'SET'] as const;

/** What commands speak of. */
const RESOURCES = [
  ...['ILLUMINATION', 'TIMER', 'SPECIALFUNCTION', 'SENSOR', 'SWITCHCHANNEL', 'DODEV', 'FLOWSENSOR', 'LEVELSENSOR'],
  ...['KHWARDEN', 'IONWARDEN'],
];
const FEATURES = [
  ...['BRIGHTNESS', 'TIME', 'PROPERTIES', 'WATERCHANGE', 'MAINTENANCE', 'FEEDPAUSE', 'THUNDERSTORM', 'STARTACTION'],
  ...['LIGHTSCENE', 'ACTVALUE', 'DESVALUE', 'MASTERBRIGHTNESS', 'POINTCOUNT', 'ACTSTATE', 'ACTBRIGHTNESS'],
  ...['ACTCURRENT', 'DESCRIPTION', 'CAPACITY', 'FILLLEVEL', 'ACTFLOW', 'DATARECORD'],
];

/** What is wrong with a line, by the names that the devices' reference has for it. */
export const RESULTS = {
  NOERROR: 0,
  PARSERERROR_MISSINGQUOTATIONMARK: -1,
  PARSERERROR_UNKNOWNCOMMAND: -2,
  PARSERERROR_SYNTAX: -3,
  PARSERERROR_UNKNOWNRESOURCE: -4,
  PARSERERROR_UNKNOWNFEATURE: -5,
  PARSERERROR_MISSINGNUMBER: -6,
  PARSERERROR_MISSINGBRACKET: -7,
  PARSERERROR_MISSINGWHITESPACE: -8,
} as const;
type Result = keyof typeof RESULTS;

/** A command line in its parts, as far as it could be read. */
export interface ParsedCommand {
  result: Result;
  command: string;
  resource: string;
  /** -1: none was given. */
  resourceIndex: number;
  feature: string;
  featureIndex: number;
  /** What a SET has to say: a quoted text, or one or two numbers. */
  isText: boolean;
  text: string;
  number: number;
  number2: number;
}

const WHITESPACE = /^[ \t\r\n]+/;
const KEYWORD = /^[A-Z0-9]+/;
const NUMBER = /^(?=[-.\d])-?\d*\.?\d*/;
const LONGEST_TEXT = /^[^"]{0,32}/;

/** Ends the reading of a line. */
class Fault {
  constructor(readonly result: Result) {}
}

/** Reads a line as the device will do, which is sent as it was typed. */
export function parseCommandLine(line: string): ParsedCommand {
  const parsed: ParsedCommand = {
    ...{ result: 'NOERROR', command: '---', resource: '---', resourceIndex: -1, feature: '---', featureIndex: -1 },
    ...{ isText: false, text: '', number: 0, number2: 0 },
  };
  try {
    if (line.length < 3) throw new Fault('PARSERERROR_SYNTAX');
    read(line, parsed);
  } catch (fault) {
    if (!(fault instanceof Fault)) throw fault;
    parsed.result = fault.result;
  }
  return parsed;
}

function read(line: string, parsed: ParsedCommand): void {
  // Quoted texts keep their case.
  let rest = line.replace(/"[^"]*"?|[a-z]+/g, (part) => (part.startsWith('"') ? part : part.toUpperCase()));
  const take = (pattern: RegExp): string | undefined => {
    const found = pattern.exec(rest)?.[0];
    rest = rest.slice(found?.length ?? 0);
    return found;
  };
  const need = (pattern: RegExp, otherwise: Result): string => {
    const found = take(pattern);
    if (found === undefined) throw new Fault(otherwise);
    return found;
  };
  // A sign or a point alone counts as 0.
  const number = () => Number(need(NUMBER, 'PARSERERROR_MISSINGNUMBER')) || 0;
  const space = () => need(WHITESPACE, 'PARSERERROR_MISSINGWHITESPACE');
  const keyword = (known: readonly string[], otherwise: Result): string => {
    const word = need(KEYWORD, otherwise);
    if (!known.includes(word)) throw new Fault(otherwise);
    return word;
  };
  const index = (): number => {
    if (!take(/^\[/)) return -1;
    const value = number();
    need(/^\]/, 'PARSERERROR_MISSINGBRACKET');
    return value;
  };

  take(WHITESPACE);
  parsed.command = need(new RegExp(`^(${COMMANDS.join('|')})`), 'PARSERERROR_UNKNOWNCOMMAND');
  space();
  parsed.resource = keyword(RESOURCES, 'PARSERERROR_UNKNOWNRESOURCE');
  parsed.resourceIndex = index();
  space();
  parsed.feature = keyword(FEATURES, 'PARSERERROR_UNKNOWNFEATURE');
  parsed.featureIndex = index();
  if (parsed.command === 'SET') {
    space();
    parsed.isText = !!take(/^"/);
    if (parsed.isText) {
      parsed.text = take(LONGEST_TEXT)!;
      need(/^"/, 'PARSERERROR_MISSINGQUOTATIONMARK');
    } else {
      parsed.number = number();
      take(WHITESPACE);
      if (take(/^,/)) {
        take(WHITESPACE);
        parsed.number2 = number();
      }
    }
  }
  take(WHITESPACE);
  if (rest) throw new Fault('PARSERERROR_SYNTAX');
}
