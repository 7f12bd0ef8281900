import { CodeBundle, type CodeParaPropertyPair } from '@core/link/code-bundle';
import { CodeParaOption } from '@core/link/code-values';
import { NotReadError, ReadOnlyError } from '@core/link/errors';
import type { MaxAge } from '@core/link/quarv-device-provider';
import { CodeParaType, codesParas } from '@core/model/codes/codes-paras';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import { descriptionOfCode } from '@core/model/codes/lookups';
import { CONSTANTS } from '@core/model/constants';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { LayoutName } from '@core/model/resource-layouts';
import {
  defer,
  filter,
  forkJoin,
  map,
  type Observable,
  of,
  retry,
  switchMap,
  throwError,
  timeout,
  TimeoutError,
  timer,
} from 'rxjs';
import { type CodeRow, fieldsOf, readRow, writeRow } from './code-row';

// How a feature's provider talks to its device. Records are plain data and never changed in place:
//
//     readRecord(device, ROWS, index, EMPTY_PUMP, maxAge)      emits the record, once
//     writeRecord(device, ROWS, index, record, changes)        emits true, once the device has taken all changes
//     followRecord(device, LIVE, index, () => record, 100)     emits what each live value changes, for as long as one listens
//
// All three find out where the device keeps the resource, leave out what its family or firmware lacks, and fail when it takes
// too long to answer.

export { NotReadError };

/** Reads the codes of one resource in one request into a copy of the record. */
export function readRecord<R>(
  device: QuarvDevice,
  rows: readonly CodeRow<R>[],
  index: number,
  record: R,
  maxAge: MaxAge = false,
): Observable<R> {
  return defer(() => {
    let read = record;
    const missing = new Set(rows.filter(({ required }) => required));
    const target: Target<R> = {
      record: () => read,
      take(change, row) {
        read = { ...read, ...change };
        missing.delete(row);
      },
    };
    return bind(device, rows, index).pipe(
      switchMap((codes) => codes.EnqueueCodesForEnquiry(maxAge, target)),
      map(() => {
        if (missing.size) throw new NotReadError([...missing].map(({ code }) => code).join());
        return read;
      }),
    );
  });
}

/** Writes the codes that hold a changed field. Other fields that such a code holds are taken from the record. */
export function writeRecord<R>(
  device: QuarvDevice,
  rows: readonly CodeRow<R>[],
  index: number,
  record: R,
  changes: Partial<R>,
): Observable<true> {
  const changed = rows.filter((row) => row.always || fieldsOf(row).some((field) => field in changes));
  const target: Target<R> = { record: () => ({ ...record, ...changes }), take: () => undefined };
  return ifWritable(device, () =>
    bind(device, changed, index).pipe(switchMap((codes) => codes.EnqueueCodesForSelect(target))),
  );
}

/** After this time live values are taken up again that a silent device has ended. */
const AGAIN = 5000;

/** Emits what each live value changes. The record, which may change meanwhile, tells what it means. A period counts 10 ms. */
export function followRecord<R>(
  device: QuarvDevice,
  rows: readonly CodeRow<R>[],
  index: number,
  record: () => R,
  period: number,
): Observable<Partial<R>> {
  return defer(() => {
    let change: Partial<R> = {};
    const target: Target<R> = { record, take: (taken) => (change = taken) };
    return bind(device, rows, index).pipe(
      switchMap((codes) => codes.ConnectActivityStates(period, target)),
      map(() => {
        const taken = change;
        change = {};
        return taken;
      }),
      filter((taken) => Object.keys(taken).length > 0),
    );
  }).pipe(retry({ delay: (error) => (error instanceof TimeoutError ? timer(AGAIN) : throwError(() => error)) }));
}

/** Every write of a feature passes here, whatever its screen has offered. */
function ifWritable<T>(device: QuarvDevice, write: () => Observable<T>): Observable<T> {
  return defer(() => (device.isWritable() ? write() : throwError(() => new ReadOnlyError())));
}

/** Runs the streams side by side and emits their results in order: for no streams an empty list. */
export const all = <T>(streams: Observable<T>[]): Observable<T[]> => (streams.length ? forkJoin(streams) : of([]));

/** What a code bundle reads from and into. */
interface Target<R> {
  record(): R;
  take(change: Partial<R>, row: CodeRow<R>): void;
}

function bind<R>(device: QuarvDevice, rows: readonly CodeRow<R>[], index: number): Observable<CodeBundle<Target<R>>> {
  const present = rows.filter((row) => row.when?.(device) !== false);
  const layouts = present.flatMap(({ at }) => (typeof at === 'string' ? [at] : []));
  return loadLayouts(device, layouts).pipe(
    map(() => {
      const pairs = present.flatMap((row) => pairFor(device, row, index) ?? []);
      return new CodeBundle<Target<R>>(device).AddCodesForEnquiryAndSelect(pairs);
    }),
  );
}

/** Reads how the device has laid out its resources. */
export function loadLayouts(device: QuarvDevice, names: readonly LayoutName[]): Observable<unknown> {
  const firstLayoutCode = codeOfParameter(device.family, 'MULTIPLECODEINFO_0');
  const layouts = [...new Set(names)].map((name) => device[name]).filter(({ m_BaseCode }) => m_BaseCode > 0);
  const loaded = layouts.map((layout) => layout.LoadResourceInfo_Observable(device, firstLayoutCode));
  return all<unknown>(loaded).pipe(timeout({ first: CONSTANTS.TIMEOUT_DELAY }));
}

/** The indexes of the resources that the device has, where its layout alone tells how many. */
export const installedResources = (device: QuarvDevice, layout: LayoutName): Observable<number[]> =>
  loadLayouts(device, [layout]).pipe(
    map(() => Array.from({ length: device[layout].CalcResourceCount() }, (_, i) => i)),
  );

function pairFor<R>(device: QuarvDevice, row: CodeRow<R>, index: number): CodeParaPropertyPair<Target<R>> | undefined {
  const first = codeOfParameter(device.family, row.code);
  const offset = offsetOf(device, row, index);
  // A resource that has no place in its layout has no number for an offset.
  if (first < 0 || !(offset >= 0)) return undefined;
  const description =
    descriptionOfCode(device.family, first) ?? codesParas(first, { Type: row.type ?? CodeParaType.INTEGER });
  return {
    CodesParas: { ...description, Code: first + offset },
    Option: CodeParaOption.ActivityState,
    EnquiryHandler: (answer, paras, target) => target.take(readRow(row, answer, target.record(), paras), row),
    SelectHandler: (paras, target) => writeRow(row, target.record(), paras),
  };
}

function offsetOf<R>(device: QuarvDevice, { at, plus = 0 }: CodeRow<R>, index: number): number {
  if (at === undefined) return plus;
  return plus + (typeof at === 'string' ? device[at].CalcCodeOffset(index) : at(index, device));
}
