import { logCopy } from '@app/services/log-copy';
import type { LogEntry } from '@app/services/logging';

/** What the user sends to the support, as JSON. It holds no credentials. */
export interface CrashReport {
  readonly Errors: ReportedError[];
  readonly Logs: Readonly<Record<string, readonly LogEntry[]>>;
  readonly QuarvDevices: readonly ReportedDevice[];
  readonly stackTrace: string;
  readonly App: { readonly Settings: unknown; VersionNumber?: string };
  readonly Platform: {
    readonly NavigatorPlatform: string;
    readonly UserAgent: string;
    readonly Platforms: readonly string[];
  };
  /** Only of an installed app. */
  Device?: {
    readonly NativePlatformVersion: string;
    readonly Manufacturer: string;
    readonly Model: string;
    readonly OS: string;
  };
}

export interface ReportedError {
  readonly AsString: string;
  readonly Name?: string;
  readonly Message?: string;
  readonly Stack?: string;
}

export interface ReportedDevice {
  readonly ID?: number;
  readonly Model?: string;
  readonly Host?: string;
  readonly Port?: string;
  readonly DisplayName?: string;
  readonly IsDefault: boolean;
  readonly IsCurrentConnectedDevice: boolean;
}

/** Anything can be thrown: texts, plain objects, nothing at all. */
export function reportedError(error: unknown, text = textOf(error)): ReportedError {
  const { name, message, stack } = (copyOf(error) ?? {}) as Partial<Error>;
  return {
    AsString: text,
    ...(name && { Name: name }),
    ...(message && { Message: message }),
    ...(stack && { Stack: stack }),
  };
}

export function textOf(error: unknown): string {
  const copy = copyOf(error instanceof Error ? String(error) : error);
  return typeof copy === 'object' ? JSON.stringify(copy) : String(copy);
}

/** Without secrets, as the log keeps it. */
function copyOf(error: unknown): unknown {
  try {
    return logCopy(error);
  } catch {
    return String(error);
  }
}
