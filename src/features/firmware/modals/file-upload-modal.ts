/*
 * Leads people through sending one of three files to the Wi-Fi module: kind, file, confirmation,
 * upload, result. The steps in `slides` drive it: entering `UPLOAD_FILE` calls `upload`, which
 * ends the app's connection to the device, waits for `send` and then moves on to `RESULT` itself.
 * `uploadSuccess` carries the outcome there and decides between a restart of the app and another
 * round from the first step. As the device is left from the upload on, `reconnect` leads to the
 * list of devices instead of the page below.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { defer, from, ignoreElements, type Observable, of, type Subscription, timer } from 'rxjs';
import { DeviceConnection } from '@app/devices/device-connection';
import { DevicesPage } from '@app/devices/pages';
import type { ModulePath } from '@app/devices/wifi-module-api';
import { type Choice, ChoiceRows } from '@app/forms';
import { Navigation } from '@app/navigation/navigation';
import { stayOpen } from '@app/navigation/open-modal';
import { CURRENT_DEVICE } from '@app/services/current-device';
import { LoggingProvider } from '@app/services/logging';
import { StayAwake } from '@app/services/stay-awake';
import { Restart } from '@app/shell/restart';
import { FileChooserComponent } from '@app/widgets/file-chooser';
import { SlidesProvider } from '@app/wizard/slides.provider';
import { Slide, WizardFrame } from '@app/wizard/wizard-frame';
import { CONSTANTS } from '@core/model/constants';
import { AppRuntime } from '@platform/app-runtime';
import { ModuleUpload } from '../module-upload';

enum UploadStep {
  TYPE,
  CHOOSE_FILE,
  CONFIRM_UPLOAD,
  UPLOAD_FILE,
  RESULT,
}
const { TYPE, CHOOSE_FILE, CONFIRM_UPLOAD, UPLOAD_FILE, RESULT } = UploadStep;

type FileType = 'FIRMWARE' | 'FILE_SYSTEM' | 'WEBINTERFACE';

/** What the module knows each file by, and where it takes it. */
const FILES: Readonly<Record<FileType, { name: string; path: ModulePath }>> = {
  FIRMWARE: { name: 'firmware.bin', path: 'update' },
  FILE_SYSTEM: { name: 'filesystem.bin', path: 'update' },
  WEBINTERFACE: { name: 'index.html.gz', path: 'uploadwebcontent' },
};

/**
 * The first attempt is counted too, so at most three repeats follow it.
 */
const MOST_ATTEMPTS = 4;
/** Milliseconds from the success until the app starts anew by itself. */
const RESTART_AFTER = 10_000;

/** Sends a file to the Wi-Fi module of the connected device, for the module itself. */
@Component({
  selector: 'app-file-upload-modal',
  imports: [ChoiceRows, FileChooserComponent, IonIcon, IonSpinner, Slide, TranslatePipe, WizardFrame],
  templateUrl: './file-upload-modal.html',
  styles: `
    ion-spinner {
      display: block;
      margin: var(--app-pad) auto;
    }
  `,
})
export class FileUploadModalPage {
  readonly authUser = input('');
  readonly authPassword = input('');

  private readonly uploads = inject(ModuleUpload);
  private readonly connection = inject(DeviceConnection);
  private readonly restart = inject(Restart);
  private readonly runtime = inject(AppRuntime);
  private readonly stayAwake = inject(StayAwake);
  private readonly logging = inject(LoggingProvider);
  private readonly navigation = inject(Navigation);
  private readonly currentDevice = inject(CURRENT_DEVICE);
  /** Known also when the connection is closed. */
  private readonly record = this.currentDevice.managedDevice;

  protected readonly Step = UploadStep;
  protected readonly texts = 'NETWORK.WIZARD_FILE_TRANSFER';
  protected readonly type = form(signal<{ fileType: FileType | null }>({ fileType: null }));
  /**
   * The choices stand in the order in which `FILES` lists its keys, and each key also ends the key
   * of its text.
   */
  protected readonly types = Object.keys(FILES).map((value): Choice<FileType> => ({
    value: value as FileType,
    text: `NETWORK.WIZARD_FILE_TRANSFER.SLIDE_TYPE.${value}`,
  }));
  /**
   * The fallback gives `fileName` an entry to look up before anything is chosen. It doesn't pass
   * for a choice: the first step checks the form's own value for null.
   */
  protected readonly fileType = computed(() => this.type().value().fileType ?? 'FIRMWARE');
  protected readonly fileName = computed(() => FILES[this.fileType()].name);
  protected readonly fileToUpload = signal<readonly File[]>([]);
  protected readonly uploadSuccess = signal(false);
  /** There was no answer. */
  protected readonly isSilent = signal(false);

  protected readonly slides: SlidesProvider<UploadStep> = new SlidesProvider<UploadStep>([
    { ID: TYPE, NextStepID: CHOOSE_FILE, isValid: () => this.type().value().fileType !== null },
    {
      ID: CHOOSE_FILE,
      NextStepID: CONFIRM_UPLOAD,
      // The name must match exactly: for `FIRMWARE`, "firmware.bin" passes and "firmware (1).bin"
      // doesn't. With no file chosen the left side is undefined, which matches no name. Another
      // type chosen later makes the earlier file invalid again.
      isValid: () => this.fileToUpload()[0]?.name === this.fileName(),
    },
    { ID: CONFIRM_UPLOAD, NextStepID: UPLOAD_FILE },
    { ID: UPLOAD_FILE, canGoBack: () => false, onEnter: () => this.upload() },
    {
      ID: RESULT,
      canGoBack: () => false,
      nextText: () =>
        this.uploadSuccess()
          ? 'NETWORK.WIZARD_FILE_TRANSFER.SLIDE_UPLOAD_SUCCESS.BTN_REFRESH_PAGE'
          : 'NETWORK.WIZARD_FILE_TRANSFER.SLIDE_UPLOAD_FAILED.BTN_TRY_AGAIN',
      // After a failure `TYPE` is emitted as the step to go to. `restartApp` emits nothing, as the
      // app or page is started anew instead.
      onNext: () => (this.uploadSuccess() ? this.restartApp() : of(TYPE)),
      // After a success the timer takes the same way as the button, through `nextStep`. A failure
      // starts no timer and waits for people.
      onEnter: () => (this.uploadSuccess() ? timer(RESTART_AFTER).subscribe(() => this.slides.nextStep()) : undefined),
    },
  ]);

  constructor() {
    stayOpen({
      // True while the file is on its way, and again from the success on, when the restart is due.
      while: () => this.slides.currentStep().ID === UPLOAD_FILE || this.uploadSuccess(),
      ask: () => this.reconnect(),
    });
  }

  private upload(): Subscription {
    this.logging.log('userActions', 'file-upload-modal upload');
    this.connection.disconnectFromDevice();
    return this.stayAwake.during(from(this.send())).subscribe((isTaken) => {
      // This must be set before the slide changes, because entering `RESULT` reads it to decide
      // whether the timer starts.
      this.uploadSuccess.set(isTaken);
      this.slides.slideTo(RESULT);
    });
  }

  /** Nobody can go on with the page below, once the device was left for the upload. */
  private async reconnect(): Promise<boolean> {
    // Before the upload the device is still there, so this answers true and navigates nowhere.
    // Afterwards it answers false, and the list of devices gets the ID from `record`, which was
    // taken when the modal was created.
    const isLeft = !this.currentDevice.get();
    if (isLeft) void this.navigation.root(DevicesPage, { reconnectToDevice: this.record?.ID });
    return !isLeft;
  }

  /**
   * True only for a status of 200. Answers of 500, 500 and 200 give true at the third attempt,
   * four times 500 gives false, and a 204 gives false at once. The file is taken for granted here,
   * as the step `CHOOSE_FILE` has checked it.
   */
  private async send(): Promise<boolean> {
    const auth = { authUserName: this.authUser(), authPassphrase: this.authPassword() };
    const { path } = FILES[this.fileType()];
    for (let attempt = 1; attempt <= MOST_ATTEMPTS; attempt++) {
      const answer = await this.uploads.send(this.record?.Host, path, this.fileToUpload()[0]!, auth);
      // It may have arrived. Only people can see that, and they needn't wait for more of the same.
      this.isSilent.set(!answer);
      if (!answer) return false;
      // Another success than this one is none, and would be the same the next time.
      if (answer.status < 300) return answer.status === 200;
    }
    return false;
  }

  /** The page that the device serves may have changed: it comes without what the browser has kept of it. */
  private restartApp(): Observable<never> {
    // `defer` holds the restart back until someone subscribes; merely calling the method does
    // nothing.
    return defer(async () => {
      if (!CONSTANTS.RUNNING_AS_WEBINTERFACE) return this.restart.restartApp();
      // A random 0.0042 gives 42, padded to "0042". An address with another query is another entry
      // for the browser's cache, so the page is fetched again.
      const version = String(Math.floor(10_000 * Math.random())).padStart(4, '0');
      this.runtime.reload(`${location.protocol}//${this.record?.Host}${location.pathname}?v=${version}`);
    }).pipe(ignoreElements());
  }
}
