import { Component, inject } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { TranslatePipe } from '@ngx-translate/core';
import { Modals } from '@app/navigation/modals';
import { ModalFrame } from '@app/widgets/modal-frame';
import { DEVICE_MODELS, type DeviceModel } from '@core/model/device-models';
import { DevicePicture } from '../device-picture';

/** Asks which model of device is to be added. */
@Component({
  selector: 'app-device-model-modal',
  imports: [DevicePicture, IonItem, ModalFrame, TranslatePipe],
  template: `
    <app-modal-frame [heading]="'DEVICES.VIEW_ADD_EDIT.TITLE_ADD' | translate" action="">
      <div class="page">
        <div class="group">
          @for (model of models; track model.ID) {
            <ion-item button detail (click)="modals.close(model)">
              <app-device-picture slot="start" [model]="model.ID" />
              {{ model.Name }}
            </ion-item>
          }
        </div>
      </div>
    </app-modal-frame>
  `,
})
export class DeviceModelModalPage {
  declare readonly result?: DeviceModel;
  protected readonly modals = inject(Modals);
  protected readonly models = DEVICE_MODELS;
}
