import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { pause } from 'ionicons/icons';
import { Modals } from '@app/navigation/modals';
import { Picture } from '@app/widgets/picture-row';
import { type Webcam, WebcamMediaType } from '@core/model/webcam';
import { CameraPicture } from '../camera/camera-picture';
import { ImgVideoModal } from '../pages';

addIcons({ pause });

/** One camera of the tile: its picture, and what plays it or opens it in full size. */
@Component({
  selector: 'app-camera-slide',
  imports: [CameraPicture, IonIcon, TranslatePipe],
  template: `
    <app-camera-picture [camera]="camera()" [paused]="!isPlaying()" (finished)="isPlaying.set(false)" />
    <div>
      <h3>{{ camera().Name }}</h3>
      @if (canPlay()) {
        <button
          type="button"
          [attr.aria-label]="((isPlaying() ? 'WEBCAM.PAUSE' : 'WEBCAM.PLAY') | translate) + ': ' + camera().Name"
          (click)="isPlaying.set(!isPlaying())"
        >
          <ion-icon [name]="isPlaying() ? 'pause' : 'play'" aria-hidden="true" />
        </button>
      }
      <button type="button" [attr.aria-label]="('WEBCAM.VIEW' | translate) + ': ' + camera().Name" (click)="open()">
        <ion-icon name="expand" aria-hidden="true" />
      </button>
    </div>
  `,
  styles: `
    :host {
      container-type: size;
      position: relative;
    }
    app-camera-picture {
      height: 100%;
      aspect-ratio: auto;
    }
    /* A low tile shows a strip of the tank, and not all of it in small. */
    @container (height < 9rem) {
      app-camera-picture {
        --fit: cover;
      }
    }
    div {
      position: absolute;
      inset: auto 0 0;
      display: flex;
      align-items: center;
      padding-inline-start: var(--app-pad);
      background: rgb(0 0 0 / 60%);
      color: #fff;
    }
    h3 {
      flex: 1;
      overflow: hidden;
      margin: 0;
      font-size: var(--app-text-m);
      font-weight: 600;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    button {
      display: grid;
      flex: none;
      place-items: center;
      width: var(--app-touch);
      height: var(--app-touch);
      background: none;
      color: inherit;
      font-size: 20px;
    }
  `,
})
export class CameraSlide {
  readonly camera = input.required<Webcam>();

  private readonly modals = inject(Modals);
  private readonly place = inject(Picture);
  /** Until another camera is shown. */
  readonly isPlaying = linkedSignal({ source: this.place.isShown, computation: () => false });
  protected readonly canPlay = computed(() => {
    const { Type: type } = this.camera();
    return type === WebcamMediaType.Image || type === WebcamMediaType.Video;
  });

  protected open(): void {
    void this.modals.open(ImgVideoModal, { camera: this.camera() });
  }
}
