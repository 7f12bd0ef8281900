import { map, type OperatorFunction } from 'rxjs';
import { type CodeDataPair, FAILED_READ } from './code-data-pair';

/** The device has refused a write, or has not taken it in time. */
export class NotSavedError extends Error {
  constructor(readonly code?: number) {
    super(`code ${code} was not saved`);
  }
}

/** Turns the answers to writes into true, or into a failure when one of them was not taken. */
export function confirmSaved(): OperatorFunction<CodeDataPair[], true> {
  return map((answers) => {
    const failed = answers.find(isRefused);
    if (failed) throw new NotSavedError(failed.code);
    return true;
  });
}

function isRefused({ data, dataUnsigned, noAck }: CodeDataPair): boolean {
  return !noAck && (dataUnsigned === FAILED_READ || (data === -1 && dataUnsigned === undefined));
}
