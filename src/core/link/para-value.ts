import { type CodesParas, codesParas } from '@core/model/codes/codes-paras';
import type { QuarvDeviceProvider } from './quarv-device-provider';

/** A value with the description of its code, from which screens take its limits. */
export interface ParaValue<T = unknown> {
  Paras: CodesParas;
  Value?: T;
}

/** What a property holds before it is first read. Further codes hold the other parts of a text that is spread over several. */
export function GetInitialValue<T>(
  device: QuarvDeviceProvider,
  genericCode: number,
  furtherCodes: readonly number[] = [],
): ParaValue<T> {
  return initialValue([genericCode, ...furtherCodes].map((code) => device.GetDeviceDependentCodeParas(code)));
}

/** The same for a device on the device's bus, whose codes have descriptions of their own. */
export function GetInitialValueMXB<T>(
  descriptions: readonly CodesParas[],
  code: number,
  furtherCodes: readonly number[] = [],
): ParaValue<T> {
  return initialValue([code, ...furtherCodes].map((code) => descriptions.find(({ Code }) => Code === code)));
}

function initialValue<T>([first = codesParas(-1), ...further]: (CodesParas | undefined)[]): ParaValue<T> {
  const Max = further.reduce((sum, paras) => sum + (paras?.Max ?? 0), first.Max);
  return { Paras: { ...first, Max }, Value: first.Default as T };
}
