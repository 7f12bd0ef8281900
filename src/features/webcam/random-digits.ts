/** Sixteen hexadecimal digits. The browser's own identifiers exist on encrypted pages only. */
export const randomDigits = (): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(8)), (byte) => byte.toString(16).padStart(2, '0')).join('');
