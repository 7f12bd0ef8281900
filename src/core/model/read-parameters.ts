import type { CodeDataPair } from '@core/link/code-data-pair';
import type { QuarvDeviceProvider } from '@core/link/quarv-device-provider';
import { map, type Observable } from 'rxjs';
import { codeOfParameter } from './codes/generic-code-map';
import type { Parameter } from './codes/parameter';

/**
 * Reads several parameters at once and answers by name. What the device refuses is missing in the answer; what its family lacks
 * isn't asked for, nor what is given as false.
 */
export function readParameters<Name extends string>(
  device: QuarvDeviceProvider,
  parameters: Partial<Record<Name, Parameter | false>>,
  maxAge?: number,
): Observable<Partial<Record<Name, CodeDataPair>>> {
  const asked = (Object.entries(parameters) as [Name, Parameter | false][])
    .map(([name, parameter]) => ({ name, code: parameter ? codeOfParameter(device.family, parameter) : -1 }))
    .filter(({ code }) => code >= 0);
  return device.EnqueueCodesForEnquiryAsync(asked, maxAge).pipe(
    map((answers) => {
      const answered: Partial<Record<Name, CodeDataPair>> = {};
      asked.forEach(({ name }, i) => {
        if (answers[i]?.code !== undefined) answered[name] = answers[i];
      });
      return answered;
    }),
  );
}
