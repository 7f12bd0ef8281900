import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { IonRadio } from '@ionic/angular/ion-radio';
import { TranslatePipe } from '@ngx-translate/core';
import { DeviceTasks } from '@app/feature/device-tasks';
import type { Tile } from '@app/feature/tile-kind';
import { WritePermissionRequired } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { tap } from 'rxjs';
import type { PwmPara } from '../energy-codes';
import { pwmModeOf } from '../energy.provider';

/** Changes how a luminaire dims its LEDs, at once. */
@Component({
  selector: 'app-pwm-mode-tile',
  imports: [IonItem, IonRadio, IonRadioGroup, TranslatePipe, WritePermissionRequired],
  template: `
    <ion-radio-group
      [attr.aria-label]="'ENERGY_OPTIONS.GROUPS.PWM' | translate"
      [value]="mode()"
      (ionChange)="pwmModeChange($event.detail.value)"
    >
      @for (text of texts(); track $index) {
        <ion-item lines="none">
          <ion-radio writePermissionRequired labelPlacement="end" justify="start" [value]="$index">
            {{ text | translate }}
          </ion-radio>
        </ion-item>
      }
    </ion-radio-group>
  `,
  styles: `
    :host {
      display: grid;
      flex: 1 0 auto;
      align-content: center;
    }
    ion-item {
      --background: transparent;
      --min-height: var(--app-touch);
    }
  `,
})
export class PwmModeTile {
  readonly records = input<readonly PwmPara[]>([]);
  readonly size = input<readonly [columns: number, rows: number]>([2, 1]);

  private readonly tasks = inject(DeviceTasks);
  private readonly resources = pwmModeOf(inject(DEVICE));
  private readonly told = computed(() => this.records()[0]?.PWMMode ?? null);
  /** As just chosen, until the luminaire tells another one. */
  protected readonly mode = linkedSignal(() => this.told());
  protected readonly texts = computed(() =>
    ['PWM_STANDARD', 'PWM_PVM'].map((text) => `ENERGY_OPTIONS.${text}${this.size()[0] > 1 ? '' : '_SHORT'}`),
  );

  protected pwmModeChange(PWMMode: number): void {
    const before = this.mode();
    this.mode.set(PWMMode);
    this.resources
      .write(this.records()[0]!, { PWMMode })
      .pipe(tap({ error: () => this.mode.set(before) }), this.tasks.acting({ loading: 'DASHBOARD.SET_PWM_MODE' }))
      .subscribe();
  }
}

export const pwmModeTile: Tile<PwmPara> = { view: PwmModeTile, source: { group: 2, resources: pwmModeOf } };
