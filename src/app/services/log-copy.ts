const SECRET = /pass(word|phrase)|Webinterface(Admin|Guest)PW|securityPIN|securityKey|SIMPIN/i;
const CREDENTIALS_IN_ADDRESS = /\/\/[^/\s]*@/g;

/**
 * Copies a value for the log and for crash reports: as JSON, without passwords, PINs and keys at any depth, and with errors
 * as their name, message and stack. Throws for what has no JSON form.
 */
export function logCopy(value: unknown): unknown {
  return JSON.parse(
    JSON.stringify(value, (key, part: unknown) => {
      if (SECRET.test(key)) return undefined;
      if (part instanceof Error) return { name: part.name, message: part.message, stack: part.stack };
      return typeof part === 'string' ? part.replace(CREDENTIALS_IN_ADDRESS, '//') : part;
    }),
  );
}
