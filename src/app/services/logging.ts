import { DestroyRef, Injectable, inject, isDevMode } from '@angular/core';
import dayjs from 'dayjs';
import { tap, type MonoTypeOperatorFunction } from 'rxjs';
import { CONSTANTS } from '@core/model/constants';
import { logCopy } from './log-copy';
import { QuarvStorage } from './storage';

export interface LogEntry {
  /** Local time with its offset. */
  readonly time: string;
  readonly log: unknown;
}

type History = Record<string, LogEntry[]>;

const HISTORY_MAX = 50;
const SAVE_DELAY = 2000;

/** Keeps the last entries of each channel over restarts. They leave the phone only in a crash report. */
@Injectable({ providedIn: 'root' })
export class LoggingProvider {
  private readonly storage = inject(QuarvStorage);
  private entries?: History;
  private pendingSave?: ReturnType<typeof setTimeout>;
  private readonly loaded = this.load();

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.pendingSave));
    if (!isDevMode()) this.captureErrors();
  }

  /** Ends once the stored entries are there; until then nothing is recorded. */
  ready(): Promise<void> {
    return this.loaded;
  }

  /** Records a copy of the value; false when it has none or the stored entries aren't there yet. */
  log(channel: 'appEvents' | 'userActions' | 'userAction' | 'errors', value: unknown): boolean {
    if (!this.entries) return false;
    try {
      const entry = { time: dayjs().format(), log: logCopy(value) };
      this.entries[channel] = [...(this.entries[channel] ?? []), entry].slice(-HISTORY_MAX);
    } catch {
      return false;
    }
    this.pendingSave ??= setTimeout(() => this.save(), SAVE_DELAY);
    return true;
  }

  history(): Readonly<History> {
    return this.entries ?? {};
  }

  /** What it tells is nobody's business any more. */
  clear(): void {
    this.entries &&= {};
    this.save();
  }

  private async load(): Promise<void> {
    this.entries = (await this.storage.get<History>(CONSTANTS.STORAGE_LOGGING_KEY)) ?? {};
  }

  private save(): void {
    clearTimeout(this.pendingSave);
    this.pendingSave = undefined;
    void this.storage.set(CONSTANTS.STORAGE_LOGGING_KEY, this.entries);
  }

  /** What is printed as an error is recorded too. */
  private captureErrors(): void {
    const print = console.error;
    console.error = (...parts: unknown[]) => {
      this.log('appEvents', { 'console.error': parts.length === 1 ? parts[0] : parts });
      print(...parts);
    };
    inject(DestroyRef).onDestroy(() => (console.error = print));
  }
}

/** Prints a stream's failure with a tag that tells where it passed, and lets everything through. */
export const debug = <T>(tag: string): MonoTypeOperatorFunction<T> =>
  tap({ error: (error: unknown) => console.error(`ERROR >>> ${tag} ${asText(error)}`) });

function asText(error: unknown): string {
  if (error instanceof Error) return error.stack ?? `${error.name}: ${error.message}`;
  try {
    return JSON.stringify(logCopy(error));
  } catch {
    return String(error);
  }
}
