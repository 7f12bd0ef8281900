import { Component, computed, inject, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { DeviceTasks } from '@app/feature/device-tasks';
import { type Choice, ChoiceRows, RowGroup, ValueRow } from '@app/forms';
import { Alerts } from '@app/services/alerts';
import { DEVICE } from '@app/services/current-device';
import { OverlaysProvider } from '@app/services/overlays';
import { ModalFrame } from '@app/widgets/modal-frame';
import { getModelOfProduct } from '@core/model/device-models';
import { PRODUCT_IDS } from '@core/model/product-ids';
import { asModel, modelsFor } from '../model-change/luminaire-models';
import { ModelChange } from '../model-change/model-change';

/** Makes the luminaire another model, or finishes that when it was interrupted. The connection ends with it. */
@Component({
  selector: 'app-change-model-modal',
  imports: [ChoiceRows, ModalFrame, RowGroup, TranslatePipe, ValueRow],
  providers: [ModelChange],
  template: `
    <app-modal-frame
      [heading]="'SYSTEM.MODAL_CHANGE_LIRRAKQ_MODEL.TITLE' | translate"
      [action]="
        unfinished() ? 'SYSTEM.MODAL_CHANGE_LIRRAKQ_MODEL.BTN_FINISH' : 'SYSTEM.MODAL_CHANGE_LIRRAKQ_MODEL.BTN_CHANGE'
      "
      [ready]="!!newSerialNumber()"
      (done)="changeModel()"
    >
      <div class="page">
        @if (unfinished()) {
          <p>{{ 'SYSTEM.MODAL_CHANGE_LIRRAKQ_MODEL.UNFINISHED' | translate }}</p>
          <app-row-group>
            <app-value-row label="SYSTEM.MODAL_CHANGE_LIRRAKQ_MODEL.NEW_MODEL" [value]="model()" />
          </app-row-group>
        } @else {
          <p>{{ 'SYSTEM.MODAL_CHANGE_LIRRAKQ_MODEL.MESSAGE' | translate }}</p>
          <app-row-group>
            <app-value-row label="SYSTEM.MODAL_CHANGE_LIRRAKQ_MODEL.CURRENT_MODEL" [value]="model()" />
          </app-row-group>
          <app-row-group heading="SYSTEM.MODAL_CHANGE_LIRRAKQ_MODEL.NEW_MODEL">
            <app-choice-rows
              label="SYSTEM.MODAL_CHANGE_LIRRAKQ_MODEL.NEW_MODEL"
              [field]="form.model"
              [choices]="models()"
            />
          </app-row-group>
        }
      </div>
    </app-modal-frame>
  `,
})
export class ChangeLirraKQModelModalPage {
  private readonly device = inject(DEVICE);
  private readonly change = inject(ModelChange);
  private readonly tasks = inject(DeviceTasks);
  private readonly alerts = inject(Alerts);
  private readonly overlays = inject(OverlaysProvider);
  private readonly translate = inject(TranslateService);
  /** 0 until one is chosen. */
  private readonly chosen = signal({ model: 0 });
  protected readonly form = form(this.chosen);

  protected readonly unfinished = this.change.unfinished;
  private readonly serialNumber = computed(() => this.unfinished() ?? this.device.serialNumber);
  protected readonly models = computed((): Choice<number>[] => {
    const { Name = '' } = getModelOfProduct(this.device.productId) ?? {};
    return modelsFor(this.serialNumber()).map(({ letter, number }) => ({ value: number, text: `${Name} ${letter}` }));
  });
  protected readonly model = computed(() => {
    const present = PRODUCT_IDS.getDevicenumber(this.serialNumber());
    return this.models().find(({ value }) => value === present)?.text ?? null;
  });
  protected readonly newSerialNumber = computed(() => {
    const { model } = this.chosen();
    return this.unfinished() ?? (model && asModel(this.device.serialNumber, model));
  });

  protected changeModel(): void {
    this.change
      .changeLirraKQ7xxxModel(this.newSerialNumber())
      .pipe(this.tasks.acting({ failed: 'SYSTEM.MODAL_CHANGE_LIRRAKQ_MODEL.ALERT_FAILURE.MESSAGE' }))
      .subscribe(() => void this.leaveDevice());
  }

  private async leaveDevice(): Promise<void> {
    const key = 'SYSTEM.MODAL_CHANGE_LIRRAKQ_MODEL.ALERT_SUCCESS';
    const buttons = [this.translate.instant(`${key}.BTN_DISCONNECT`)];
    await this.alerts.open({ text: `${key}.MESSAGE`, buttons }).answer;
    this.overlays.disconnectFromDevice();
  }
}
