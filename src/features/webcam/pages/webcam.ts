/*
 * Shows the list of cameras and opens the modals that view, add or edit one. Changes go into a
 * WebcamEditor that belongs to this page, and the list is computed from its copy, so each change
 * shows up at once. On the first visit a tour starts as soon as the editor knows the cameras, with
 * an example in the list if there are none.
 */
import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { videocamOutline } from 'ionicons/icons';
import { SettingsForm, WritePermissionRequired } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { DEVICE } from '@app/services/current-device';
import { GuidedTour } from '@app/widgets/guided-tour';
import { PageHeader } from '@app/widgets/page-header';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { type Webcam, WebcamMediaType } from '@core/model/webcam';
import { CameraPicture } from '../camera/camera-picture';
import { AddEditWebcamModal, AddWebcamWizardModal, ImgVideoModal } from '../pages';
import { WebcamEditor } from '../webcam-editor';
import { EXAMPLE, plainAddress } from '../webcam-model';
import { WEBCAM_TOUR } from '../webcam-tour';

addIcons({ videocamOutline });

/** What shows a live picture in the list. */
const SHOWN = [WebcamMediaType.Image, WebcamMediaType.MJPEG];

/** The cameras that the user has added to the device. */
@Component({
  selector: 'app-webcam',
  imports: [
    CameraPicture,
    IonButton,
    IonButtons,
    IonIcon,
    PageHeader,
    SettingsForm,
    TranslatePipe,
    WritePermissionRequired,
  ],
  providers: [WebcamEditor],
  templateUrl: './webcam.html',
  styleUrl: './webcam.css',
})
export class WebcamPage {
  protected readonly editor = inject(WebcamEditor);
  private readonly modals = inject(Modals);
  private readonly alerts = inject(Alerts);
  private readonly guide = inject(GuidedTour);
  private readonly translate = inject(TranslateService);
  /**
   * Depends on the device, and limits what can be typed in the prompt below.
   */
  private readonly longestAddress = getValidationParas(inject(DEVICE)).network.webcamMaxLength;

  private readonly showsExample = signal(false);
  protected readonly webcams = computed(() => {
    const { webcams } = this.editor.copy();
    // The example is only displayed and never reaches the editor. A real camera always takes
    // precedence over it.
    return !webcams.length && this.showsExample() ? [EXAMPLE] : webcams;
  });
  protected readonly address = plainAddress;

  constructor() {
    // Until then nobody knows whether an example is needed.
    effect(() => {
      // Only known() may trigger this again. Without untracked, signals read by the guide could
      // start the tour a second time.
      if (this.editor.known() && untracked(() => this.guide.isFirstVisit('Webcam'))) void this.startTour();
    });
  }

  /**
   * Ionic keeps pages alive and calls this on every entry, while the constructor runs once.
   */
  ionViewWillEnter(): void {
    this.editor.open();
  }

  /**
   * A camera without a type counts as MJPEG, as in editedWebcam. The example has no real address
   * behind it to load a picture from.
   */
  protected hasPicture({ ID, Type = WebcamMediaType.MJPEG }: Webcam): boolean {
    return ID !== EXAMPLE.ID && SHOWN.includes(Type);
  }

  protected viewItem(camera: Webcam): void {
    void this.modals.open(ImgVideoModal, { camera });
  }

  protected async addItem(): Promise<void> {
    const camera = await this.modals.open(AddWebcamWizardModal);
    // Nothing comes back when the wizard is left early, and then nothing is added.
    if (camera) this.editor.add(camera);
  }

  protected async editItem(camera: Webcam): Promise<void> {
    const edited = await this.modals.open(AddEditWebcamModal, { data: camera });
    // Deleting is replacing by nothing. The camera passed in must be the one from the list, as it
    // tells the editor which to replace.
    if (edited) this.editor.replace(camera, edited === 'deleted' ? [] : [edited]);
  }

  protected async setWebinterfaceCamera(): Promise<void> {
    // The key names a group of texts, so instant gives an object with all of them.
    const { CANCEL, APPLY } = this.translate.instant('SHARED.BUTTONS');
    // Returning false keeps the prompt open with the typed text, so it can be corrected.
    const isKnownToDevice = ({ typed }: { typed: string }): boolean => {
      // Allows characters up to U+00FF: "ü" (U+00FC) passes, "€" (U+20AC) does not. An empty text
      // passes too, so the address can be cleared.
      if (/^[\u0000-\u00ff]*$/.test(typed)) return true;
      void alert.change(this.translate.instant('SHARED.WESTERN_LETTERS_ONLY'));
      return false;
    };
    // The handler above refers to this constant, which works because it runs only on a tap, after
    // the alert has been opened.
    const alert = this.alerts.open({
      text: 'WEBCAM.PROMPT_WEBINTERFACE_CAMERA.MESSAGE',
      inputs: [
        {
          name: 'typed',
          type: 'url',
          value: this.editor.copy().webinterfaceWebcamURL,
          attributes: { maxlength: this.longestAddress },
        },
      ],
      buttons: [
        { text: CANCEL, role: 'cancel' },
        { text: APPLY, role: 'apply', handler: isKnownToDevice },
      ],
    });
    const { role, typed = '' } = await alert.answer;
    // Any other way of closing the prompt leaves the address as it was.
    if (role === 'apply') this.editor.editFields({ webinterfaceWebcamURL: typed });
  }

  protected async startTour(): Promise<void> {
    this.showsExample.set(true);
    // Waits for the end of the tour, since its steps may point at the example.
    await this.guide.start(WEBCAM_TOUR);
    this.showsExample.set(false);
  }
}
