import { CodeParaType, type CodesParas } from '@core/model/codes/codes-paras';
import { CONSTANTS } from '@core/model/constants';
import { defer, map, type Observable, of, timeout } from 'rxjs';
import type { CodeDataPair, CodeEnquiry, CodeSelect } from './code-data-pair';
import { CodeParaOption, selectFor, valueFromDevice } from './code-values';
import type { ParaValue } from './para-value';
import type { MaxAge, QuarvDeviceProvider } from './quarv-device-provider';

/** Binds one code to a property of a record, or to handlers where the plain conversion doesn't do. */
export interface CodeParaPropertyPair<T> {
  GenericCode?: number;
  /** In place of a generic code. */
  CodesParas?: CodesParas;
  /** Holds the value as a `ParaValue`; for a command the function that sends it. */
  Property?: keyof T & string;
  /** Bits of `CodeParaOption`. */
  Option?: number;
  EnquiryHandler?(answer: CodeDataPair, paras: CodesParas, record: T): void;
  SelectHandler?(paras: CodesParas, record: T): CodeSelect[] | undefined;
  ActivityStateHandler?(answer: CodeDataPair, paras: CodesParas, record: T): void;
  /** What a command writes; without it the function takes the value. */
  CommandValue?: number;
}

type Entry<T> = CodeParaPropertyPair<T> & { CodesParas: CodesParas; Option: number };

/** The codes behind one record: reads them into it, writes them from it and follows their live values. */
export class CodeBundle<T extends object> {
  private readonly entries: Entry<T>[] = [];

  /** Codes that the family or the firmware lacks take no part; for a device on the bus its own firmware counts. */
  constructor(
    private readonly device: QuarvDeviceProvider,
    private readonly firmware = device.firmwareVersion,
  ) {}

  /** The offset of a resource moves every code. */
  AddCodesForEnquiryAndSelect(pairs: readonly CodeParaPropertyPair<T>[], offset = 0): this {
    this.entries.push(...this.resolve(pairs, offset));
    return this;
  }

  /** A text whose parts lie in several codes. */
  AddConcatenatedCodesForEnquiryAndSelect(
    Property: keyof T & string,
    genericCodes: readonly number[],
    offset = 0,
  ): this {
    const pairs = genericCodes.map((GenericCode, i) => ({
      GenericCode,
      Property,
      Option: i ? CodeParaOption.Concat : CodeParaOption.None,
    }));
    return this.AddCodesForEnquiryAndSelect(pairs, offset);
  }

  /** Takes over what other bundles have and this one lacks. */
  Concat(...bundles: CodeBundle<T>[]): this {
    const isNew = (entry: Entry<T>) =>
      !this.entries.some(({ CodesParas }) => CodesParas.Code === entry.CodesParas.Code);
    for (const { entries } of bundles) this.entries.push(...entries.filter(isNew));
    return this;
  }

  /** Gives the record a function for each command. */
  GetFunctions(record: T, pairs: readonly CodeParaPropertyPair<T>[] = this.entries, offset = 0): T {
    for (const { CodesParas, Property, CommandValue } of this.resolve(pairs, offset)) {
      if (CodesParas.Type !== CodeParaType.FUNCTION || !Property) continue;
      const send = (value?: number) => this.device.save([{ code: CodesParas.Code, data: CommandValue ?? value }]);
      Object.assign(record, { [Property]: send });
    }
    return record;
  }

  /** Reads everything into the record. Fails when the device takes too long; the record then stays as it was. */
  EnqueueCodesForEnquiry(maxAge: MaxAge, record: T): Observable<T> {
    return defer(() => {
      this.GetFunctions(record);
      const entries = this.entries.filter(
        ({ CodesParas, Option }) => CodesParas.Type !== CodeParaType.FUNCTION && !(Option & CodeParaOption.NoEnquiry),
      );
      return this.device.EnqueueCodesForEnquiryAsync(entries.map(enquiryFor), maxAge).pipe(
        timeout({ first: CONSTANTS.TIMEOUT_DELAY }),
        map((answers) => {
          const unread = new Set(
            entries.filter((_, i) => answers[i]!.code === undefined).map(({ Property }) => Property),
          );
          entries.forEach((entry, i) => {
            const answer = answers[i]!;
            // A text of which one part is missing stays as it was.
            const isIncomplete = entry.Property !== undefined && unread.has(entry.Property);
            if (answer.code !== undefined && !isIncomplete) take(entry, answer, record, entry.EnquiryHandler);
          });
          return record;
        }),
      );
    });
  }

  /** Writes every property that the record has. Fails when the device refuses a value or takes too long. */
  EnqueueCodesForSelect(record: T): Observable<true> {
    return defer(() => this.device.save(this.selectsFrom(record)));
  }

  /** Keeps the record up to date and emits it with each live value. A period is counted in units of 10 ms. */
  ConnectActivityStates(period: number, record: T): Observable<T> {
    const entries = this.entries.filter(
      ({ CodesParas, Option, ActivityStateHandler }) =>
        CodesParas.Type !== CodeParaType.FUNCTION && (ActivityStateHandler ?? Option & CodeParaOption.ActivityState),
    );
    if (!entries.length) return of(record);
    return this.device.activityStates
      .registerCodes(() => entries.map(enquiryFor), 10 * period)
      .pipe(
        map((answer) => {
          const entry = entries.find(({ CodesParas }) => CodesParas.Code === answer.code);
          if (entry && !answer.isSilent)
            take(entry, answer, record, entry.ActivityStateHandler ?? entry.EnquiryHandler);
          return record;
        }),
      );
  }

  private selectsFrom(record: T): CodeSelect[] {
    /** What is left of the texts whose parts go into several codes. */
    const rests = new Map<string, string>();
    return this.entries.flatMap(({ CodesParas, Option, Property, SelectHandler }) => {
      if (CodesParas.Type === CodeParaType.FUNCTION) return [];
      if (SelectHandler) return SelectHandler(CodesParas, record) ?? [];
      const value = Property && (record[Property] as ParaValue | undefined)?.Value;
      if (!Property || value === undefined || value === null) return [];
      if (CodesParas.Type !== CodeParaType.STRING) return [selectFor(value, CodesParas, Option)];
      const text = rests.get(Property) ?? String(value);
      rests.set(Property, text.slice(CodesParas.Max));
      return [selectFor(text.slice(0, CodesParas.Max), CodesParas, Option)];
    });
  }

  private resolve(pairs: readonly CodeParaPropertyPair<T>[], offset: number): Entry<T>[] {
    return pairs.flatMap((pair) => {
      const paras = pair.CodesParas ?? this.device.GetDeviceDependentCodeParas(pair.GenericCode ?? -1);
      if (!paras || paras.Code < 0 || !this.isSupported(paras)) return [];
      const CodesParas = { ...paras, Code: paras.Code + offset };
      return [{ ...pair, CodesParas, Option: pair.Option ?? CodeParaOption.None }];
    });
  }

  private isSupported({ MinFirmware, MaxFirmware }: CodesParas): boolean {
    return this.firmware !== undefined && MinFirmware <= this.firmware && this.firmware <= MaxFirmware;
  }
}

function enquiryFor({ CodesParas: { Code, Type } }: { CodesParas: CodesParas }): CodeEnquiry {
  return { code: Code, isStringData: Type === CodeParaType.STRING, isBytesData: Type === CodeParaType.BYTESDATA };
}

type Handler<T> = (answer: CodeDataPair, paras: CodesParas, record: T) => void;

function take<T extends object>(entry: Entry<T>, answer: CodeDataPair, record: T, handler?: Handler<T>): void {
  const { CodesParas, Option, Property } = entry;
  if (handler) return handler(answer, CodesParas, record);
  if (!Property) return;
  const value = valueFromDevice(answer, CodesParas, Option);
  const before = Option & CodeParaOption.Concat ? (record[Property] as ParaValue<string> | undefined) : undefined;
  const Paras = { ...CodesParas, ...(before && { ...before.Paras, Max: before.Paras.Max + CodesParas.Max }) };
  Object.assign(record, { [Property]: { Paras, Value: before ? `${before.Value ?? ''}${value}` : value } });
}
