import type { CodeDataPair } from '@core/link/code-data-pair';
import type { MaxAge, QuarvDeviceProvider } from '@core/link/quarv-device-provider';
import { map, type Observable } from 'rxjs';
import { codeOfParameter } from './codes/generic-code-map';
import type { Parameter } from './codes/parameter';

/**
 * Reads several parameters at once, given by their names or codes, and answers by name. What the device refuses is missing in the
 * answer; what the family lacks, or what isn't given, is not asked for.
 */
export function readParameters<Name extends string>(
  device: QuarvDeviceProvider,
  parameters: Partial<Record<Name, Parameter | number | false>>,
  maxAge?: MaxAge,
): Observable<Partial<Record<Name, CodeDataPair>>> {
  const asked = (Object.entries(parameters) as [Name, Parameter | number | false][]).flatMap(([name, parameter]) => {
    const code = typeof parameter === 'string' ? codeOfParameter(device.family, parameter) : parameter;
    return typeof code === 'number' && code >= 0 ? [{ name, code }] : [];
  });
  return device.enqueueCodesForEnquiryAsync(asked, maxAge).pipe(
    map((answers) => {
      const answered: Partial<Record<Name, CodeDataPair>> = {};
      asked.forEach(({ name }, i) => {
        if (answers[i]?.code !== undefined) answered[name] = answers[i];
      });
      return answered;
    }),
  );
}
