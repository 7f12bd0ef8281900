import { defer, EMPTY, from, mergeMap, type Observable, repeat, timeout } from 'rxjs';
import type { CodeDataPair, CodeEnquiry } from './code-data-pair';
import type { QuarvDeviceProvider } from './quarv-device-provider';

/** Longer than the link itself goes on asking: a value that never comes must not hold up the others for good. */
const LONGEST_ANSWER = 75000;

/** Reads the live values of a device again and again for those who follow them. */
export class Activitystates {
  constructor(private readonly device: QuarvDeviceProvider) {}

  /**
   * The values one by one as they arrive, for as long as someone listens and the device object lives. A period is counted
   * in units of 10 ms and begins with the last answer; within it, what others have read is taken too.
   */
  registerCodes(codes: readonly (number | CodeEnquiry)[], period = 100): Observable<CodeDataPair> {
    const enquiries = codes.map((code) => (typeof code === 'number' ? { code } : code));
    if (!enquiries.length) return EMPTY;
    return defer(() => this.device.EnqueueCodesForEnquiryAsync(enquiries, period * 10)).pipe(
      timeout({ first: LONGEST_ANSWER, with: () => EMPTY }),
      mergeMap((answers) => from(answers)),
      repeat({ delay: period * 10 }),
      this.device.untilDestroyed(),
    );
  }
}
