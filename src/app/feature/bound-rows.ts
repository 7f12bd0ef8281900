import type { CodeEnquiry } from '@core/link/code-data-pair';
import { CodeParaType, type CodesParas, codesParas } from '@core/model/codes/codes-paras';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import { descriptionOfCode } from '@core/model/codes/lookups';
import type { Parameter } from '@core/model/codes/parameter';
import type { MXBDeviceInfo } from '@core/model/mxb-device-info';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { LayoutName } from '@core/model/resource-layouts';
import { forkJoin, map, type Observable, of, switchMap } from 'rxjs';
import type { CodeRow } from './code-row';

/** One of a device's resources of a kind; what the device has only once has the index 0. */
export interface Resource {
  readonly resourceIndex: number;
}

/** Who has the codes of a table: the device itself, or one on its bus. */
export interface Owner {
  readonly device: QuarvDevice;
  readonly on?: MXBDeviceInfo;
}

/** A row with the code that holds it for one resource. */
export interface BoundRow<R> {
  readonly row: CodeRow<R>;
  readonly paras: CodesParas;
  readonly enquiry: CodeEnquiry;
  /** Of the resource in its bank. */
  readonly place: number;
}

/** Finds the codes of a resource, without what its device lacks. The layouts of the rows must be known. */
export function boundRows<R extends Resource>(
  owner: Owner,
  rows: readonly CodeRow<R>[],
  record: R,
): readonly BoundRow<R>[] {
  return rows.flatMap((row) => {
    const description = row.when?.(owner.device, owner.on) === false ? undefined : describe(owner, row);
    const index = row.index ? row.index(record) : record.resourceIndex;
    if (!description || index === undefined) return [];
    const place = row.bank ? owner.device[row.bank].calcIndexInBank(index) : 0;
    const Code = description.Code + offsetOf(owner.device, row, index, place);
    // A resource that has no place in its layout has no number for an offset.
    if (!(Code >= description.Code)) return [];
    // By a garbled layout it would be that of a device on the bus.
    if (!owner.on && owner.device.isBusCode(Code)) return [];
    const { Type } = description;
    const enquiry = {
      code: Code,
      isStringData: Type === CodeParaType.STRING,
      isBytesData: Type === CodeParaType.BYTESDATA,
      busDevice: owner.on?.deviceIndex,
    };
    return [{ row, paras: { ...description, Code }, enquiry, place }];
  });
}

/** Whether the device's family and firmware have a parameter. */
export const hasParameter = (device: QuarvDevice, code: Parameter): boolean => !!describe({ device }, { code });

/** How the first resource's code is described; nothing where the family or its firmware lacks it. */
function describe({ device, on }: Owner, { code, type }: Pick<CodeRow<unknown>, 'code' | 'type'>) {
  const first = codeOfParameter(device.family, code);
  if (first < 0) return undefined;
  const known = on ? undefined : descriptionOfCode(device.family, first);
  const description = known ?? codesParas(first, { Type: type ?? CodeParaType.INTEGER });
  const { MinFirmware, MaxFirmware } = description;
  const { firmwareVersion = 0 } = device;
  return MinFirmware <= firmwareVersion && firmwareVersion <= MaxFirmware ? description : undefined;
}

function offsetOf<R>(device: QuarvDevice, { at, bank, plus = 0 }: CodeRow<R>, index: number, place: number): number {
  if (bank) return plus + device[bank].calcCodeOffset(index - place);
  if (at === undefined) return plus;
  return plus + (typeof at === 'string' ? device[at].calcCodeOffset(index) : at(index, device));
}

/** Runs the streams side by side and emits their results in order: for no streams an empty list. */
export const all = <T>(streams: Observable<T>[]): Observable<T[]> => (streams.length ? forkJoin(streams) : of([]));

const AT_A_TIME = 4;

/** The same with a few at a time, where each takes long: whoever asks for something else, as a save, waits for no more than those. */
export function inTurn<T>(streams: Observable<T>[]): Observable<T[]> {
  const [first, others] = [all(streams.slice(0, AT_A_TIME)), streams.slice(AT_A_TIME)];
  if (!others.length) return first;
  return first.pipe(switchMap((results) => inTurn(others).pipe(map((more) => [...results, ...more]))));
}

/** Reads how the device has laid out its resources. That doesn't change: what it has told once isn't asked for again. */
export function loadLayouts(device: QuarvDevice, names: readonly LayoutName[]): Observable<unknown> {
  const firstLayoutCode = codeOfParameter(device.family, 'MULTIPLECODEINFO_0');
  const unknown = [...new Set(names)]
    .map((name) => device[name])
    .filter(({ baseCode, countInOneBank }) => baseCode > 0 && !countInOneBank);
  return all(unknown.map((layout) => layout.loadResourceInfo(device, firstLayoutCode)));
}

export const layoutsOf = <R>(rows: readonly CodeRow<R>[]): LayoutName[] =>
  rows.flatMap(({ at, bank, layouts = [] }) => [at, bank, ...layouts].filter((layout) => typeof layout === 'string'));
