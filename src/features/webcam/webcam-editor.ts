import { Injectable } from '@angular/core';
import { schema } from '@angular/forms/signals';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import type { Webcam } from '@core/model/webcam';
import { DeviceWebcams, type Webcams } from './webcam.provider';

@Injectable()
export class WebcamEditor extends DeviceRecordEditor<Webcams> {
  readonly form = this.formFor(schema<Webcams>(() => undefined));

  constructor() {
    super((device) => new DeviceWebcams(device));
  }

  add(camera: Webcam): void {
    this.editFields({ webcams: [...this.copy().webcams, camera] });
  }

  /** Without another one in its place the camera is deleted. */
  replace(camera: Webcam, by: readonly Webcam[]): void {
    this.editFields({ webcams: this.copy().webcams.flatMap((one) => (one === camera ? by : [one])) });
  }
}
