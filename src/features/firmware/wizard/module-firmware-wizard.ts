/*
 * Takes a Wi-Fi module through its update as a row of slides. Opening waits until the module is
 * free and then logs in; after the warnings the user picks either the downloaded firmware or a
 * file. Both ways meet in `take()`, which keeps the image in a field that `install()` later sends,
 * so no route may reach the installation without passing there. Methods that return a `Step`
 * thereby choose the next slide, and `progress` is shared by the download and the installation.
 */
import { computed, inject, Injectable } from '@angular/core';
import {
  combineLatest,
  defer,
  first,
  ignoreElements,
  interval,
  map,
  merge,
  type Observable,
  of,
  type Subscription,
  switchMap,
  tap,
  timer,
} from 'rxjs';
import { firmwareImage, ModuleRefusal } from '@app/devices/wifi-module-api';
import { FirmwareFile } from '@app/services/firmware-file';
import { SlidesProvider } from '@app/wizard/slides.provider';
import { ESPChipModel, ModuleType } from '@core/model/wifi-module';
import { chipOf, isWriting } from '@core/model/wifi-module-status';
import { ModuleUpload } from '../module-upload';
import { FirmwareWizard, SHORTEST_OPENING } from './firmware-wizard';
import { FirmwareWizardStep as Step } from './update-step';

const NO = () => false;
const PAUSE = 2000;

/** Gives a Wi-Fi module new firmware, which the app itself has downloaded and tested, or gets from its user. */
@Injectable()
export class ModuleFirmwareWizard extends FirmwareWizard {
  private readonly downloads = inject(FirmwareFile);
  private readonly uploads = inject(ModuleUpload);
  private image?: File;

  readonly texts = 'NETWORK_MODULE_UPDATE_IN_APP';
  readonly fileEnd = 'firmware.bin';
  readonly installed = computed(() => this.status()?.Module.WiFiFirmwareVersion);
  /** Unknown until the module has told its chip: that of the other one would be its end. */
  protected readonly newest = computed(() => {
    const status = this.status();
    if (!status) return undefined;
    const { module_type } = status.Module;
    // These two module types count as ESP32 without asking `chipOf()`; for the others the status
    // decides. With no status yet the result is `undefined`, not a guess.
    const isNewer = module_type === ModuleType.ESP32DEV || module_type === ModuleType.WESP32;
    return this.collection.ofModule(isNewer ? ESPChipModel.CHIP_ESP32 : chipOf(status));
  });

  readonly slides: SlidesProvider<Step> = new SlidesProvider<Step>([
    { ID: Step.FIRMWARE_INFO, onEnter: () => this.run(this.open()) },
    { ID: Step.AUTHPARAMS, canGoBack: NO, isValid: () => this.login().valid(), onNext: () => this.logInAgain() },
    {
      ID: Step.UPDATE_WARNINGS,
      canGoBack: NO,
      NextStepID: Step.FIRMWARE_SELECTION,
      isValid: () => this.confirmed.warnings().value(),
    },
    {
      ID: Step.FIRMWARE_SELECTION,
      onEnter: (direction) => {
        this.preferNewest(direction);
        return this.readUntilTold();
      },
      isValid: () => this.isFirmwareChosen(),
      // A file of the user's own is taken at once, and `take()` answers with the preparation step,
      // so the download slide is skipped. Otherwise that slide fetches the image first.
      onNext: () => of(this.isFromFile() ? this.take(this.files()[0]!) : Step.FIRMWARE_UPLOAD),
    },
    { ID: Step.FIRMWARE_UPLOAD, canGoBack: NO, onEnter: () => this.run(defer(() => this.download())) },
    {
      ID: Step.FIRMWARE_INSTALLATION_PREPARATION,
      // Going back passes over the upload slide, since entering that one would start the download
      // again.
      goBackStepId: () => Step.FIRMWARE_SELECTION,
      NextStepID: Step.FIRMWARE_INSTALLATION,
      isValid: () => this.confirmed.installation().value(),
    },
    { ID: Step.FIRMWARE_INSTALLATION, canGoBack: NO, onEnter: () => this.run(this.stayAwake.during(this.install())) },
    { ID: Step.UPDATE_ERROR, canGoBack: NO, onEnter: () => this.readUntilTold() },
    {
      ID: Step.FIRMWARE_INSTALLATION_DONE,
      canGoBack: NO,
      nextText: () => 'SHARED.BUTTONS.DONE',
      onNext: () => this.finish(),
    },
  ]);

  /**
   * A version of 0 is shown as dashes too, just like a missing one.
   */
  versionText = (version?: number): string => (version ? `${version}` : '---');

  /** The module itself looks whether an image is for its chip. */
  protected async faultOf(): Promise<null> {
    return null;
  }

  protected mustStay(): boolean {
    return false;
  }

  private readUntilTold(): Subscription {
    // `first()` ends the repeated reading as soon as any status has come, so the subscription
    // closes by itself once the module has told one.
    return this.readStatus(PAUSE)
      .pipe(first((status) => status !== undefined))
      .subscribe();
  }

  /** A module that is writing its device must not be restarted. */
  private open(): Observable<Step> {
    const free = this.readStatus(PAUSE).pipe(
      first((status) => !isWriting(status?.QuarvDeviceFirmwareUpdate?.StatusModuleUpdateFirmwareHost)),
    );
    // Both must have happened: a module that is free at once still waits out `SHORTEST_OPENING`,
    // and a busy one is waited for beyond it. Each source emits once, so the login starts just
    // once.
    return combineLatest([free, timer(SHORTEST_OPENING)]).pipe(switchMap(() => this.logIn(Step.UPDATE_WARNINGS)));
  }

  private async download(): Promise<Step> {
    this.progress.set(0);
    // `part` is a share of the whole: 0.25 sets the progress to 25. The image is stored only when
    // the download has succeeded; if it fails, the rejection goes to the caller and no step is
    // returned.
    return this.take(await this.downloads.download(this.newest()!, (part) => this.progress.set(100 * part)));
  }

  private take(image: Uint8Array<ArrayBuffer> | File): Step {
    this.image = firmwareImage(image);
    return Step.FIRMWARE_INSTALLATION_PREPARATION;
  }

  private install(): Observable<Step> {
    // A download leaves its own progress behind, so the count starts afresh here.
    this.progress.set(0);
    // The progress is an estimate by time, not a measure of what was sent: one point each half
    // second, thus 100 after 50 seconds, where `Math.min` holds it. `ignoreElements()` keeps the
    // ticks from being mistaken for steps.
    const creeping = interval(500).pipe(
      tap(() => this.progress.update((progress) => Math.min(100, progress + 1))),
      ignoreElements(),
    );
    const sent = defer(() => this.uploads.send(this.record().Host, 'update', this.image!, this.auth())).pipe(
      map((answer) => {
        // A refused login leaves the stream as an error instead of a step. Whatever else isn't
        // status 200 with exactly `OK`, a missing answer included, leads to the error slide.
        if (answer?.status === 401) throw new ModuleRefusal('update', answer.status);
        const isTaken = answer?.status === 200 && answer.text === 'OK';
        return isTaken ? Step.FIRMWARE_INSTALLATION_DONE : Step.UPDATE_ERROR;
      }),
    );
    // The interval never completes, so neither does the merged stream, even after the step has
    // come. Whoever subscribes has to stop at that step; an error ends both by itself.
    return merge(creeping, sent);
  }
}
