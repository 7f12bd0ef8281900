import { ErrorHandler, Injectable, Injector, inject } from '@angular/core';
import { ReplaySubject } from 'rxjs';
import { logCopy } from '@app/services/log-copy';
import { LoggingProvider } from '@app/services/logging';
import { OverlaysProvider } from '@app/services/overlays';
import { SettingsProvider } from '@app/services/settings';
import { CONSTANTS } from '@core/model/constants';
import { AppRuntime } from '@platform/app-runtime';
import { DeviceInfo } from '@platform/device-info';
import { type CrashReport, type ReportedDevice, reportedError, textOf } from './crash-report';

/** What browsers and the toolkit report although nothing is wrong for the user. */
const HARMLESS = /removeView was not found$|ResizeObserver loop/;

/** How browsers tell that a part of the app didn't come: the link is down, or the server has a newer app by now. */
const NOT_LOADED = /dynamically imported module|importing a module script failed/i;

/** Gets every error that nothing else handles: the first one opens the error page, the later ones join its report. */
@Injectable({ providedIn: 'root' })
export class GlobalErrorHandler extends ErrorHandler {
  // The framework makes the error handler before anything else, and most services need the framework.
  private readonly injector = inject(Injector);
  private report?: CrashReport;
  private lastError = '';
  private isAnnounced = false;

  /** The report that the error page is to show. There is one at most in a run of the app. */
  readonly appHasException = new ReplaySubject<CrashReport>(1);

  /** The user's devices, once their list is loaded. */
  deviceList: () => ReportedDevice[] = () => [];

  override handleError(error: unknown): void {
    const text = textOf(error);
    const isTimeout = text === 'TimeoutError' || (error as Error | undefined)?.name === 'TimeoutError';
    if (isTimeout) return this.noteTimeout(error);
    if (HARMLESS.test(text)) return;
    if (NOT_LOADED.test(text)) return this.injector.get(OverlaysProvider).notLoadedToast();
    const isNew = text !== this.lastError;
    this.lastError = text;
    if (isNew) super.handleError(error);
    if (!this.isAnnounced) this.announce(this.createReport(error));
    else if (isNew) this.report?.Errors.push(reportedError(error));
  }

  /** A slow device is no reason to end the app, but somebody has forgotten to tell the user. */
  private noteTimeout(error: unknown): void {
    this.injector.get(LoggingProvider).log('errors', error);
    if (DEVELOPMENT) super.handleError(error);
  }

  /** Opens the error page. */
  announce(report: CrashReport): void {
    this.isAnnounced = true;
    this.appHasException.next(report);
  }

  /** Begins a new report. What only the phone knows is added when it has answered. */
  createReport(error: unknown, text?: string): CrashReport {
    const { platforms, isNative } = this.injector.get(AppRuntime);
    const settings = { ...this.injector.get(SettingsProvider).allSettings(), QuarvFirmwareCollection: undefined };
    const report: CrashReport = {
      Errors: [reportedError(error, text)],
      Logs: structuredClone(this.injector.get(LoggingProvider).history()),
      QuarvDevices: this.deviceList(),
      stackTrace: `'''STACK_BEGIN__${new Error().stack}__STACK_END`,
      App: { Settings: logCopy(settings) },
      Platform: { NavigatorPlatform: navigator.platform, UserAgent: navigator.userAgent, Platforms: platforms },
    };
    if (isNative) void this.addPhone(report);
    this.report = report;
    return report;
  }

  private async addPhone(report: CrashReport): Promise<void> {
    const info = this.injector.get(DeviceInfo);
    report.App.VersionNumber = CONSTANTS.APP_VERSION_NUMBER_AS_STRING;
    const [version, phone] = await Promise.allSettled([info.appVersion(), info.phone()]);
    if (version.status === 'fulfilled') report.App.VersionNumber = version.value;
    if (phone.status === 'rejected') return;
    const { webView, manufacturer, model, os } = phone.value;
    report.Device = { NativePlatformVersion: webView, Manufacturer: manufacturer, Model: model, OS: os };
  }
}
