import { Component, computed, effect, input, viewChildren } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Resource } from '@app/feature/bound-rows';
import type { Tile, TileInputs } from '@app/feature/tile-kind';
import { Picture, PictureRow } from '@app/widgets/picture-row';
import { connectedCameras } from '../webcam.provider';
import { CameraSlide } from './camera-slide';

/** Milliseconds for which each camera is shown. */
const EVERY = 5000;

/** The device's cameras, one after the other. */
@Component({
  selector: 'app-webcam-tile',
  imports: [CameraSlide, Picture, PictureRow, TranslatePipe],
  template: `
    @if (visible().length) {
      <app-picture-row [every]="isPlaying() ? 0 : every">
        @for (camera of visible(); track camera.ID) {
          <app-camera-slide picture [camera]="camera" />
        }
      </app-picture-row>
    } @else {
      <p>{{ (cameras().length ? 'WEBCAM.ALL_HIDDEN' : 'WEBCAM.EMPTY') | translate }}</p>
    }
  `,
  styles: `
    :host,
    app-picture-row {
      display: flex;
      flex: 1;
      flex-direction: column;
      min-height: 0;
    }
    p {
      margin: 0;
      padding: 4px var(--app-pad);
      color: var(--app-soft);
      font-size: var(--app-text-m);
    }
  `,
})
export class WebcamTile {
  readonly items = input.required<TileInputs<Resource>['items']>();
  readonly list = input.required<TileInputs<Resource>['list']>();

  protected readonly every = EVERY;
  protected readonly cameras = computed(connectedCameras());
  protected readonly visible = computed(() =>
    this.cameras().filter(({ ID = '' }) => this.items()[ID]?.visible !== false),
  );
  private readonly slides = viewChildren(CameraSlide);
  protected readonly isPlaying = computed(() => this.slides().some((slide) => slide.isPlaying()));

  constructor() {
    effect(() =>
      this.list()(this.cameras().map(({ ID = '', Name = '' }) => ({ index: ID, name: Name, visible: true }))),
    );
  }
}

export const webcamTile: Tile = { view: WebcamTile };
