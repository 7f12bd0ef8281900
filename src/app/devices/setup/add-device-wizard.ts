/*
 * Leads the user through slides that either bring a new device into the home network or add one
 * that can be reached already. Choosing a model fills the forms, and the kind of device then
 * decides which slides follow. A slide with work to do starts it on entry through `goTo`, which
 * moves on to whatever step the work yields, so failures must arrive there as steps too. The
 * provider talks to phone and device, while the forms hold what was typed until the device takes
 * it. Saving happens once, for a new device as soon as it has its settings, and from then on the
 * wizard can't be cancelled.
 */
import { Component, computed, ElementRef, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import {
  catchError,
  defer,
  EMPTY,
  ignoreElements,
  map,
  type Observable,
  of,
  repeat,
  type Subscription,
  switchMap,
  timeout,
  timer,
} from 'rxjs';
import { AddressRows, WirelessRows } from '@app/feature/network-interface-rows';
import { NO_DEVICE_NEEDED, RowGroup, TextRow, ToggleRow } from '@app/forms';
import { stayOpen } from '@app/navigation/open-modal';
import { StayAwake } from '@app/services/stay-awake';
import { ListRow } from '@app/widgets/list-row';
import { MarkupText } from '@app/widgets/markup-text';
import { ProgressBarComponent } from '@app/widgets/progress-bar';
import { SlidesProvider } from '@app/wizard/slides.provider';
import { Slide, WizardFrame } from '@app/wizard/wizard-frame';
import { CONSTANTS } from '@core/model/constants';
import { DEVICE_MODELS, type DeviceModel, isMWebSocketAvailableOnDevice } from '@core/model/device-models';
import { ApiAuth } from '@core/model/wifi-module';
import { DevicePicture } from '../device-picture';
import { ConnectionRows } from '../edit/connection-rows';
import { DeviceEditor } from '../edit/device-editor';
import { nameOfNew } from '../new-device';
import type { WifiNetwork } from '../wifi-module-api';
import { AddDeviceWizardStep as Step } from './add-device-wizard-step';
import { AddDeviceWizardProvider } from './add-device-wizard.provider';
import { NetworkForms } from './network-forms';
import { NetworkList } from './network-list';
import { WayToDevice } from './way-to-device';

/** What the user wants to add. */
enum Kind {
  /** A device that comes out of its box. */
  NEW = 'NEW',
  /** One that is in the home network already. */
  HOME_NETWORK = 'HOME_NETWORK',
  /** One that is reached in its own Wi-Fi. */
  HOTSPOT = 'HOTSPOT',
}

const TEXTS = 'DEVICES.ADD_DEVICE_WIZARD';
/**
 * For slides that must not be left backwards, mostly because work is running or has changed the
 * device already.
 */
const NONE = () => false;
const SECOND = 1000;
/** Between two scans of the device. */
const PAUSE = 5 * SECOND;
/** After the device has taken its settings: until it has left its own network, and until it is at home. */
const LEAVING = 9 * SECOND;
/**
 * Counted from when the phone has left the device's network, so the two waits add up to at least
 * 25 seconds.
 */
const ARRIVING = 16 * SECOND;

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
    ListRow,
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
  providers: [AddDeviceWizardProvider, DeviceEditor, NetworkForms, NO_DEVICE_NEEDED, WayToDevice],
  templateUrl: './add-device-wizard.html',
  styleUrl: './add-device-wizard.css',
})
export class AddDeviceWizardPage {
  /**
   * Provided by this component, so each opened wizard starts with its own record, firmware images
   * and networks, and destroying it makes the phone leave the device's Wi-Fi.
   */
  protected readonly provider = inject(AddDeviceWizardProvider);
  protected readonly way = inject(WayToDevice);
  protected readonly networks = inject(NetworkForms);
  protected readonly editor = inject(DeviceEditor);
  private readonly stayAwake = inject(StayAwake);
  private readonly translate = inject(TranslateService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /**
   * A template reaches only members of its class, hence the two enums are repeated as fields.
   */
  protected readonly Step = Step;
  protected readonly Kind = Kind;
  /** Slides that only tell something, and those that also show that something is being done. */
  protected readonly told = [
    Step.ACTIVATE_HOTSPOT,
    Step.ERROR_CANT_CONNECT,
    Step.FIRMWARE_UPDATE_REQUIRED,
    Step.ERROR_CONFIGURATION_FAILED,
    Step.DONE,
  ];
  protected readonly busy = [
    Step.DOWNLOAD_WIFI_FIRMWARE,
    Step.UPDATE_WIFI_FIRMWARE,
    Step.TEST_CONFIGURATION,
    Step.APPLYING_NETWORK_SETTINGS,
  ];
  protected readonly models = DEVICE_MODELS;
  /**
   * The same passphrase that the provider joins with, for people who have to join the device's
   * Wi-Fi by hand.
   */
  protected readonly password = new ApiAuth().authPassphrase;

  /**
   * Undefined until a model is chosen. `choose` and `afterModel` rely on it being set, which the
   * first slide ensures by offering Next only with a model.
   */
  protected readonly model = signal<DeviceModel | undefined>(undefined);
  protected readonly kind = signal(Kind.NEW);
  protected readonly values = computed(() => ({
    devicename: this.model()?.Name ?? '',
    supportURLString: this.translate.instant('URLS.QUARV_INFO.SUPPORT'),
  }));

  /** The model that the forms are about. */
  private entered?: DeviceModel;
  /**
   * Tells the two ways to the error slide apart: after a failed test the user can go back and take
   * another network, after settings that were not taken they can't.
   */
  private readonly isTestFailed = signal(false);
  /** The device is in the user's list. */
  private readonly isSaved = signal(false);

  /**
   * The steps and the rules for moving between them. The functions are read when needed, not when
   * the list is built, so they follow the current kind, forms and progress.
   */
  protected readonly slides: SlidesProvider<Step> = new SlidesProvider<Step>([
    { ID: Step.SELECT_MODEL, offersNext: () => !!this.model(), onNext: () => of(this.afterModel()) },
    { ID: Step.SELECT_MODE },
    { ID: Step.SELECT_CONNECTION_TYPE },
    {
      ID: Step.CONFIGURE_CONNECTION,
      NextStepID: Step.CONFIGURE_CONNECTION_NAME,
      isValid: () => this.editor.settings.Host().valid() && this.editor.settings.Port().valid(),
      // For a device in its own Wi-Fi the address is filled in already, so the keyboard needn't
      // cover the slide.
      onEnter: () => (this.kind() === Kind.HOTSPOT ? undefined : this.focus()),
    },

    {
      ID: Step.DOWNLOAD_WIFI_FIRMWARE,
      canGoBack: NONE,
      // Goes on without firmware after the timeout, and the provider swallows failed downloads, so
      // this slide can't get stuck. Whether an image is there matters only once the device turns
      // out to need one. An image that arrives after the timeout is still kept by the provider.
      onEnter: () =>
        this.goTo(
          defer(() => this.provider.downloadLatestWiFiModuleFirmware()).pipe(
            timeout({ first: CONSTANTS.TIMEOUT_DELAY, with: () => of(undefined) }),
            map(() => Step.ACTIVATE_HOTSPOT),
          ),
        ),
    },
    { ID: Step.ACTIVATE_HOTSPOT, goBackStepId: () => Step.SELECT_MODE, NextStepID: Step.CONNECT_TO_HOTSPOT },
    {
      ID: Step.CONNECT_TO_HOTSPOT,
      goBackStepId: () => Step.ACTIVATE_HOTSPOT,
      onEnter: () => this.goTo(this.way.findAccessPoint()),
    },
    {
      ID: Step.CONNECT_TO_HOTSPOT_MANUALLY,
      // Once the module has been updated, this slide is only there to find the device again, and
      // the earlier steps no longer apply.
      canGoBack: () => !this.way.firmwareUpdateSuccessful(),
      goBackStepId: () => Step.ACTIVATE_HOTSPOT,
      onEnter: () => this.goTo(this.way.connectToDevice()),
    },
    { ID: Step.ERROR_CANT_CONNECT, goBackStepId: () => Step.CONNECT_TO_HOTSPOT_MANUALLY },
    { ID: Step.ERROR_MANUAL_FIRMWARE_UPDATE, canGoBack: NONE },
    { ID: Step.FIRMWARE_UPDATE_REQUIRED, canGoBack: NONE, NextStepID: Step.UPDATE_WIFI_FIRMWARE },
    { ID: Step.UPDATE_WIFI_FIRMWARE, canGoBack: NONE, onEnter: () => this.goTo(this.way.updateFirmware()) },

    { ID: Step.SELECT_NETWORK, canGoBack: NONE, onEnter: () => this.goTo(this.findNetworks()) },
    {
      ID: Step.ENTER_SSID_AND_PASSWORD,
      NextStepID: Step.SELECT_NETWORK_CONFIG_MODE,
      // Checks two fields and not the whole form, since the addresses in it are asked for on a
      // later slide.
      isValid: () => this.networks.home.ssid().valid() && this.networks.home.passphrase().valid(),
      onEnter: () => this.focus(),
    },
    {
      ID: Step.SELECT_NETWORK_CONFIG_MODE,
      onNext: () => {
        // Runs on every way forward, also with DHCP, before the next slide is chosen.
        this.networks.useAddresses();
        return of(this.networks.isFixed().value() ? Step.CONFIGURE_STATIC_IP : Step.TEST_CONFIGURATION);
      },
    },
    {
      ID: Step.CONFIGURE_STATIC_IP,
      NextStepID: Step.TEST_CONFIGURATION,
      // Now the whole form counts, because the addresses belong to what will be tested.
      isValid: () => this.networks.home().valid(),
      onEnter: () => this.focus(),
    },
    { ID: Step.TEST_CONFIGURATION, canGoBack: NONE, onEnter: () => this.goTo(this.testConfiguration()) },
    {
      ID: Step.CONFIGURE_CONNECTION_NAME,
      // For a new device the slide before this one is the test. Going back onto it would start the
      // test again, so it is passed over.
      goBackSkipCount: () => (this.kind() === Kind.NEW ? 1 : 0),
      isValid: () => this.editor.settings.DisplayName().valid(),
      // A device that is only added needs no further settings; entering the last slide saves it.
      onNext: () => of(this.kind() === Kind.NEW ? Step.SELECT_DISABLE_HOTSPOT : Step.DONE),
    },
    {
      ID: Step.SELECT_DISABLE_HOTSPOT,
      onNext: () => of(this.networks.keepsHotspot().value() ? Step.CONFIGURE_HOTSPOT : Step.APPLYING_NETWORK_SETTINGS),
    },
    {
      ID: Step.CONFIGURE_HOTSPOT,
      NextStepID: Step.APPLYING_NETWORK_SETTINGS,
      isValid: () => this.networks.hotspot().valid() && this.networks.hotspotName().valid(),
      // The second input on the page, counted from 0.
      onEnter: () => this.focus(1),
    },
    { ID: Step.APPLYING_NETWORK_SETTINGS, canGoBack: NONE, onEnter: () => this.goTo(this.applyConfiguration()) },
    {
      ID: Step.ERROR_CONFIGURATION_FAILED,
      canGoBack: () => this.isTestFailed(),
      goBackStepId: () => Step.SELECT_NETWORK,
    },
    { ID: Step.DONE, canGoBack: NONE, onEnter: () => this.save() },
  ]);

  /** The group of the slide's texts. */
  protected readonly texts = computed(() => {
    const step = this.slides.currentStep().ID;
    // One step serves two kinds of connection, and only the texts differ. The other steps use
    // their enum name, as in `DEVICES.ADD_DEVICE_WIZARD.SLIDE_SELECT_MODEL`.
    const isOfHotspot = step === Step.CONFIGURE_CONNECTION_NAME && this.kind() === Kind.HOTSPOT;
    return `${TEXTS}.SLIDE_${isOfHotspot ? 'CONFIGURE_HOTSPOT_CONNECTION_NAME' : Step[step]}`;
  });

  protected readonly heading = computed(() => {
    const step = this.slides.currentStep().ID;
    const titles: Partial<Record<Step, string>> = {
      [Step.ENTER_SSID_AND_PASSWORD]: this.networks.enterManualSSID() ? 'TITLE_MANUAL' : 'TITLE_AUTO',
      [Step.DONE]: this.kind() === Kind.NEW ? 'TITLE_NEW' : 'TITLE_ADD',
    };
    // Joining by hand is shown as a variant of the automatic way and shares its title, but not its
    // message. A new device on the last slide gets `SLIDE_DONE.TITLE_NEW`, and a step without an
    // entry above gets `TITLE`.
    const slide = step === Step.CONNECT_TO_HOTSPOT_MANUALLY ? `${TEXTS}.SLIDE_CONNECT_TO_HOTSPOT` : this.texts();
    return `${slide}.${titles[step] ?? 'TITLE'}`;
  });

  /** What each slide begins with. */
  protected readonly message = computed(() => {
    const step = this.slides.currentStep().ID;
    // Reads the state of scanning, firmware and forms, so the message changes while the slide
    // stays the same.
    const messages: Partial<Record<Step, string>> = {
      [Step.CONNECT_TO_HOTSPOT]: this.way.scanningForAPs() ? 'MESSAGE_SELECT_DEVICE' : 'MESSAGE_INIT',
      [Step.ERROR_MANUAL_FIRMWARE_UPDATE]: `MESSAGE_${this.way.firmwareError()}`,
      [Step.UPDATE_WIFI_FIRMWARE]: this.way.firmwareUpdateSuccessful() ? 'MESSAGE_SUCCESS' : 'MESSAGE',
      [Step.ENTER_SSID_AND_PASSWORD]: this.networks.enterManualSSID() ? 'MESSAGE_MANUAL' : 'MESSAGE_AUTO',
      [Step.DONE]: this.kind() === Kind.NEW ? 'MESSAGE_NEW' : 'MESSAGE_ADD',
    };
    return `${this.texts()}.${messages[step] ?? 'MESSAGE'}`;
  });

  constructor() {
    // Once the device has moved there is nothing to cancel.
    stayOpen({ while: () => this.isSaved() });
  }

  protected selectDeviceModel(model: DeviceModel): void {
    // Has to come first, as `afterModel` reads the signal. Tapping a model thus does the same as
    // Next does for the model chosen before.
    this.model.set(model);
    this.slides.slideTo(this.afterModel());
  }

  protected choose(kind: Kind): void {
    this.kind.set(kind);
    if (kind === Kind.NEW) return this.slides.slideTo(Step.DOWNLOAD_WIFI_FIRMWARE);
    const { DefaultHost } = this.model()!;
    const { Host } = this.editor.copy();
    this.editor.editFields({ Host: kind === Kind.HOTSPOT ? DefaultHost : Host === DefaultHost ? '' : Host });
    this.slides.slideTo(Step.CONFIGURE_CONNECTION);
  }

  /** A network that the device hears, or another one. */
  protected selectNetwork(network: Partial<WifiNetwork> = {}): void {
    // An open network needs no key, so its slide is skipped. Called without a network, this leads
    // to the slide where the name is typed as well.
    const isOpen = this.networks.select(network);
    this.slides.slideTo(isOpen ? Step.SELECT_NETWORK_CONFIG_MODE : Step.ENTER_SSID_AND_PASSWORD);
  }

  /**
   * More than a lookup: it also starts a fresh record in the provider and may refill the forms. It
   * runs each time the model slide is left forwards.
   */
  private afterModel(): Step {
    const model = this.model()!;
    const hasOwnWifi = isMWebSocketAvailableOnDevice(model.ID);
    this.provider.begin(model);
    // Whoever only looks at the models again loses nothing that was typed.
    if (model !== this.entered) this.enter(model, hasOwnWifi ? {} : { Host: '' });
    if (hasOwnWifi) return Step.SELECT_MODE;
    // The slide that asks for the kind is skipped for such a model, so it is set here. Left at
    // NEW, the wizard would go on to the hotspot settings after the name.
    this.kind.set(Kind.HOME_NETWORK);
    return Step.CONFIGURE_CONNECTION;
  }

  /** Fills the forms with what such a device is usually called. */
  private enter(model: DeviceModel, address: { Host?: string }): void {
    // Remembered so that choosing the same model again doesn't refill the forms.
    this.entered = model;
    const name = nameOfNew(model);
    const ssid = this.translate.instant(`${TEXTS}.SLIDE_CONFIGURE_HOTSPOT.DEFAULT_NAME`, { devicename: name });
    // Opening sets up the form for the model, so the name and the address have to be put in
    // afterwards.
    this.editor.open(undefined, model);
    this.editor.editFields({ DisplayName: name, ...address });
    this.networks.callHotspot(ssid, name);
  }

  /**
   * Keeps the phone awake while the work runs. There is no error handler, so `next` has to turn
   * its failures into steps. The subscription goes back to the slide, whose work must end when it
   * is left; otherwise a late result would move the user from somewhere else.
   */
  private goTo(next: Observable<Step>): Subscription {
    return this.stayAwake.during(next).subscribe((step) => this.slides.slideTo(step));
  }

  private findNetworks(): Observable<never> {
    // `defer` makes each round a new scan. A failure becomes a plain end before `repeat` sees it,
    // so the pause follows failures too, and two scans never overlap. Nothing is emitted, which is
    // why the slide stays until a network is chosen; the networks arrive through the provider's
    // signal.
    return defer(() => this.provider.wiFiScan()).pipe(
      catchError(() => EMPTY),
      repeat({ delay: PAUSE }),
      ignoreElements(),
    );
  }

  private testConfiguration(): Observable<Step> {
    // The form is read when the test starts. Any failure leads to the error slide, with the way
    // back to the networks open.
    return defer(() => this.provider.testConfiguration(this.networks.homeNetwork)).pipe(
      map(() => Step.CONFIGURE_CONNECTION_NAME),
      catchError(() => of(this.notConfigured(true))),
    );
  }

  private applyConfiguration(): Observable<Step> {
    // Without an own network the provider switches the device's hotspot off, so `ownNetwork`
    // decides here whether it stays.
    const { homeNetwork, ownNetwork } = this.networks;
    return this.provider.applyConfiguration(homeNetwork, ownNetwork).pipe(
      map(() => true),
      catchError(() => of(false)),
      switchMap((isApplied) => {
        // The result is turned into a boolean before this point, so only a failure to apply the
        // settings leads to the error slide, and nothing that goes wrong after saving.
        if (!isApplied) return of(this.notConfigured(false));
        // From here on the device is reached at home alone.
        this.save();
        // The phone stays in the device's network for 9 seconds, then leaves it, and gives the
        // device 16 more to join the home network before the last slide appears.
        return timer(LEAVING).pipe(
          switchMap(() => this.provider.leave()),
          switchMap(() => timer(ARRIVING)),
          map(() => Step.DONE),
        );
      }),
    );
  }

  private notConfigured(isTestFailed: boolean): Step {
    // Set before the step is returned, so the error slide finds the right answer when it asks
    // whether there is a way back.
    this.isTestFailed.set(isTestFailed);
    return Step.ERROR_CONFIGURATION_FAILED;
  }

  private save(): void {
    // A new device gets here twice, after its settings are taken and again on the last slide.
    // Without this check it would be in the list twice.
    if (this.isSaved()) return;
    this.isSaved.set(true);
    // A device that was there already is described fully by the editor's form. A new one is saved
    // from the provider's record, which holds what was learned from the device.
    if (this.kind() !== Kind.NEW) return this.editor.save();
    const { ownNetwork, hotspotName } = this.networks;
    const name = this.editor.copy().DisplayName.trim();
    // Undefined without an own network, and the provider then adds only the entry for home.
    this.provider.saveNewConnections(name, ownNetwork && hotspotName().value().trim());
  }

  /** Once the slide has arrived. */
  private focus(input = 0): Subscription {
    // Counts the inputs within the whole page and does nothing if there are too few. The
    // subscription is returned so that leaving the slide within that second can cancel the focus.
    return timer(SECOND).subscribe(() => void this.host.querySelectorAll('ion-input')[input]?.setFocus());
  }
}
