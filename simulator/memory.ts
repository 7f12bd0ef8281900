import { BANK_SHAPES, type BankShape } from '@core/model/codes/bank-shapes';
import { CodeParaType } from '@core/model/codes/codes-paras';
import { codeOfParameter, FAMILY_CODES } from '@core/model/codes/generic-code-map';
import { getDeviceDependentCodeStructArray } from '@core/model/codes/lookups';
import type { Family } from '@core/model/family';
import type { DeviceState, Parameter, Range, Value, WebReply, WebRequest } from './device-types';
import { SharedCodes } from './shared-codes';

interface Entry {
  read: (code: number) => Value | undefined;
  write?: (value: Value, code: number) => void;
}

interface PlacedRange extends Range {
  first: number;
  last: number;
}

const LAYOUTS_LENGTH = 20_000;
const BANK_DISTANCE = 1000;
/** Between the layouts and these lie windows to other memory, which features open. */
const FIRST_SHARED_CODE = 65_000;

/** The codes of one device with their values: from the start all that its family has, at 0 or empty. */
export class Memory implements DeviceState {
  private readonly entries = new Map<number, Entry>();
  private readonly ranges: PlacedRange[] = [];
  private readonly reported = new Map<string, { read: () => unknown; change?: (value: object) => void }>();
  /** Takes what isn't for the device itself. */
  taker?: Parameters<DeviceState['passOn']>[0];
  /** What the device's web server answers, by the path. */
  readonly webPaths = new Map<string, (request: WebRequest) => WebReply>();
  private readonly timers: ReturnType<typeof setInterval>[] = [];
  private readonly shapes: BankShape[];
  private readonly defined = new Set<number>();
  private readonly conditions = new Map<number, (value: Value) => boolean>();
  readonly shared: SharedCodes = new SharedCodes(this);

  constructor(
    readonly family: Family,
    readonly restartNetwork: () => void = () => undefined,
  ) {
    this.shapes = BANK_SHAPES[family];
    const types = new Map(getDeviceDependentCodeStructArray(family).map(({ Code, Type }) => [Code, Type]));
    const firstLayout = this.code('MULTIPLECODEINFO_0');
    const start = (code: number, first = code) => this.set(code, emptyValue(types.get(first)));
    for (const code of Object.values(FAMILY_CODES[family].codes)) {
      if (code < firstLayout || code >= FIRST_SHARED_CODE) start(code);
    }
    for (const shape of this.shapes) {
      for (let i = 0; i < shape.countInOneBank * shape.bankCount; i++) {
        for (let place = 0; place < shape.blocksize; place++) {
          start(shape.first + place + offsetOf(shape, i), shape.first + place);
        }
      }
    }
    const lastDescription = this.code('DESCRIPTIONS_END');
    for (let code = this.code('DESCRIPTIONS_START'); code <= lastDescription; code++) this.set(code, '');
    this.defineRange(firstLayout, firstLayout + LAYOUTS_LENGTH - 1, {
      read: (code) => this.layoutWord(code - firstLayout),
    });
  }

  code(parameter: Parameter, index = 0): number {
    const code = codeOfParameter(this.family, parameter);
    const shape = this.shapeOf(code);
    return shape ? code + offsetOf(shape, index) : code;
  }

  count(parameter: Parameter): number {
    const { countInOneBank = 0, bankCount = 0 } = this.shapeOf(codeOfParameter(this.family, parameter)) ?? {};
    return countInOneBank * bankCount;
  }

  get(code: number): Value | undefined {
    return this.find(code)?.read(code);
  }

  set(code: number, value: Value): void {
    const entry = this.find(code);
    if (entry?.write) entry.write(value, code);
    else if (code >= 0) this.entries.set(code, stored(value));
  }

  define(code: number, read: () => Value | undefined, write?: (value: Value) => void): void {
    if (code < 0) return;
    if (this.defined.has(code)) throw new Error(`Two features define the code ${code}.`);
    this.defined.add(code);
    this.entries.set(code, { read, write });
  }

  defineRange(first: number, last: number, range: Range): void {
    if (first >= 0) this.ranges.push({ ...range, first, last });
  }

  takeOnly(code: number, isFit: (value: Value) => boolean): void {
    this.conditions.set(code, isFit);
  }

  takes(code: number, value: Value): boolean {
    return this.conditions.get(code)?.(value) ?? true;
  }

  /** The range to which a code without a value of its own belongs. */
  rangeOf(code: number): Range | undefined {
    if (this.entries.has(code)) return undefined;
    return this.ranges.find(({ first, last }) => code >= first && code <= last);
  }

  isWritable(code: number): boolean {
    return this.find(code)?.write !== undefined;
  }

  serve(path: string, answer: (request: WebRequest) => WebReply): void {
    this.webPaths.set(path, answer);
  }

  report(name: string, read: () => unknown, change?: (value: object) => void): void {
    this.reported.set(name, { read, change });
  }

  reports(): Record<string, unknown> {
    return Object.fromEntries([...this.reported].map(([name, { read }]) => [name, read()]));
  }

  change(name: string, value: object): void {
    this.reported.get(name)?.change?.(value);
  }

  passOn(take: Parameters<DeviceState['passOn']>[0]): void {
    this.taker = take;
  }

  everySecond(action: () => void): void {
    this.timers.push(setInterval(action, 1000));
  }

  stop(): void {
    this.timers.forEach(clearInterval);
  }

  private find(code: number): Entry | undefined {
    return this.entries.get(code) ?? this.rangeOf(code);
  }

  /** The shape of the repeated resource to whose first block the code belongs. */
  private shapeOf(code: number): BankShape | undefined {
    return this.shapes.find(({ first, blocksize }) => code >= first && code < first + blocksize);
  }

  private layoutWord(code: number): number {
    const { countInOneBank = 0, bankCount = 0, blocksize = 0 } = this.shapeOf(code) ?? {};
    return countInOneBank | (bankCount << 8) | (blocksize << 16);
  }
}

function offsetOf({ countInOneBank, blocksize }: BankShape, index: number): number {
  return BANK_DISTANCE * Math.floor(index / countInOneBank) + (index % countInOneBank) * blocksize;
}

function emptyValue(type: CodeParaType | undefined): Value {
  if (type === CodeParaType.BYTESDATA) return new Uint8Array();
  return type === CodeParaType.STRING ? '' : 0;
}

function stored(value: Value): Entry {
  return { read: () => value, write: (written) => (value = written) };
}
