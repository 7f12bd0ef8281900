/** Why a call to the phone or browser failed. Its message is for the log; screens choose their text by the kind. */
export class PlatformError extends Error {
  override readonly name = 'PlatformError';

  constructor(
    readonly kind: 'unsupported' | 'timeout' | 'failed',
    message: string,
  ) {
    super(message);
  }
}

/** How the phone's plug-ins say that a call does not exist here. */
const UNSUPPORTED = ['UNIMPLEMENTED', 'UNAVAILABLE'];

/** Of a call for which people take their time: they choose something, or the system asks for their consent. */
export const NO_LIMIT = 2 ** 31 - 1;

/** Runs a call that may throw or never answer: it ends within the limit (milliseconds), and fails as a PlatformError. */
export async function platformCall<T>(name: string, call: () => Promise<T>, limit = 10000): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new PlatformError('timeout', `${name}: no answer in ${limit} ms`)), limit);
  });
  try {
    return await Promise.race([call(), late]);
  } catch (error) {
    if (error instanceof PlatformError) throw error;
    const { code, message = String(error) } = (error ?? {}) as { code?: string; message?: string };
    throw new PlatformError(UNSUPPORTED.includes(code ?? '') ? 'unsupported' : 'failed', `${name}: ${message}`);
  } finally {
    clearTimeout(timer);
  }
}
