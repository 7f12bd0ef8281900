// The names and keys of networks are bytes, nearly always UTF-8. Devices carry texts as one character for each byte.

export const toBytes = (text: string): string => String.fromCharCode(...new TextEncoder().encode(text));

/** What isn't UTF-8 stays as it is. */
export function fromBytes(characters: string): string {
  const bytes = Uint8Array.from(characters, (character) => character.charCodeAt(0));
  try {
    return new TextDecoder('utf-8', { fatal: true, ignoreBOM: true }).decode(bytes);
  } catch {
    return characters;
  }
}
