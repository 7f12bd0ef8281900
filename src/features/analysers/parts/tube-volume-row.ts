import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { NumberRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { AnalyserTabsProvider } from '../analyser-tabs.provider';
import { TubeVolumeModal } from '../pages';

/** How much the tube of the water sample holds, typed or calculated. */
@Component({
  selector: 'app-tube-volume-row',
  imports: [IonButton, IonIcon, NumberRow, TranslatePipe],
  template: `
    <app-number-row label="WARDEN.GENERAL.SAMPLE_TUBE_VOLUME" unit="WARDEN.GENERAL.VOLUME_UNIT" [field]="field">
      <ion-button
        slot="end"
        fill="clear"
        [attr.aria-label]="'APP.MODAL_TUBE_VOLUME.TITLE' | translate"
        [disabled]="field().disabled()"
        (click)="calculateTubeVolume()"
      >
        <ion-icon slot="icon-only" name="calculator-outline" aria-hidden="true" />
      </ion-button>
    </app-number-row>
  `,
})
export class TubeVolumeRow {
  private readonly modals = inject(Modals);
  protected readonly field = inject(AnalyserTabsProvider).settings.probeTubeVolume;

  protected async calculateTubeVolume(): Promise<void> {
    const state = this.field();
    const volume = await this.modals.open(TubeVolumeModal, {
      tubeVolume: state.value() || 0,
      tubeVolumeMin: state.min?.(),
      tubeVolumeMax: state.max?.(),
    });
    if (volume) state.controlValue.set(volume);
  }
}
