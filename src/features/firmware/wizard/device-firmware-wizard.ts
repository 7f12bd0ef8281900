import { computed, inject, Injectable, signal } from '@angular/core';
import {
  catchError,
  combineLatest,
  concat,
  concatMap,
  defer,
  EMPTY,
  filter,
  first,
  ignoreElements,
  interval,
  map,
  merge,
  type Observable,
  of,
  switchMap,
  tap,
  throwError,
  timeout,
  timer,
} from 'rxjs';
import { DeviceConnection } from '@app/devices/device-connection';
import { ModuleRefusal } from '@app/devices/wifi-module-api';
import { DeviceSelection } from '@app/shell/start/device-selection';
import { SlidesProvider } from '@app/wizard/slides.provider';
import { firmwareText, updatedProduct } from '@core/model/firmware-updates';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { isWriting, type Status } from '@core/model/wifi-module-status';
import { BackupAndRestoreWizardModal } from '@features/backup/pages';
import { firmwareForModel, textOfFault } from '../fitting-firmware';
import { NetworkModuleUpdateInAppModal } from '../pages';
import { FirmwareWizard, isOfLogin, SHORTEST_OPENING } from './firmware-wizard';
import { FirmwareWizardStep as Step, isBusy, isIdle, stepAfter, TRANSFERRED } from './update-step';

const NO = () => false;
/** Milliseconds after each answer of the module. */
const PAUSES = { transfer: 4000, installation: 2000 };
/** How long a module may take to forget what it had before. */
const LONGEST_CLEARING = 60_000;
/** On the scale of the codes, which is that of the progress too. */
const LAST_CODE = 899;
const [ERASED, WRITTEN] = [399, 499];

/**
 * Gives a device new firmware: its Wi-Fi module fetches or gets the file, and then writes it into the device by itself. What the
 * module tells decides on the next step, so that an update can be taken up again whatever has come between.
 */
@Injectable()
export class DeviceFirmwareWizard extends FirmwareWizard {
  private readonly connection = inject(DeviceConnection);
  private readonly selection = inject(DeviceSelection);

  readonly texts = 'QUARV_DEVICE_FIRMWARE_UPDATE';
  readonly fileEnd = '.mhx';
  readonly installed = computed(() => this.status()?.ConnectedDevice.FirmwareVersion);
  protected readonly newest = computed(() => {
    const product = updatedProduct(this.record().DeviceModel) ?? -1;
    return this.collection.catalogue().QuarvDevice.find(({ ProductID }) => ProductID.includes(product));
  });

  /** The device can't be updated in this way. */
  readonly isImpossible = signal(false);
  private isBackupRestoreRunning = false;
  /** What people have asked for, until the module has heard of it. */
  private asked?: 'transfer' | 'installation';

  readonly slides: SlidesProvider<Step> = new SlidesProvider<Step>([
    { ID: Step.FIRMWARE_INFO, onEnter: () => this.run(this.open()) },
    { ID: Step.NETWORK_MODULE_REQUIREMENTS, canGoBack: NO },
    { ID: Step.AUTHPARAMS, canGoBack: NO, isValid: () => this.login().valid(), onNext: () => this.logInAgain() },
    {
      ID: Step.UPDATE_WARNINGS,
      canGoBack: NO,
      NextStepID: Step.BACKUP_SETTINGS,
      isValid: () => this.confirmed.warnings().value(),
    },
    { ID: Step.BACKUP_SETTINGS, NextStepID: Step.FIRMWARE_SELECTION, isValid: () => this.confirmed.backup().value() },
    {
      ID: Step.FIRMWARE_SELECTION,
      goBackStepId: () => Step.BACKUP_SETTINGS,
      onEnter: (direction) => this.preferNewest(direction),
      isValid: () => this.isFirmwareChosen(),
      onNext: () => this.order('transfer', Step.FIRMWARE_UPLOAD),
    },
    { ID: Step.FIRMWARE_UPLOAD, canGoBack: NO, onEnter: () => this.run(this.stayAwake.during(this.upload())) },
    {
      ID: Step.FIRMWARE_INSTALLATION_PREPARATION,
      goBackStepId: () => Step.FIRMWARE_SELECTION,
      isValid: () => this.confirmed.installation().value(),
      onNext: () => this.order('installation', Step.FIRMWARE_INSTALLATION),
    },
    { ID: Step.FIRMWARE_INSTALLATION, canGoBack: NO, onEnter: () => this.run(this.stayAwake.during(this.install())) },
    { ID: Step.UPDATE_ERROR, canGoBack: NO, onEnter: () => this.run(this.recover()) },
    {
      ID: Step.FIRMWARE_INSTALLATION_DONE,
      canGoBack: NO,
      nextText: () => 'SHARED.BUTTONS.DONE',
      onNext: () => this.finish(),
    },
  ]);

  /** A device that has lost its firmware tells 0. */
  versionText = (version?: number): string => firmwareText(version || undefined);

  /** Connects to the device for a backup of its settings. */
  async backupSettings(): Promise<void> {
    if (this.isBackupRestoreRunning) return;
    this.isBackupRestoreRunning = true;
    const { onConnectionClosed } = this.overlays;
    // Whoever gives up the connection is still in this wizard.
    this.overlays.onConnectionClosed = () => this.connection.disconnectFromDevice();
    try {
      if (await this.selection.connect(this.record()))
        await this.modals.open(BackupAndRestoreWizardModal, { Mode: 'BACKUP' });
    } finally {
      this.connection.disconnectFromDevice();
      this.overlays.onConnectionClosed = onConnectionClosed;
      this.isBackupRestoreRunning = false;
    }
  }

  async goToNetworkModuleUpdateInAppPage(): Promise<void> {
    const quarvDeviceConnection = this.record();
    await this.modals.close();
    await this.modals.open(NetworkModuleUpdateInAppModal, { quarvDeviceConnection });
  }

  protected async faultOf(file: File): Promise<string | null> {
    try {
      await firmwareForModel(this.record().DeviceModel, await file.text());
      return null;
    } catch (error) {
      return textOfFault(error);
    }
  }

  protected mustStay(): boolean {
    return this.slides.currentStep().ID === Step.FIRMWARE_INSTALLATION;
  }

  protected override async mayClose(): Promise<boolean> {
    const isGivenUp = this.slides.currentStep().ID === Step.UPDATE_ERROR && isWriting(this.code());
    const mayClose = isGivenUp ? await this.confirm('CLOSE_INSTALLATION') : await super.mayClose();
    if (mayClose) this.end(isGivenUp).catch(() => undefined);
    return mayClose;
  }

  protected override finish(): Observable<never> {
    this.end().catch(() => undefined);
    return super.finish();
  }

  private order(what: 'transfer' | 'installation', step: Step): Observable<Step> {
    this.asked = what;
    return of(step);
  }

  private open(): Observable<Step> {
    const status = this.readStatus(PAUSES.installation).pipe(first((status) => status !== undefined));
    return combineLatest([status, timer(SHORTEST_OPENING)]).pipe(switchMap(([status]) => this.firstStep(status)));
  }

  private firstStep({ QuarvDeviceFirmwareUpdate, ConnectedDevice, Module }: Status): Observable<Step> {
    const code = this.code();
    const step = stepAfter('opening', code)!;
    // Whatever else is wrong: this has to come to its end first.
    if (isWriting(code)) return of(step);
    const { DeviceModel } = this.record();
    const { minFirmware, minWifiFirmware } = getValidationParas(DeviceModel).quarvDeviceFirmwareUpdateValidation;
    // A device without firmware tells none, and needs one all the more.
    const { FirmwareVersion = Infinity } = ConnectedDevice;
    if (!QuarvDeviceFirmwareUpdate || !updatedProduct(DeviceModel) || FirmwareVersion < minFirmware) {
      this.isImpossible.set(true);
      return EMPTY;
    }
    if ((Module.WiFiFirmwareVersion ?? 0) < minWifiFirmware) return of(Step.NETWORK_MODULE_REQUIREMENTS);
    return isIdle(code) || code === TRANSFERRED ? this.logIn(step) : of(step);
  }

  /** Lets the module get the file, or watches how it does. */
  private upload(): Observable<Step> {
    this.progress.set(0);
    const creeping = interval(200).pipe(
      tap(() => this.creep(100)),
      ignoreElements(),
    );
    return merge(creeping, this.asked === 'transfer' ? this.transfer() : this.follow('transfer'));
  }

  private transfer(): Observable<Step> {
    // An old file would be taken for the new one, and so would an old success.
    const cleared = this.readStatus(PAUSES.installation).pipe(
      filter((status) => status !== undefined),
      concatMap(async () => {
        if (!isIdle(this.code())) await this.end();
        return this.code();
      }),
      first((code) => isIdle(code) || isWriting(code)),
      timeout(LONGEST_CLEARING),
    );
    return cleared.pipe(
      switchMap((code) =>
        isWriting(code) ? of(Step.FIRMWARE_INSTALLATION) : concat(this.send(), this.follow('transfer')),
      ),
    );
  }

  /** Whether the module has the file is told by its code, also when this fails. */
  private send(): Observable<never> {
    return defer(() => {
      const firmware = this.isFromFile() ? this.files()[0]! : this.newest()!.DownloadUrl[0]!.Value;
      return this.modules.transfer(this.record().Host, firmware, this.auth());
    }).pipe(
      catchError((error) => (isOfLogin(error) ? throwError(() => error) : of(this.note(error)))),
      tap({ complete: () => (this.asked = undefined) }),
      ignoreElements(),
    );
  }

  private install(): Observable<Step> {
    this.progress.set(0);
    return concat(this.asked === 'installation' ? this.begin() : EMPTY, this.follow('installation'));
  }

  private begin(): Observable<never> {
    return defer(() => {
      // Nothing else may speak with the device now.
      this.connection.disconnectFromDevice();
      return this.modules.install(this.record().Host, 'begin', this.auth());
    }).pipe(
      catchError((error) => (isOfLogin(error) ? throwError(() => error) : this.hasBegun(error))),
      tap({ complete: () => (this.asked = undefined) }),
      ignoreElements(),
    );
  }

  /** Without a reply the code tells whether the module has heard it. As long as it still waits with the file, it is asked again. */
  private hasBegun(error: unknown): Observable<never> {
    return this.readStatus(PAUSES.installation).pipe(
      first((status) => status !== undefined),
      switchMap(() => {
        if (this.code() >= 200) return EMPTY;
        const wasLost = this.code() === TRANSFERRED && !(error instanceof ModuleRefusal);
        return wasLost ? this.begin() : throwError(() => error);
      }),
    );
  }

  /** Reads on until the code leads to another step. */
  private follow(phase: 'transfer' | 'installation'): Observable<Step> {
    return defer(() => {
      let [before, since] = [this.code(), Date.now()];
      return this.readStatus(PAUSES[phase]).pipe(
        map((status) => {
          const code = this.code();
          if (code !== before) since = Date.now();
          const step = stepAfter(phase, code, { code: before, waited: Date.now() - since });
          before = code;
          if (status && phase === 'installation') this.creep(400);
          return step;
        }),
        first((step) => step !== undefined),
      );
    });
  }

  /** The module only tells in which part it is: within that the bar moves on by itself. */
  private creep(part: number): void {
    const code = this.code();
    const isAtEnd = code === ERASED || code === WRITTEN;
    this.progress.update((progress) =>
      isAtEnd ? (100 * code) / LAST_CODE : Math.min(100, progress + 0.33 + part / LAST_CODE),
    );
  }

  /** Tells the module once that the update is over. Until then a success may still come. */
  private recover(): Observable<Step> {
    return this.readStatus(PAUSES.installation).pipe(
      filter((status) => status !== undefined),
      concatMap(async () => {
        const isDone = stepAfter('installation', this.code()) === Step.FIRMWARE_INSTALLATION_DONE;
        if (isDone) return Step.FIRMWARE_INSTALLATION_DONE;
        if (isBusy(this.code())) return undefined;
        await this.end();
        return Step.UPDATE_ERROR;
      }),
      first((step) => step !== undefined),
      filter((step) => step !== Step.UPDATE_ERROR),
    );
  }

  /** Lets the module forget the update, but never while it is writing the device, unless people want just that. */
  private async end(isForced = false): Promise<void> {
    const { Host } = this.record();
    const status = await this.modules.status(Host).catch(() => undefined);
    const code = status?.QuarvDeviceFirmwareUpdate?.StatusModuleUpdateFirmwareHost;
    if (!isForced && (code === undefined || isBusy(code))) return;
    await this.modules.install(Host, 'end', this.auth()).catch((error) => {
      if (isOfLogin(error)) throw error;
      this.note(error);
    });
  }

  private note(error: unknown): void {
    this.logging.log('appEvents', String(error));
  }
}
