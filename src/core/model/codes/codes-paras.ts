/** The kind of value that a code holds, and with it the field of a code/data pair that carries it. */
export enum CodeParaType {
  /** Signed, in `data`. */
  INTEGER,
  /** In `dataUnsigned`. */
  INTEGER_UNSIGNED,
  STRING,
  BYTESDATA,
  RESERVED,
  /** A command: written, never read. */
  FUNCTION,
}

/** Describes the value behind one code: its limits, its kind, and the firmware that has it. */
export interface CodesParas {
  /** The family's code; of a repeated resource that of the first one, plus the resource's offset. */
  Code: number;
  Min: number;
  /** Of a text its length in characters. */
  Max: number;
  /** False for on/off codes, whose limits are 0 and 1. */
  Default: number | string | boolean;
  Type: CodeParaType;
  /** The first firmware version that has the code. */
  MinFirmware: number;
  /** The last firmware version that has the code; 65535 means no upper bound. */
  MaxFirmware: number;
  /** Decimal places: values travel multiplied by 10 to the power of it. */
  Precision: number;
}

/** A description; without more than its code that of a plain 16-bit word. */
export function codesParas(Code: number, more: Partial<Omit<CodesParas, 'Code'>> = {}): CodesParas {
  return {
    Code,
    Min: 0,
    Max: 65535,
    Default: 0,
    Type: CodeParaType.INTEGER,
    MinFirmware: 0,
    MaxFirmware: 65535,
    Precision: 0,
    ...more,
  };
}
