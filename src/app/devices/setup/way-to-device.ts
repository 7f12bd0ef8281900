import { inject, Injectable, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import {
  catchError,
  concat,
  defer,
  EMPTY,
  exhaustMap,
  from,
  ignoreElements,
  map,
  merge,
  type Observable,
  of,
  repeat,
  retry,
  skip,
  Subject,
  switchAll,
  switchMap,
  takeUntil,
  takeWhile,
  tap,
  throwError,
  timer,
} from 'rxjs';
import { Alerts } from '@app/services/alerts';
import { WifiOrLocationOff } from '@platform/phone-wifi';
import { PlatformError } from '@platform/platform-error';
import { ModuleRefusal } from '../wifi-module-api';
import { AddDeviceWizardStep as Step } from './add-device-wizard-step';
import { AddDeviceWizardFailure, AddDeviceWizardProvider } from './add-device-wizard.provider';

/** Why the firmware of the Wi-Fi module can't be brought up to date. Ends of texts' keys. */
type FirmwareError = 'FAILED' | 'FIRMWARE_NOT_DOWNLOADED' | 'FIRMWARE_TOO_OLD';

const SECOND = 1000;
/** Seconds that a Wi-Fi module takes to start. */
const STARTING = 36;
/** Between two scans, and before each attempt to reach the device. */
const PAUSE = 5 * SECOND;
const SCANS = 4;
const MORE_ATTEMPTS = 3;
/** Taps on the progress bar that end the wait. */
const IMPATIENT = 3;

/** From the start of a new device until the app speaks with it, and its Wi-Fi module has a firmware that is new enough. */
@Injectable()
export class WayToDevice {
  private readonly provider = inject(AddDeviceWizardProvider);
  private readonly alerts = inject(Alerts);
  private readonly translate = inject(TranslateService);

  /** Percent of the time that the device's own Wi-Fi takes to appear. */
  readonly waitForAPProgress = signal(0);
  readonly scanningForAPs = signal(false);
  readonly connectingToDevice = signal(false);
  readonly taps = new Subject<void>();
  readonly picked = new Subject<string>();
  readonly firmwareUpdateSuccessful = signal(false);
  readonly firmwareError = signal<FirmwareError>('FAILED');

  /** Waits for the device's own Wi-Fi, and joins the one that is picked. Each of these tells the step that follows. */
  findAccessPoint(): Observable<Step> {
    this.scanningForAPs.set(false);
    this.connectingToDevice.set(false);
    this.firmwareUpdateSuccessful.set(false);
    const scan = defer(() => this.provider.accessPointScan()).pipe(
      retry({ count: 1, delay: (error) => this.settingsOpened(error) }),
      catchError((error) => (isHopeless(error) ? throwError(() => error) : EMPTY)),
      repeat({ count: SCANS, delay: PAUSE }),
    );
    const look = concat(
      this.waitForAccessPoint(),
      defer(() => {
        this.scanningForAPs.set(true);
        return scan;
      }),
    ).pipe(ignoreElements(), takeUntil(this.picked));
    const join = this.picked.pipe(
      exhaustMap((ssid) => {
        this.connectingToDevice.set(true);
        return from(this.provider.connectToAccessPoint(ssid)).pipe(
          switchMap(() => this.connectToDevice(MORE_ATTEMPTS)),
        );
      }),
    );
    return merge(look, join).pipe(catchError(() => of(Step.CONNECT_TO_HOTSPOT_MANUALLY)));
  }

  /** Tries to reach the device, without a number for as long as it takes. Tells what follows. */
  connectToDevice(moreAttempts?: number): Observable<Step> {
    return timer(PAUSE).pipe(
      switchMap(() => this.provider.checkDeviceWiFiModuleVersionUpToDate()),
      retry({
        count: moreAttempts,
        delay: (error) => (error === AddDeviceWizardFailure.CONNECTION_FAILED ? of(0) : throwError(() => error)),
      }),
      map((isUpToDate) => {
        if (isUpToDate || this.firmwareUpdateSuccessful()) return Step.SELECT_NETWORK;
        return this.provider.hasFirmware ? Step.FIRMWARE_UPDATE_REQUIRED : this.notUpdated('FIRMWARE_NOT_DOWNLOADED');
      }),
      catchError((error) => {
        if (error === AddDeviceWizardFailure.WRONG_DEVICE) return defer(() => this.wrongDevice());
        if (error !== AddDeviceWizardFailure.MANUAL_FIRMWARE_UPDATE_REQUIRED) throw error;
        return of(this.notUpdated('FIRMWARE_TOO_OLD'));
      }),
    );
  }

  /** Gives the Wi-Fi module its new firmware, and finds back to the device. */
  updateFirmware(): Observable<Step> {
    const reconnect = (isTaken: boolean) =>
      timer(STARTING * SECOND).pipe(
        tap(() => this.firmwareUpdateSuccessful.set(isTaken)),
        switchMap(() => this.provider.connectToAccessPoint()),
        switchMap(() => this.connectToDevice(MORE_ATTEMPTS)),
        catchError(() => of(Step.CONNECT_TO_HOTSPOT_MANUALLY)),
      );
    return defer(() => this.provider.uploadWiFiModuleFirmware()).pipe(
      map(() => reconnect(true)),
      // The module may restart before its answer is out. Then its version tells whether it has the new firmware.
      catchError((error) => of(error instanceof ModuleRefusal ? of(this.notUpdated('FAILED')) : reconnect(false))),
      switchAll(),
    );
  }

  private waitForAccessPoint(): Observable<unknown> {
    return timer(0, SECOND).pipe(
      takeWhile((seconds) => seconds <= STARTING),
      tap((seconds) => this.waitForAPProgress.set((seconds / STARTING) * 100)),
      takeUntil(this.taps.pipe(skip(IMPATIENT - 1))),
    );
  }

  /** Asks people to switch on what the phone needs for a scan. */
  private settingsOpened(error: unknown): Observable<unknown> {
    if (!(error instanceof WifiOrLocationOff)) return throwError(() => error);
    return from(this.alerts.tell('DEVICES.ADD_DEVICE_WIZARD.ALERT_ENABLE_SETTINGS.MESSAGE'));
  }

  private notUpdated(error: FirmwareError): Step {
    this.firmwareError.set(error);
    return Step.ERROR_MANUAL_FIRMWARE_UPDATE;
  }

  private async wrongDevice(): Promise<Step> {
    const { TITLE: header, MESSAGE } = this.translate.instant('APP.ALERT_WRONG_DEVICE');
    const message = MESSAGE.replace('#deviceModel', () => this.provider.modelName);
    await this.alerts.open({ header, message }).answer;
    await this.provider.leave();
    return Step.SELECT_MODEL;
  }
}

/** The phone can't look for networks at all. */
const isHopeless = (error: unknown): boolean =>
  error instanceof WifiOrLocationOff || (error instanceof PlatformError && error.kind === 'unsupported');
