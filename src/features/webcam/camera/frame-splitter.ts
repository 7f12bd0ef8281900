/** No camera's picture is larger. What announces more is no picture. */
export const LARGEST_PICTURE = 2 ** 24;
const LONGEST_HEADER = 4096;

/** Cuts a stream of pictures into these. Only what its length is announced of counts as one. */
export class FrameSplitter {
  /** What stood before the next picture, a letter for each byte. */
  private header = '';
  private picture?: Uint8Array<ArrayBuffer>;
  private filled = 0;

  /** The pictures that are complete with these bytes. */
  push(bytes: Uint8Array): Uint8Array<ArrayBuffer>[] {
    const complete = [];
    for (let at = 0; at < bytes.length;) {
      if (!this.picture) {
        at = this.readHeader(bytes, at);
        continue;
      }
      const part = bytes.subarray(at, at + this.picture.length - this.filled);
      this.picture.set(part, this.filled);
      this.filled += part.length;
      at += part.length;
      if (this.filled < this.picture.length) continue;
      complete.push(this.picture);
      this.picture = undefined;
    }
    return complete;
  }

  /** Goes on behind the mark with which a picture begins, or to the end. */
  private readHeader(bytes: Uint8Array, at: number): number {
    let last = this.header.charCodeAt(this.header.length - 1);
    for (; at < bytes.length; at++) {
      const byte = bytes[at]!;
      this.header += String.fromCharCode(byte);
      const isMark = last === 0xff && byte === 0xd8;
      last = byte;
      if (this.header.length > LONGEST_HEADER) this.header = this.header.slice(-LONGEST_HEADER / 2);
      if (!isMark) continue;
      const length = announcedLength(this.header);
      // Looked through once: a stream of nothing but marks would take all the time that the app has.
      this.header = '';
      if (!length) continue;
      this.picture = new Uint8Array(length);
      this.picture.set([0xff, 0xd8]);
      this.filled = 2;
      return at + 1;
    }
    return at;
  }
}

function announcedLength(header: string): number {
  const length = Number([...header.matchAll(/^content-length:\s*(\d+)\s*$/gim)].at(-1)?.[1] ?? 0);
  if (length > LARGEST_PICTURE) throw new RangeError(`a picture of ${length} bytes`);
  return length > 2 ? length : 0;
}
