/*
 * Leads from the choice of a type and a firmware through its check, the confirmations and a search
 * of the bus to the installation and its result. The table of slides drives this: entering a slide
 * starts its work, and signals carry what comes of it to the later slides. A new type discards the
 * chosen source and file, while the checked firmware and the devices found decide together whether
 * the installation may start. From then on the uploader may hold the link, so `resetConnection`
 * follows both from the last button and from the closing of the page.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, DestroyRef, inject, input, linkedSignal, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { finalize, from, ignoreElements, type Observable, Subscription, switchMap } from 'rxjs';
import { type UnfinishedBusUpdate, UnfinishedWork } from '@app/devices/unfinished-work';
import { DeviceTasks } from '@app/feature/device-tasks';
import { ChoiceRows, RowGroup, SegmentRow, ToggleRow, ValueRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { stayOpen } from '@app/navigation/open-modal';
import { Alerts } from '@app/services/alerts';
import { DEVICE } from '@app/services/current-device';
import { FirmwareCollection } from '@app/services/firmware-collection';
import { FirmwareFile } from '@app/services/firmware-file';
import { LoggingProvider } from '@app/services/logging';
import { OverlaysProvider } from '@app/services/overlays';
import { StayAwake } from '@app/services/stay-awake';
import { FileChooserComponent } from '@app/widgets/file-chooser';
import { MarkupText } from '@app/widgets/markup-text';
import { ProgressBarComponent } from '@app/widgets/progress-bar';
import { SlidesProvider } from '@app/wizard/slides.provider';
import { Slide, WizardFrame } from '@app/wizard/wizard-frame';
import { firmwareText } from '@core/model/firmware-updates';
import { MXBDefs } from '@core/model/mxb-defs';
import { MXBDeviceInfo } from '@core/model/mxb-device-info';
import { getParasOfAllAttachedMXBDevices } from '@core/model/found-bus-devices';
import type { Firmware } from '../firmware-records';
import { firmwareForBus, textOfFault } from '../fitting-firmware';
import { isOutdoor, newestFirmware, QuarvDeviceProviderMXBFirmware, type ToldProgress } from '../mxb-firmware.provider';
import { type Progress, withProgress } from './progress';
import { mayStart, reachedDevices } from './reached-devices';

/**
 * CHECK and INSTALLATION get no `NextStepID` in the table of slides: their own work moves on with
 * `slideTo` once it ends.
 */
enum UpdateStep {
  DEVICE,
  FIRMWARE,
  CHECK,
  CONFIRMATION,
  OTHER_DEVICES,
  START,
  INSTALLATION,
  RESULT,
}
/**
 * DEVICE becomes TYPE here because the name already belongs to the injected device.
 */
const { DEVICE: TYPE, FIRMWARE, CHECK, CONFIRMATION, OTHER_DEVICES, START, INSTALLATION, RESULT } = UpdateStep;

/** The `MXB_DEVICETYPE_` numbers that people can choose, in this order. */
const TYPES = [3, 5, 6, 4, 8, 2, 17, 7, 10, 18, 12, 9, 14, 21, 23, 26, 28, 30, 39, 41, 43, 45, 35, 37, 34];

const NOTHING_DONE: Progress = { state: '', progress: 0 };

/** Leads through the update of a device on the controller's bus. */
@Component({
  selector: 'app-mxb-firmware-update-wizard',
  imports: [
    ChoiceRows,
    FileChooserComponent,
    IonButton,
    IonIcon,
    MarkupText,
    NgTemplateOutlet,
    ProgressBarComponent,
    RowGroup,
    SegmentRow,
    Slide,
    ToggleRow,
    TranslatePipe,
    ValueRow,
    WizardFrame,
  ],
  templateUrl: './mxb-firmware-update-wizard.html',
  styleUrl: './mxb-firmware-update-wizard.css',
})
export class MXBFirmwareUpdateWizardPage {
  /** Gets the newest firmware. Without it people choose a type and a file: also for a device that no search finds. */
  readonly MXBDevice = input<MXBDeviceInfo>();
  /** Whether the device runs its new firmware. */
  declare readonly result?: boolean;

  private readonly device = inject(DEVICE);
  private readonly tasks = inject(DeviceTasks);
  private readonly modals = inject(Modals);
  private readonly alerts = inject(Alerts);
  private readonly overlays = inject(OverlaysProvider);
  private readonly collection = inject(FirmwareCollection);
  private readonly files = inject(FirmwareFile);
  private readonly stayAwake = inject(StayAwake);
  private readonly unfinished = inject(UnfinishedWork);
  private readonly logging = inject(LoggingProvider);
  private readonly translate = inject(TranslateService);
  private readonly closed = inject(DestroyRef);

  protected readonly Step = UpdateStep;

  /**
   * Starts with the type of the given device, or null, and stays writable for the form. If the
   * input changes, a choice made by hand is replaced.
   */
  private readonly chosenType = linkedSignal(() => ({ mxbDeviceType: this.MXBDevice()?.Type ?? null }));
  protected readonly typeForm = form(this.chosenType);
  protected readonly types = TYPES.map((value) => ({ value, text: MXBDeviceInfo.getDeviceName(value) }));
  /**
   * -1 stands for no choice yet, so that what is derived from the type always has a number to work
   * with.
   */
  private readonly type = computed(() => this.chosenType().mxbDeviceType ?? -1);
  protected readonly deviceName = computed(() => MXBDeviceInfo.getDeviceName(this.type()));

  /** Chosen anew for each type. */
  private readonly source = linkedSignal<number, { source: 'catalogue' | 'file' | null }>({
    source: this.type,
    // With a given device the slides for type and source are passed over, so the source has to be
    // settled already. Otherwise nothing is preselected, and people have to choose.
    computation: () => ({ source: this.MXBDevice() ? 'catalogue' : null }),
  });
  protected readonly sourceForm = form(this.source);
  protected readonly firmwareFile = linkedSignal<number, readonly File[]>({ source: this.type, computation: () => [] });
  protected readonly isFromFile = computed(() => this.source().source === 'file');
  private readonly newest = computed(() => newestFirmware(this.collection.catalogue(), this.type()));
  /**
   * The catalogue row stays visible but disabled when there is no firmware to download for the
   * type, which leaves the file as the only choice.
   */
  protected readonly sources = computed(() => {
    const firmware = firmwareText(this.newest()?.Version);
    const newest = this.translate.instant('FIRMWARE_UPDATE_WIZARD_MXB.SLIDE_SELECT_FIRMWARE.AUTO', { firmware });
    return [
      { value: 'catalogue', text: newest, disabled: !this.newest() },
      { value: 'file', text: 'FIRMWARE_UPDATE_WIZARD_MXB.SLIDE_SELECT_FIRMWARE.MANU' },
    ] as const;
  });

  /**
   * Shared by the check and the installation, so the installation sets it anew before it begins.
   */
  protected readonly progress = signal(NOTHING_DONE);
  /**
   * Cleared at the start of the check and of the installation. At the end its opposite is what the
   * page closes with.
   */
  protected readonly hasFailed = signal(false);
  /** The key of what is wrong with a file of the user's. */
  protected readonly fileFault = signal('');
  /** What was checked is what will be installed. */
  private readonly firmware = signal<Firmware | undefined>(undefined);

  /**
   * Each of the two opens a different slide: `isOff` the confirmation, `isAlone` the one about
   * other devices.
   */
  private readonly confirmations = signal({ isOff: false, isAlone: false });
  protected readonly confirmationForm = form(this.confirmations);

  private readonly port = signal<{ port: 'internal' | 'external' }>({ port: 'internal' });
  protected readonly portForm = form(this.port);
  protected readonly ports = [
    { value: 'internal', text: 'FIRMWARE_UPDATE_WIZARD_MXB.SLIDE_START_UPDATE.BTN_INTERNAL' },
    { value: 'external', text: 'FIRMWARE_UPDATE_WIZARD_MXB.SLIDE_START_UPDATE.BTN_EXTERNAL' },
  ] as const;
  protected readonly isOutdoor = isOutdoor(this.device);
  protected readonly isDisplay = computed(() => this.type() === MXBDefs.DeviceTypes.MXB_DEVICETYPE_MEDRIXTOUCH);
  /**
   * The port counts only for a display on an Outdoor. For any other type on an Outdoor this is
   * false even while the port says 'internal', and the uploader then leaves out the display's bus.
   */
  protected readonly isBuiltIn = computed(() => this.isOutdoor && this.isDisplay() && this.port().port === 'internal');

  protected readonly isSearching = signal(false);
  /** What hangs on the bus; not known until a search has answered. */
  private readonly found = signal<readonly MXBDeviceInfo[] | undefined>(undefined);
  /**
   * Undefined until a search has answered, whereas an empty list counts as an answer. A change of
   * port is worked out from the same list, without a new search.
   */
  protected readonly reached = computed(() => {
    const [found, name] = [this.found(), this.firmware()?.name ?? ''];
    return found && reachedDevices(found, { name, isOutdoor: this.isOutdoor, isBuiltIn: this.isBuiltIn() });
  });
  protected readonly canStart = computed(() => {
    const [reached, firmware] = [this.reached(), this.firmware()];
    return !!reached && !!firmware && mayStart(reached, firmware);
  });
  /**
   * The given device comes first, else the first one found of this type. With neither, the version
   * is undefined.
   */
  protected readonly oldVersion = computed(() => {
    const { Firmwareversion } = this.MXBDevice() ?? this.found()?.find(({ Type }) => Type === this.type()) ?? {};
    return firmwareText(Firmwareversion);
  });
  protected readonly newVersion = computed(() => firmwareText(this.firmware()?.version));

  /** At work from the start of the installation until the controller is reached again. */
  private readonly uploader = signal<QuarvDeviceProviderMXBFirmware | undefined>(undefined);

  protected readonly slides: SlidesProvider<UpdateStep> = new SlidesProvider<UpdateStep>([
    {
      ID: TYPE,
      NextStepID: FIRMWARE,
      isValid: () => this.chosenType().mxbDeviceType !== null,
      // A given device already settles type and source, so this slide hands over to the check at
      // once.
      onEnter: () => this.MXBDevice() && this.slides.slideTo(CHECK),
    },
    {
      ID: FIRMWARE,
      NextStepID: CHECK,
      // Exactly one file has to be left after `chooseFile` has filtered them: none and several are
      // both refused.
      isValid: () => (this.isFromFile() ? this.firmwareFile().length === 1 : this.source().source !== null),
    },
    { ID: CHECK, canGoBack: () => !this.MXBDevice(), onEnter: () => this.checkFirmware() },
    {
      ID: CONFIRMATION,
      canGoBack: () => !this.MXBDevice(),
      // Passes over CHECK, whose entry would run the check again and lead straight back here.
      goBackStepId: () => FIRMWARE,
      NextStepID: OTHER_DEVICES,
      isValid: () => this.confirmations().isOff,
    },
    { ID: OTHER_DEVICES, NextStepID: START, isValid: () => this.confirmations().isAlone },
    {
      ID: START,
      NextStepID: INSTALLATION,
      nextText: () => 'FIRMWARE_UPDATE_WIZARD_MXB.SLIDE_START_UPDATE.BTN_START',
      isValid: () => this.canStart(),
      // Searches at each entry, so a device that was plugged in or removed in the meantime is
      // noticed on coming back.
      onEnter: () => this.checkMXBDevices(),
    },
    { ID: INSTALLATION, canGoBack: () => false, onEnter: () => this.performUpdate() },
    {
      ID: RESULT,
      // The link may still be held by the uploader here; the way out is `completeUpdate`, which
      // gives it back.
      canGoBack: () => false,
      nextText: () => 'SHARED.BUTTONS.DONE',
      onNext: () => this.completeUpdate(),
    },
  ]);

  constructor() {
    // The condition holds from `performUpdate` on. The reset on closing may come after the one in
    // `completeUpdate`: the uploader keeps the promise of the first call, so the work is done
    // once. It also waits for a running update to end before it leaves the controller.
    stayOpen({ while: () => !!this.uploader() });
    // It also closes with the page below it, as when people follow a message of the phone.
    this.closed.onDestroy(() => void this.uploader()?.resetConnection());
  }

  /** Anything but a single firmware file is no choice. */
  protected chooseFile(files: readonly File[]): void {
    // The ending is compared with its case, so only names in lower case pass.
    this.firmwareFile.set(files.filter(({ name }) => name.endsWith('.mhx')));
  }

  protected checkMXBDevices(): Subscription {
    // Forgetting the old list first makes `canStart` false while the search runs, and keeps it so
    // if no answer comes.
    this.found.set(undefined);
    this.isSearching.set(true);
    return getParasOfAllAttachedMXBDevices(this.device)
      .pipe(
        this.tasks.reading(),
        finalize(() => this.isSearching.set(false)),
        takeUntilDestroyed(this.closed),
      )
      .subscribe((found) => this.found.set(found));
  }

  /** Ends when its slide is left. */
  private checkFirmware(): Subscription {
    this.firmware.set(undefined);
    this.hasFailed.set(false);
    // Held back until the task completes, so the signal never has a firmware whose check is
    // unfinished. If the slide is left earlier, the task itself runs on, but its result is neither
    // stored nor does it move the slides.
    let firmware: Firmware;
    return withProgress(async (told) => {
      const text = await this.readText(told);
      firmware = await firmwareForBus(this.type(), text, (part) => told('CHECK_FIRMWARE', 100 * part));
    }).subscribe({
      next: (progress) => this.progress.set(progress),
      error: (error) => this.fail(error),
      complete: () => {
        this.firmware.set(firmware);
        this.slides.slideTo(CONFIRMATION);
      },
    });
  }

  private async readText(told: (state: string, progress: number) => void): Promise<string> {
    const [file] = this.firmwareFile();
    told(this.isFromFile() ? 'READFILE' : 'DOWNLOAD', 0);
    if (this.isFromFile()) return file!.text();
    const newest = this.newest();
    // Possible with a given device, whose source is the catalogue whether or not that has a
    // firmware for it. The error ends up in `fail` like any other of the check.
    if (!newest) throw new Error('No firmware in the catalogue');
    // The download tells a fraction, which becomes percent here: 0.25 is shown as 25.
    return new TextDecoder().decode(await this.files.download(newest, (part) => told('DOWNLOAD', 100 * part)));
  }

  private performUpdate(): void {
    // Firmware and bus are fixed at this moment; later changes of the signals don't reach the
    // uploader.
    const uploader = new QuarvDeviceProviderMXBFirmware(this.device, this.firmware()!, this.isBuiltIn());
    // Set before the alert is answered, so the page is held from here on. If it closes before the
    // update has begun, `resetConnection` finds no update to wait for and no byte sent, and goes
    // on without the 13 seconds of silence.
    this.uploader.set(uploader);
    this.hasFailed.set(false);
    this.progress.set({ state: 'ERASE_FLASH', progress: 0 });
    // The order of the operators matters. `takeUntilDestroyed` stands before `switchMap`, so
    // closing the page during the alert prevents the update, but closing it later doesn't cut off
    // one that is running: the phone stays awake and the transfer goes on to its end.
    from(this.emergencyUpdateAlert())
      .pipe(
        takeUntilDestroyed(this.closed),
        // The phone itself sends the firmware.
        switchMap(() => this.stayAwake.during(withProgress((told) => this.update(uploader, told)))),
      )
      .subscribe({
        next: (progress) => this.progress.set(progress),
        // A failure leads to the same last slide as a success, because the controller has to be
        // given back in both cases. `hasFailed` tells them apart.
        error: (error) => {
          this.fail(error);
          this.slides.slideTo(RESULT);
        },
        complete: () => this.slides.slideTo(RESULT),
      });
  }

  /** Half an update outlives the app: until the device has its firmware, no search finds it. */
  private async update(uploader: QuarvDeviceProviderMXBFirmware, told: ToldProgress): Promise<void> {
    // Undefined when the type was chosen by hand; then the type alone describes the unfinished
    // update.
    const { Serialnumber } = this.MXBDevice() ?? {};
    const update: UnfinishedBusUpdate = { type: this.type(), serialNumber: Serialnumber };
    // Has to be stored before the first byte goes out. If the update fails or the app ends, the
    // line that forgets it isn't reached, and the note remains for a later attempt.
    await this.unfinished.keepBusUpdate(this.device, update);
    await uploader.update(told);
    await this.unfinished.forgetBusUpdate(this.device, update);
  }

  /** Tells how a device is brought back, before anything happens to it. */
  private async emergencyUpdateAlert(): Promise<void> {
    const text = 'FIRMWARE_UPDATE_WIZARD_MXB.ALERT_EMERGENCY_UPDATE.MESSAGE';
    const buttons = [this.translate.instant('SHARED.BUTTONS.NEXT')];
    // Waits for the answer, which is what holds back the start of the update in `performUpdate`.
    await this.alerts.open({ text, cssClass: 'must-answer', buttons }).answer;
  }

  private completeUpdate(): Observable<never> {
    const text = this.translate.instant('FIRMWARE_UPDATE_WIZARD_MXB.SLIDE_DONE.RECONNECTING');
    const close = this.overlays.loadingMessage.present({ text });
    // The uploader is there, as only `performUpdate` leads to this slide. The reset can take many
    // seconds, hence the message. `finalize` stands before `switchMap`, so the message goes once
    // the controller is done with and doesn't wait for the page to close.
    return from(this.uploader()!.resetConnection()).pipe(
      finalize(close),
      switchMap(() => this.modals.close(!this.hasFailed())),
      ignoreElements(),
    );
  }

  /**
   * Serves the check and the installation alike. It moves no slide itself: a failed check stays
   * where it is, while `performUpdate` goes on to the result.
   */
  private fail(error: unknown): void {
    this.logging.log('appEvents', String(error));
    this.fileFault.set(textOfFault(error));
    this.hasFailed.set(true);
  }
}
