import type { CodeDataPair } from '@core/link/code-data-pair';
import type { MaxAge, QuarvDeviceProvider } from '@core/link/quarv-device-provider';
import { map, type Observable } from 'rxjs';

/**
 * Reads several codes at once and answers by name. What the device refuses is missing in the answer; a code that the family
 * lacks (-1) or that isn't given is not asked for.
 */
export function readParameters<Name extends string>(
  device: QuarvDeviceProvider,
  codes: Partial<Record<Name, number | false>>,
  maxAge?: MaxAge,
): Observable<Partial<Record<Name, CodeDataPair>>> {
  const asked = (Object.entries(codes) as [Name, number | false][]).flatMap(([name, code]) =>
    typeof code === 'number' && code >= 0 ? [{ name, code }] : [],
  );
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
