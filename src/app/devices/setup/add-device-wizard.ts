import { Component, computed, ElementRef, inject, signal } from '@angular/core';
import { form, maxLength, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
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
  type Subscription,
  switchMap,
  takeUntil,
  takeWhile,
  tap,
  throwError,
  timer,
} from 'rxjs';
import { EMPTY_INTERFACE, interfaceRules, type NetworkInterfaceParas } from '@app/feature/network-interface';
import { AddressRows, WirelessRows } from '@app/feature/network-interface-rows';
import {
  editableIf,
  NO_DEVICE_NEEDED,
  RecordEditor,
  RowGroup,
  shownIf,
  TextRow,
  ToggleRow,
  withinBytes,
} from '@app/forms';
import { stayOpen } from '@app/navigation/open-modal';
import { Alerts } from '@app/services/alerts';
import { MarkupText } from '@app/widgets/markup-text';
import { ProgressBarComponent } from '@app/widgets/progress-bar';
import { SlidesProvider } from '@app/wizard/slides.provider';
import { Slide, WizardFrame } from '@app/wizard/wizard-frame';
import { DODEV_DEFS } from '@core/model/codes/device-defs';
import { DEVICE_MODELS, type DeviceModel, isMWebSocketAvailableOnDevice } from '@core/model/device-models';
import { ApiAuth, auth_mode } from '@core/model/wifi-module';
import { WifiOrLocationOff } from '@platform/phone-wifi';
import { PlatformError } from '@platform/platform-error';
import { DevicePicture } from '../device-picture';
import { ConnectionRows } from '../edit/connection-rows';
import { DeviceEditor } from '../edit/device-editor';
import { nameOfNew } from '../new-device';
import type { WifiNetwork } from '../wifi-module-api';
import { AddDeviceWizardFailure, AddDeviceWizardProvider } from './add-device-wizard.provider';
import { NetworkList } from './network-list';

/** In the order of their slides. */
export enum AddDeviceWizardStep {
  SELECT_MODEL,
  SELECT_MODE,
  SELECT_CONNECTION_TYPE,
  CONFIGURE_CONNECTION,
  DOWNLOAD_WIFI_FIRMWARE,
  ACTIVATE_HOTSPOT,
  CONNECT_TO_HOTSPOT,
  CONNECT_TO_HOTSPOT_MANUALLY,
  ERROR_CANT_CONNECT,
  ERROR_MANUAL_FIRMWARE_UPDATE,
  FIRMWARE_UPDATE_REQUIRED,
  UPDATE_WIFI_FIRMWARE,
  SELECT_NETWORK,
  ENTER_SSID_AND_PASSWORD,
  SELECT_NETWORK_CONFIG_MODE,
  CONFIGURE_STATIC_IP,
  TEST_CONFIGURATION,
  CONFIGURE_CONNECTION_NAME,
  SELECT_DISABLE_HOTSPOT,
  CONFIGURE_HOTSPOT,
  APPLYING_NETWORK_SETTINGS,
  ERROR_CONFIGURATION_FAILED,
  DONE,
}
const Step = AddDeviceWizardStep;

/** What the user wants to add. */
enum Way {
  /** A device that comes out of its box. */
  NEW = 'NEW',
  /** One that is in the home network already. */
  HOME_NETWORK = 'HOME_NETWORK',
  /** One that is reached in its own Wi-Fi. */
  HOTSPOT = 'HOTSPOT',
}

/** Why the firmware of the Wi-Fi module can't be brought up to date. Ends of texts' keys. */
type FirmwareError = 'FAILED' | 'FIRMWARE_NOT_DOWNLOADED' | 'FIRMWARE_TOO_OLD';

const TEXTS = 'DEVICES.ADD_DEVICE_WIZARD';
const NONE = () => false;
/** Seconds that a Wi-Fi module takes to start, and what the phone takes to change its network. */
const STARTING = 36;
const SECOND = 1000;
/** Between two scans, and before each attempt to reach the device. */
const PAUSE = 5 * SECOND;
const SCANS = 4;
const MORE_ATTEMPTS = 3;
/** After the device has taken its settings: until it has left its own network, and until it is at home. */
const LEAVING = 9 * SECOND;
const ARRIVING = 16 * SECOND;
/** Taps on the progress bar that end the wait. */
const IMPATIENT = 3;

const { HF_WSKEY_AUTH_OPEN, HF_WSKEY_AUTH_WPAPSKWPA2PSK } = DODEV_DEFS;
const NEW_NETWORK: NetworkInterfaceParas = {
  ...EMPTY_INTERFACE,
  ...{ isActive: true, ssid: '', passphrase: '' },
};
const HOME_NETWORK: NetworkInterfaceParas = {
  ...NEW_NETWORK,
  encryption: HF_WSKEY_AUTH_WPAPSKWPA2PSK,
  dhcp: true,
  ipa_addr: '',
  ipa_subnet: '255.255.255.0',
  ipa_gw: '192.168.1.1',
  ipa_dns: '8.8.8.8',
};

/** A Wi-Fi module tries no longer keys, though it keeps them. */
function networkRules(row: Parameters<typeof interfaceRules>[0]): void {
  withinBytes(row, row.passphrase, () => ({ min: 8, max: 63 }));
  interfaceRules(row);
}

/** Brings a new device from its box into the home network and the user's list, or adds one that is there already. */
@Component({
  selector: 'app-add-device-wizard',
  imports: [
    AddressRows,
    ConnectionRows,
    DevicePicture,
    IonButton,
    IonIcon,
    IonItem,
    IonSpinner,
    MarkupText,
    NetworkList,
    ProgressBarComponent,
    RowGroup,
    Slide,
    TextRow,
    ToggleRow,
    TranslatePipe,
    WirelessRows,
    WizardFrame,
  ],
  providers: [AddDeviceWizardProvider, DeviceEditor, NO_DEVICE_NEEDED],
  templateUrl: './add-device-wizard.html',
  styleUrl: './add-device-wizard.css',
})
export class AddDeviceWizardPage {
  protected readonly provider = inject(AddDeviceWizardProvider);
  protected readonly editor = inject(DeviceEditor);
  private readonly alerts = inject(Alerts);
  private readonly translate = inject(TranslateService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly Step = Step;
  protected readonly Way = Way;
  /** Slides that only tell something, and those that also show that something is being done. */
  protected readonly told = [
    ...[Step.ACTIVATE_HOTSPOT, Step.ERROR_CANT_CONNECT, Step.FIRMWARE_UPDATE_REQUIRED],
    ...[Step.ERROR_CONFIGURATION_FAILED, Step.DONE],
  ];
  protected readonly busy = [
    ...[Step.DOWNLOAD_WIFI_FIRMWARE, Step.UPDATE_WIFI_FIRMWARE, Step.TEST_CONFIGURATION],
    Step.APPLYING_NETWORK_SETTINGS,
  ];
  protected readonly models = DEVICE_MODELS;
  protected readonly password = new ApiAuth().authPassphrase;

  protected readonly model = signal<DeviceModel | undefined>(undefined);
  protected readonly way = signal(Way.NEW);
  protected readonly values = computed(() => ({
    devicename: this.model()?.Name ?? '',
    supportURLString: this.translate.instant('URLS.QUARV_INFO.SUPPORT'),
  }));

  /** Percent of the time that the device's own Wi-Fi takes to appear. */
  protected readonly waitForAPProgress = signal(0);
  protected readonly scanningForAPs = signal(false);
  protected readonly connectingToDevice = signal(false);
  protected readonly taps = new Subject<void>();
  protected readonly picked = new Subject<string>();

  protected readonly firmwareUpdateSuccessful = signal(false);
  protected readonly firmwareError = signal<FirmwareError>('FAILED');
  private readonly isTestFailed = signal(false);
  /** The device is in the user's list. */
  private readonly isSaved = signal(false);

  /** The name of the home network is typed, since the device doesn't hear it. */
  protected readonly enterManualSSID = signal(false);
  protected readonly isFixed = form(signal(false));
  private readonly home = new RecordEditor(HOME_NETWORK);
  protected readonly homeForm = this.home.formOfTold((row) => {
    networkRules(row);
    editableIf(row, () => this.enterManualSSID(), [row.ssid]);
    shownIf(row, () => this.enterManualSSID(), [row.encryption]);
    // Asked on the slide before.
    shownIf(row, NONE, [row.dhcp]);
  });

  protected readonly keepsHotspot = form(signal(false));
  private readonly hotspot = new RecordEditor(NEW_NETWORK);
  protected readonly hotspotForm = this.hotspot.formOfTold(networkRules);
  protected readonly hotspotName = form(signal(''), (name) => {
    required(name);
    maxLength(name, 32);
  });

  protected readonly slides: SlidesProvider<AddDeviceWizardStep> = new SlidesProvider<AddDeviceWizardStep>([
    { ID: Step.SELECT_MODEL, OffersNext: () => !!this.model(), onNext: () => of(this.afterModel()) },
    { ID: Step.SELECT_MODE },
    { ID: Step.SELECT_CONNECTION_TYPE },
    {
      ID: Step.CONFIGURE_CONNECTION,
      NextStepID: Step.CONFIGURE_CONNECTION_NAME,
      isValid: () => this.editor.settings.Host().valid() && this.editor.settings.Port().valid(),
      onEnter: () => (this.way() === Way.HOTSPOT ? undefined : this.focus()),
    },

    {
      ID: Step.DOWNLOAD_WIFI_FIRMWARE,
      CanGoBack: NONE,
      onEnter: () =>
        this.goTo(defer(() => this.provider.downloadLatestWiFiModuleFirmware()).pipe(map(() => Step.ACTIVATE_HOTSPOT))),
    },
    { ID: Step.ACTIVATE_HOTSPOT, GoBackStepID: () => Step.SELECT_MODE, NextStepID: Step.CONNECT_TO_HOTSPOT },
    {
      ID: Step.CONNECT_TO_HOTSPOT,
      GoBackStepID: () => Step.ACTIVATE_HOTSPOT,
      onEnter: () => this.goTo(this.findAccessPoint()),
    },
    {
      ID: Step.CONNECT_TO_HOTSPOT_MANUALLY,
      CanGoBack: () => !this.firmwareUpdateSuccessful(),
      GoBackStepID: () => Step.ACTIVATE_HOTSPOT,
      onEnter: () => this.goTo(this.connectToDevice()),
    },
    { ID: Step.ERROR_CANT_CONNECT, GoBackStepID: () => Step.CONNECT_TO_HOTSPOT_MANUALLY },
    { ID: Step.ERROR_MANUAL_FIRMWARE_UPDATE, CanGoBack: NONE },
    { ID: Step.FIRMWARE_UPDATE_REQUIRED, CanGoBack: NONE, NextStepID: Step.UPDATE_WIFI_FIRMWARE },
    { ID: Step.UPDATE_WIFI_FIRMWARE, CanGoBack: NONE, onEnter: () => this.goTo(this.updateFirmware()) },

    { ID: Step.SELECT_NETWORK, CanGoBack: NONE, onEnter: () => this.goTo(this.findNetworks()) },
    {
      ID: Step.ENTER_SSID_AND_PASSWORD,
      NextStepID: Step.SELECT_NETWORK_CONFIG_MODE,
      isValid: () => this.homeForm.ssid().valid() && this.homeForm.passphrase().valid(),
      onEnter: () => this.focus(),
    },
    {
      ID: Step.SELECT_NETWORK_CONFIG_MODE,
      onNext: () => {
        const dhcp = !this.isFixed().value();
        this.home.editFields({ dhcp });
        return of(dhcp ? Step.TEST_CONFIGURATION : Step.CONFIGURE_STATIC_IP);
      },
    },
    {
      ID: Step.CONFIGURE_STATIC_IP,
      NextStepID: Step.TEST_CONFIGURATION,
      isValid: () => this.homeForm().valid(),
      onEnter: () => this.focus(),
    },
    { ID: Step.TEST_CONFIGURATION, CanGoBack: NONE, onEnter: () => this.goTo(this.testConfiguration()) },
    {
      ID: Step.CONFIGURE_CONNECTION_NAME,
      GoBackSkipCount: () => (this.way() === Way.NEW ? 1 : 0),
      isValid: () => this.editor.settings.DisplayName().valid(),
      onNext: () => of(this.way() === Way.NEW ? Step.SELECT_DISABLE_HOTSPOT : Step.DONE),
    },
    {
      ID: Step.SELECT_DISABLE_HOTSPOT,
      onNext: () => of(this.keepsHotspot().value() ? Step.CONFIGURE_HOTSPOT : Step.APPLYING_NETWORK_SETTINGS),
    },
    {
      ID: Step.CONFIGURE_HOTSPOT,
      NextStepID: Step.APPLYING_NETWORK_SETTINGS,
      isValid: () => this.hotspotForm().valid() && this.hotspotName().valid(),
      onEnter: () => this.focus(1),
    },
    { ID: Step.APPLYING_NETWORK_SETTINGS, CanGoBack: NONE, onEnter: () => this.goTo(this.applyConfiguration()) },
    {
      ID: Step.ERROR_CONFIGURATION_FAILED,
      CanGoBack: () => this.isTestFailed(),
      GoBackStepID: () => Step.SELECT_NETWORK,
    },
    { ID: Step.DONE, CanGoBack: NONE, onEnter: () => this.save() },
  ]);

  /** The group of the slide's texts. */
  protected readonly texts = computed(() => {
    const step = this.slides.currentStep().ID;
    const isOfHotspot = step === Step.CONFIGURE_CONNECTION_NAME && this.way() === Way.HOTSPOT;
    return `${TEXTS}.SLIDE_${isOfHotspot ? 'CONFIGURE_HOTSPOT_CONNECTION_NAME' : Step[step]}`;
  });

  protected readonly heading = computed(() => {
    const step = this.slides.currentStep().ID;
    const titles: Partial<Record<AddDeviceWizardStep, string>> = {
      [Step.ENTER_SSID_AND_PASSWORD]: this.enterManualSSID() ? 'TITLE_MANUAL' : 'TITLE_AUTO',
      [Step.DONE]: this.way() === Way.NEW ? 'TITLE_NEW' : 'TITLE_ADD',
    };
    const slide = step === Step.CONNECT_TO_HOTSPOT_MANUALLY ? `${TEXTS}.SLIDE_CONNECT_TO_HOTSPOT` : this.texts();
    return `${slide}.${titles[step] ?? 'TITLE'}`;
  });

  /** What each slide begins with. */
  protected readonly message = computed(() => {
    const step = this.slides.currentStep().ID;
    const messages: Partial<Record<AddDeviceWizardStep, string>> = {
      [Step.CONNECT_TO_HOTSPOT]: this.scanningForAPs() ? 'MESSAGE_SELECT_DEVICE' : 'MESSAGE_INIT',
      [Step.ERROR_MANUAL_FIRMWARE_UPDATE]: `MESSAGE_${this.firmwareError()}`,
      [Step.UPDATE_WIFI_FIRMWARE]: this.firmwareUpdateSuccessful() ? 'MESSAGE_SUCCESS' : 'MESSAGE',
      [Step.ENTER_SSID_AND_PASSWORD]: this.enterManualSSID() ? 'MESSAGE_MANUAL' : 'MESSAGE_AUTO',
      [Step.DONE]: this.way() === Way.NEW ? 'MESSAGE_NEW' : 'MESSAGE_ADD',
    };
    return `${this.texts()}.${messages[step] ?? 'MESSAGE'}`;
  });

  constructor() {
    // Once the device has moved there is nothing to cancel.
    stayOpen({ while: () => this.isSaved() });
  }

  protected selectDeviceModel(model: DeviceModel): void {
    this.model.set(model);
    this.slides.slideTo(this.afterModel());
  }

  protected choose(way: Way): void {
    this.way.set(way);
    if (way === Way.NEW) return this.slides.slideTo(Step.DOWNLOAD_WIFI_FIRMWARE);
    const { DefaultHost } = this.model()!;
    const { Host } = this.editor.copy();
    this.editor.editFields({ Host: way === Way.HOTSPOT ? DefaultHost : Host === DefaultHost ? '' : Host });
    this.slides.slideTo(Step.CONFIGURE_CONNECTION);
  }

  /** A network that the device hears, or another one. */
  protected selectNetwork({ ssid, encryptionType }: Partial<WifiNetwork> = {}): void {
    const isOpen = encryptionType === auth_mode.ENC_TYPE_NONE;
    const encryption = isOpen ? HF_WSKEY_AUTH_OPEN : HF_WSKEY_AUTH_WPAPSKWPA2PSK;
    this.enterManualSSID.set(ssid === undefined);
    this.home.editFields({ ssid: ssid ?? '', encryption, passphrase: '' });
    this.slides.slideTo(isOpen ? Step.SELECT_NETWORK_CONFIG_MODE : Step.ENTER_SSID_AND_PASSWORD);
  }

  /** Begins with what such a device is usually called. */
  private afterModel(): AddDeviceWizardStep {
    const model = this.model()!;
    const name = nameOfNew(model);
    const ssid = this.translate.instant(`${TEXTS}.SLIDE_CONFIGURE_HOTSPOT.DEFAULT_NAME`, { devicename: name });
    this.provider.begin(model);
    this.editor.open(undefined, model);
    this.editor.editFields({ DisplayName: name });
    this.hotspot.editFields({ ssid });
    this.hotspotName().value.set(name);
    if (isMWebSocketAvailableOnDevice(model.ID)) return Step.SELECT_MODE;
    // Without a Wi-Fi of its own.
    this.way.set(Way.HOME_NETWORK);
    this.editor.editFields({ Host: '' });
    return Step.CONFIGURE_CONNECTION;
  }

  private goTo(next: Observable<AddDeviceWizardStep>): Subscription {
    return next.subscribe((step) => this.slides.slideTo(step));
  }

  private findAccessPoint(): Observable<AddDeviceWizardStep> {
    this.scanningForAPs.set(false);
    this.connectingToDevice.set(false);
    const scan = defer(() => this.provider.AccessPointScan()).pipe(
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
    const { TITLE, MESSAGE } = this.translate.instant('DEVICES.ADD_DEVICE_WIZARD.ALERT_ENABLE_SETTINGS');
    return from(this.alerts.tell(TITLE, MESSAGE));
  }

  /** Tries to reach the device, without a number for as long as it takes. Tells what follows. */
  private connectToDevice(moreAttempts?: number): Observable<AddDeviceWizardStep> {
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

  private notUpdated(error: FirmwareError): AddDeviceWizardStep {
    this.firmwareError.set(error);
    return Step.ERROR_MANUAL_FIRMWARE_UPDATE;
  }

  private async wrongDevice(): Promise<AddDeviceWizardStep> {
    const { TITLE, MESSAGE } = this.translate.instant('APP.ALERT_WRONG_DEVICE');
    await this.alerts.tell(
      TITLE,
      MESSAGE.replace('#deviceModel', () => this.model()!.Name),
    );
    await this.provider.leave();
    return Step.SELECT_MODEL;
  }

  private updateFirmware(): Observable<AddDeviceWizardStep> {
    const reconnect = timer(STARTING * SECOND).pipe(
      tap(() => this.firmwareUpdateSuccessful.set(true)),
      switchMap(() => this.provider.connectToAccessPoint()),
      switchMap(() => this.connectToDevice(MORE_ATTEMPTS)),
      catchError(() => of(Step.CONNECT_TO_HOTSPOT_MANUALLY)),
    );
    return defer(() => this.provider.uploadWiFiModuleFirmware()).pipe(
      map(() => true),
      catchError(() => of(false)),
      switchMap((isTaken) => (isTaken ? reconnect : of(this.notUpdated('FAILED')))),
    );
  }

  private findNetworks(): Observable<never> {
    return defer(() => this.provider.WiFiScan()).pipe(
      catchError(() => EMPTY),
      repeat({ delay: PAUSE }),
      ignoreElements(),
    );
  }

  private testConfiguration(): Observable<AddDeviceWizardStep> {
    return defer(() => this.provider.testConfiguration(this.home.copy())).pipe(
      map(() => Step.CONFIGURE_CONNECTION_NAME),
      catchError(() => of(this.notConfigured(true))),
    );
  }

  private applyConfiguration(): Observable<AddDeviceWizardStep> {
    const accessPoint = this.keepsHotspot().value() ? this.hotspot.copy() : undefined;
    return this.provider.applyConfiguration(this.home.copy(), accessPoint).pipe(
      map(() => true),
      catchError(() => of(false)),
      switchMap((isApplied) => {
        if (!isApplied) return of(this.notConfigured(false));
        // From here on the device is reached at home alone.
        this.save();
        return timer(LEAVING).pipe(
          switchMap(() => this.provider.leave()),
          switchMap(() => timer(ARRIVING)),
          map(() => Step.DONE),
        );
      }),
    );
  }

  private notConfigured(isTestFailed: boolean): AddDeviceWizardStep {
    this.isTestFailed.set(isTestFailed);
    return Step.ERROR_CONFIGURATION_FAILED;
  }

  private save(): void {
    if (this.isSaved()) return;
    this.isSaved.set(true);
    if (this.way() !== Way.NEW) return this.editor.save();
    const name = this.editor.copy().DisplayName.trim();
    this.provider.saveNewConnections(name, this.keepsHotspot().value() ? this.hotspotName().value().trim() : undefined);
  }

  /** Once the slide has arrived. */
  private focus(input = 0): Subscription {
    return timer(SECOND).subscribe(() => void this.host.querySelectorAll('ion-input')[input]?.setFocus());
  }
}

/** The phone can't look for networks at all. */
const isHopeless = (error: unknown): boolean =>
  error instanceof WifiOrLocationOff || (error instanceof PlatformError && error.kind === 'unsupported');
