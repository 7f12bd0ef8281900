import { computed, inject, type Signal, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { TranslateService } from '@ngx-translate/core';
import {
  catchError,
  defer,
  finalize,
  from,
  ignoreElements,
  map,
  type Observable,
  of,
  repeat,
  type Subscription,
  tap,
} from 'rxjs';
import { ModuleRefusal, WifiModuleApi } from '@app/devices/wifi-module-api';
import { deviceText } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { stayOpen } from '@app/navigation/open-modal';
import { Alerts } from '@app/services/alerts';
import type { FirmwareEntry } from '@app/services/firmware-catalogue';
import { FirmwareCollection } from '@app/services/firmware-collection';
import { LoggingProvider } from '@app/services/logging';
import { OverlaysProvider } from '@app/services/overlays';
import { StayAwake } from '@app/services/stay-awake';
import { SlideDirection, type SlidesProvider } from '@app/wizard/slides.provider';
import type { ManagedDevice } from '@core/model/managed-device';
import { ApiAuth } from '@core/model/wifi-module';
import type { Status } from '@core/model/wifi-module-status';
import { FirmwareWizardStep, UNKNOWN } from './update-step';

const { AUTHPARAMS, UPDATE_ERROR } = FirmwareWizardStep;

/** The catalogue's newest firmware, or a file of the user's. */
type Source = 'catalogue' | 'file';

/** So long it takes at least until the first step, in milliseconds: what flashes up frightens. */
export const SHORTEST_OPENING = 1500;

export const isOfLogin = (error: unknown): boolean => error instanceof ModuleRefusal && error.isOfLogin;

/**
 * What the update of a device and that of its Wi-Fi module have in common. Both speak with nobody but the module, over HTTP: what
 * it tells, and how it is logged in; where the firmware comes from, and how the wizard is closed.
 */
export abstract class FirmwareWizard {
  protected readonly modules = inject(WifiModuleApi);
  protected readonly collection = inject(FirmwareCollection);
  protected readonly modals = inject(Modals);
  private readonly alerts = inject(Alerts);
  protected readonly overlays = inject(OverlaysProvider);
  protected readonly stayAwake = inject(StayAwake);
  protected readonly logging = inject(LoggingProvider);
  protected readonly translate = inject(TranslateService);

  /** The group of the wizard's texts. */
  abstract readonly texts: string;
  /** What the names of its files end with. */
  abstract readonly fileEnd: string;
  abstract readonly slides: SlidesProvider<FirmwareWizardStep>;
  /** What runs now, and the newest that there is. */
  abstract readonly installed: Signal<number | undefined>;
  protected abstract readonly newest: Signal<FirmwareEntry | undefined>;

  /** The entry in the list of devices of the one that gets new firmware; set once. */
  record: Signal<ManagedDevice> = signal({} as ManagedDevice);

  /** What the module has told last. */
  readonly status = signal<Status | undefined>(undefined);
  /** It doesn't answer at present. */
  readonly isSilent = signal(false);
  readonly code = computed(() => this.status()?.QuarvDeviceFirmwareUpdate?.StatusModuleUpdateFirmwareHost ?? UNKNOWN);
  /** Percent. */
  readonly progress = signal(0);

  readonly auth = signal(new ApiAuth());
  readonly login = form(this.auth, (row) => {
    for (const text of [row.authUserName, row.authPassphrase]) {
      required(text);
      deviceText(text, () => 64);
    }
  });
  /** What people have confirmed. */
  readonly confirmed = form(signal({ warnings: false, backup: false, installation: false }));

  readonly source = form(signal<{ source: Source | null }>({ source: null }));
  readonly isFromFile = computed(() => this.source().value().source === 'file');
  readonly files = signal<readonly File[]>([]);
  /** Why the chosen file can't be installed, as the key of a text: null when it can, unknown while it is being read. */
  readonly fileFault = signal<string | null | undefined>(undefined);
  /** Without a link to it the newest firmware can't be had. */
  protected readonly isNewestAvailable = computed(() => !!this.newest()?.DownloadUrl.length);
  /** Chosen all the same, as without an internet connection. */
  readonly isNewestMissing = computed(() => this.source().value().source === 'catalogue' && !this.isNewestAvailable());
  protected readonly isFirmwareChosen = computed(() => {
    const { source } = this.source().value();
    return source === 'file' ? this.fileFault() === null : source === 'catalogue' && this.isNewestAvailable();
  });
  readonly sources = computed(() => {
    const key = `${this.texts}.WIZARD_STEPS.FIRMWARE_SELECTION`;
    const firmware = this.versionText(this.newest()?.Version);
    return [
      {
        value: 'catalogue' as const,
        text: this.translate.instant(`${key}.AUTO_DOWNLOAD`, { firmware }),
        disabled: !this.isNewestAvailable(),
      },
      { value: 'file' as const, text: `${key}.SELECT_FIRMWARE_FILE.TITLE` },
    ];
  });
  readonly chosenName = computed(() => {
    const name = this.isFromFile() ? this.files()[0]?.name : this.newest()?.DownloadUrl[0]?.Value.split('/').at(-1);
    return name ?? null;
  });
  /** The version that the choice would install, as far as the name of a file tells it. */
  readonly chosenVersion = computed(() => {
    if (!this.isFromFile()) return this.versionText(this.newest()?.Version);
    const name = this.chosenName() ?? '---';
    const [, version] = /_v(\d+)/i.exec(name) ?? [];
    return version ? this.versionText(Number(version)) : name;
  });

  /** Where a new login leads. */
  private afterLogin = FirmwareWizardStep.UPDATE_WARNINGS;

  constructor() {
    stayOpen({ while: () => this.mustStay(), ask: () => this.mayClose() });
    this.collection.renew(true).catch((error) => this.logging.log('appEvents', String(error)));
  }

  abstract versionText(version?: number): string;
  /** The key of the text that tells why a file is no firmware for this device; null for one that is. */
  protected abstract faultOf(file: File): Promise<string | null>;
  protected abstract mustStay(): boolean;

  /** Offered anew to everybody who comes from the steps before. */
  protected preferNewest(direction: SlideDirection): void {
    if (direction === SlideDirection.FORWARD) this.source().value.set({ source: 'catalogue' });
  }

  async chooseFile(files: readonly File[]): Promise<void> {
    this.files.set(files);
    this.fileFault.set(undefined);
    const [file, ...others] = files;
    const isNamed = !!file && !others.length && file.name.endsWith(this.fileEnd);
    const fault = isNamed ? await this.faultOf(file) : `${this.texts}.WIZARD_STEPS.FIRMWARE_SELECTION.WRONG_FILE`;
    // Another one may have been chosen meanwhile.
    if (this.files() === files) this.fileFault.set(fault);
  }

  /** Asks before something is given up. */
  protected async mayClose(): Promise<boolean> {
    return this.slides.isLastStep() || this.confirm('CLOSE');
  }

  protected confirm(question: 'CLOSE' | 'CLOSE_INSTALLATION'): Promise<boolean> {
    return this.alerts.ask(`QUARV_DEVICE_FIRMWARE_UPDATE.${question}.MESSAGE`);
  }

  /** Reads what the module tells, again and again, with a pause after each answer. Nothing comes for one that is missing. */
  protected readStatus(pause: number): Observable<Status | undefined> {
    return defer(() => this.modules.status(this.record().Host).catch(() => undefined)).pipe(
      tap((status) => {
        this.isSilent.set(!status);
        if (status) this.status.set(status);
      }),
      repeat({ delay: pause }),
    );
  }

  /** Leads to a step if the module takes the login, else to where people correct it. */
  protected logIn(next: FirmwareWizardStep): Observable<FirmwareWizardStep> {
    return defer(() => this.modules.login(this.record().Host, this.auth())).pipe(
      map((isTaken) => (isTaken ? next : this.askForLogin(next))),
      catchError((error) => this.failed(error)),
    );
  }

  protected logInAgain(): Observable<FirmwareWizardStep> {
    return defer(() => {
      const close = this.overlays.loadingMessage.present();
      return this.logIn(this.afterLogin).pipe(finalize(close));
    });
  }

  /** Runs what a step does by itself, which leads to another step. After a refused login the step begins anew. */
  protected run(work: Observable<FirmwareWizardStep>): Subscription {
    const step = this.slides.currentStep().ID;
    const failed = (error: unknown) => (isOfLogin(error) ? of(this.askForLogin(step)) : this.failed(error));
    return work.pipe(catchError(failed)).subscribe((next) => this.slides.slideTo(next));
  }

  /** People are done. */
  protected finish(): Observable<never> {
    return from(this.modals.close(true)).pipe(ignoreElements());
  }

  private askForLogin(next: FirmwareWizardStep): FirmwareWizardStep {
    this.afterLogin = next;
    return AUTHPARAMS;
  }

  private failed(error: unknown): Observable<FirmwareWizardStep> {
    this.logging.log('appEvents', String(error));
    return of(UPDATE_ERROR);
  }
}
