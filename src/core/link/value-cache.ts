import type { CodeDataPair, CodeEnquiry } from './code-data-pair';

/** The values of a device as they were last read. */
export class ValueCache {
  private readonly values = new Map<number, CodeDataPair & { LastUpdate: number }>();

  /** The value, if it is of the kind asked for and younger than the age in milliseconds. */
  get({ code, isStringData, isBytesData }: CodeEnquiry, maxAge: number): CodeDataPair | undefined {
    const value = this.values.get(code);
    const fits = value && !value.isStringData === !isStringData && !value.isBytesData === !isBytesData;
    return fits && Date.now() - value.LastUpdate < maxAge ? value : undefined;
  }

  /** Keeps an answer, and returns it as it is handed on. */
  keep({ code, isStringData, isBytesData }: CodeEnquiry, answer: CodeDataPair): CodeDataPair {
    const value = { ...answer, code, isStringData, isBytesData, LastUpdate: Date.now() };
    this.values.set(code, value);
    return value;
  }

  forget(code: number): void {
    this.values.delete(code);
  }
}
