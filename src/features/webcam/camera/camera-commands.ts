import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { OverlaysProvider } from '@app/services/overlays';
import type { Webcam } from '@core/model/webcam';
import { CameraRequests, CameraError } from './camera-requests';

/** What people let a camera do by a tap. They hear when it doesn't. */
@Injectable({ providedIn: 'root' })
export class CameraCommands {
  private readonly requests = inject(CameraRequests);
  private readonly overlays = inject(OverlaysProvider);
  private readonly translate = inject(TranslateService);

  /** Whether the camera has taken the command. */
  async run(camera: Webcam, command: string): Promise<boolean> {
    return (await this.wait(this.requests.run(camera, command).then(() => true))) ?? false;
  }

  /** Nothing when it fails. */
  async wait<T>(request: Promise<T>): Promise<T | undefined> {
    const close = this.overlays.loadingMessage.present();
    try {
      return await request;
    } catch (error) {
      const text = error instanceof CameraError ? error.text : 'WEBCAM.PICTURE.SILENT';
      this.overlays.errorToast(this.translate.instant(text));
      return undefined;
    } finally {
      close();
    }
  }
}
