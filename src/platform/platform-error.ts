/** Why a call to the phone or browser failed. Its message is for the log; screens choose their text by the kind. */
export class PlatformError extends Error {
  constructor(
    readonly kind: 'unsupported' | 'timeout' | 'failed',
    message: string,
    cause?: unknown,
  ) {
    super(message, { cause });
    this.name = 'PlatformError';
  }
}
