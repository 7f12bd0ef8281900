/*
 * Shows one camera with buttons for those of its commands that are set up, or a snapshot as a
 * camera of its own. Commands that are tapped go through CameraCommands, while held buttons get a
 * request that can be repeated. Taking a snapshot opens this same modal again on top, with the
 * picture as a temporary camera and, where it could be read, its bytes for sharing. While in full
 * screen, the first attempt to close only leaves the full screen.
 */
import { Component, computed, inject, input, linkedSignal, signal, ViewEncapsulation } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { arrowDown, arrowForward, arrowUp, cameraOutline, contract, pause, remove, shareOutline } from 'ionicons/icons';
import { catchError, defer, throwError } from 'rxjs';
import { Held } from '@app/feature/held';
import type { HeldCommand } from '@app/feature/held-command';
import { RowGroup, SegmentRow, SelectRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { stayOpen } from '@app/navigation/open-modal';
import { OverlaysProvider } from '@app/services/overlays';
import { ModalFrame } from '@app/widgets/modal-frame';
import { NotSavedError } from '@core/link/errors';
import {
  type Webcam,
  type WebcamAction,
  WebcamActionType as Action,
  WebcamAuthenticationMethod,
  WebcamMediaType,
} from '@core/model/webcam';
import { FileSharing } from '@platform/file-sharing';
import { onThisPlatform } from '@platform/on-this-platform';
import { CameraCommands } from '../camera/camera-commands';
import { CameraPicture } from '../camera/camera-picture';
import { isForBrowser } from '../camera/camera-pictures';
import { CameraError, CameraRequests } from '../camera/camera-requests';
import { ImgVideoModal } from '../pages';
import { actionOf } from '../webcam-model';

addIcons({ arrowDown, arrowForward, arrowUp, cameraOutline, contract, pause, remove, shareOutline });

/** Held buttons, with their places around the middle. */
const MOVES = [
  { type: Action.TiltUp, text: 'WEBCAM.ACTIONS.UP', icon: 'arrow-up', area: '1 / 2' },
  { type: Action.PanLeft, text: 'WEBCAM.ACTIONS.LEFT', icon: 'arrow-back', area: '2 / 1' },
  { type: Action.PanRight, text: 'WEBCAM.ACTIONS.RIGHT', icon: 'arrow-forward', area: '2 / 3' },
  { type: Action.TiltDown, text: 'WEBCAM.ACTIONS.DOWN', icon: 'arrow-down', area: '3 / 2' },
  { type: Action.ZoomIn, text: 'WEBCAM.ACTIONS.ZOOMIN', icon: 'add', area: '1 / 4' },
  { type: Action.ZoomOut, text: 'WEBCAM.ACTIONS.ZOOMOUT', icon: 'remove', area: '3 / 4' },
];
const SPEEDS = [
  { value: Action.PTZSpeedSlow, text: 'APP.MODAL_IMG_VIDEO.PTZ_SLOW' },
  { value: Action.PTZSpeedMedium, text: 'APP.MODAL_IMG_VIDEO.PTZ_MEDIUM' },
  { value: Action.PTZSpeedFast, text: 'APP.MODAL_IMG_VIDEO.PTZ_FAST' },
];
const PRESETS = [
  { value: Action.PresetGoTo0, text: 'WEBCAM.ACTIONS.PRESET0' },
  { value: Action.PresetGoTo1, text: 'WEBCAM.ACTIONS.PRESET1' },
  { value: Action.PresetGoTo2, text: 'WEBCAM.ACTIONS.PRESET2' },
  { value: Action.PresetGoTo3, text: 'WEBCAM.ACTIONS.PRESET3' },
];
/**
 * By media type without parameters. Types that are not listed get a file name without an
 * extension.
 */
const EXTENSIONS: Record<string, string> = {
  'image/jpeg': 'jpg',
  'image/png': 'png',
  'image/webp': 'webp',
  'image/gif': 'gif',
  'image/bmp': 'bmp',
};
/** Milliseconds after which a held button is sent again. */
const HELD_EVERY = 300;

/** A camera in full size, with what turns it. Or a snapshot, which can be shared. */
@Component({
  selector: 'app-img-video-modal',
  imports: [CameraPicture, Held, IonButton, IonIcon, ModalFrame, RowGroup, SegmentRow, SelectRow, TranslatePipe],
  templateUrl: './img-video-modal.html',
  styleUrl: './img-video-modal.css',
  encapsulation: ViewEncapsulation.None,
  host: { '[class.full-screen]': 'fullscreen()' },
})
export class ImgVideoModalPage {
  readonly camera = input.required<Webcam>();
  /** What can be shared of a snapshot. */
  readonly snapshot = input<Blob>();

  private readonly commands = inject(CameraCommands);
  private readonly requests = inject(CameraRequests);
  private readonly modals = inject(Modals);
  private readonly overlays = inject(OverlaysProvider);
  private readonly files = inject(FileSharing);
  private readonly translate = inject(TranslateService);

  protected readonly play = signal(true);
  protected readonly fullscreen = signal(false);
  /** A tap on the picture brings its buttons back. */
  protected readonly taps = signal(0);
  protected readonly isVideo = computed(() => this.camera().Type === WebcamMediaType.Video);

  /**
   * Only moves that the camera has a command for get a button; the empty list makes flatMap drop
   * the others.
   */
  protected readonly moves = computed(() =>
    MOVES.flatMap((move) => {
      const action = this.action(move.type);
      return action ? [{ ...move, held: () => this.held(action) }] : [];
    }),
  );
  protected readonly snap = computed(() => this.action(Action.Snapshot));
  protected readonly speeds = computed(() => SPEEDS.filter(({ value }) => this.action(value)));
  protected readonly presets = computed(() => PRESETS.filter(({ value }) => this.action(value)));
  /**
   * No speed is marked at first, as -1 is none of the choices.
   */
  protected readonly speed = form(signal<number>(-1));
  /**
   * Starts at the first preset that the camera has, and returns to it when the list of presets
   * changes. With commands for presets 1 and 3 that is preset 1; with none it is -1, which matches
   * no choice.
   */
  protected readonly preset = form(linkedSignal<number>(() => this.presets()[0]?.value ?? -1));

  protected readonly sharing = onThisPlatform(
    () => ({ text: 'APP.MODAL_IMG_VIDEO.SNAP_SHARE', icon: 'share-outline', prefix: 'df' }),
    () => ({ text: 'APP.MODAL_IMG_VIDEO.SNAP_DOWNLOAD', icon: 'download-outline', prefix: '' }),
  );
  /**
   * Made once with the modal, so sharing the same snapshot twice gives the same name.
   */
  private readonly name = `${this.sharing.prefix}snapshot_${Date.now()}`;

  constructor() {
    // Without a header there is nothing else to leave the full screen by.
    stayOpen({
      lightly: true,
      ask: async () => {
        // Has to be read before the next line resets it, or the modal would close at once from
        // full screen.
        const mayClose = !this.fullscreen();
        this.fullscreen.set(false);
        return mayClose;
      },
    });
  }

  /**
   * Does nothing for a type that the camera has no command for.
   */
  protected run(type: number): void {
    const action = this.action(type);
    if (action) void this.commands.run(this.camera(), action.command);
  }

  /** What is shown is what can be shared. Where a browser may not read the picture, it is only shown. */
  protected async takeSnapshot({ command }: WebcamAction): Promise<void> {
    const taken = this.requests.takeSnapshot(this.camera(), command);
    // Gives the bytes of the picture, or the command's address as a string if the browser may only
    // show it. Other errors are passed on to wait.
    const picture = await this.commands.wait(
      taken.catch((error) => (isForBrowser(error) ? command : Promise.reject(error))),
    );
    if (!picture) return;
    // An address alone leaves the snapshot undefined, so there is nothing to share. Bytes need an
    // object URL, because the modal shows its pictures by address.
    const [snapshot, address] =
      typeof picture === 'string' ? [undefined, picture] : [picture, URL.createObjectURL(picture)];
    // Needs no login, and has no commands of its own.
    const camera: Webcam = {
      Name: this.translate.instant('APP.MODAL_IMG_VIDEO.SNAP_TITLE'),
      Type: WebcamMediaType.Image,
      URL: address,
      AuthenticationMethod: WebcamAuthenticationMethod.None,
    };
    // Settles when the modal is closed. The object URL must live until then, since revoking it
    // earlier could leave the modal without its picture. For an ordinary address the revoking has
    // no effect.
    await this.modals.open(ImgVideoModal, { camera, snapshot });
    URL.revokeObjectURL(address);
  }

  protected async share(picture: Blob): Promise<void> {
    // Parameters are cut off first: 'image/jpeg;q=1' becomes 'image/jpeg' and gives 'jpg'.
    const extension = EXTENSIONS[picture.type.replace(/;.*/, '')];
    const name = extension ? `${this.name}.${extension}` : 'snapshot';
    // Reading the bytes is inside as well, so a failure there is reported like a failed sharing.
    try {
      await this.files.share({ name, content: new Uint8Array(await picture.arrayBuffer()), type: picture.type });
    } catch {
      this.overlays.errorToast(this.translate.instant('APP.MODAL_IMG_VIDEO.NOT_SHARED'));
    }
  }

  private action(type: Action): WebcamAction | undefined {
    return actionOf(this.camera(), type);
  }

  /**
   * Unlike run, this hands out the request without starting it. Whoever holds the button
   * subscribes to it.
   */
  private held({ command }: WebcamAction): HeldCommand {
    // After some wrong passwords many cameras take none for a while.
    const refused = (error: unknown) => throwError(() => (error instanceof CameraError ? new NotSavedError() : error));
    // With defer, each subscription sends a new request to the camera as it is then. A promise
    // made here would be sent once, and at once. Only a CameraError is turned into NotSavedError;
    // others pass unchanged.
    const run = defer(() => this.requests.run(this.camera(), command)).pipe(catchError(refused));
    return { run, every: HELD_EVERY };
  }
}
