import { Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { DEVICE } from '@app/services/current-device';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { FeederPara } from './feeder-codes';

export const hasLightBarrier = (device: QuarvDevice): boolean =>
  supports(device, 'feeder', 'feederLightBarrierMinFirmware');

/** How full a feeder is, and whether that is well; beside it whether its light barrier sees food. */
@Component({
  selector: 'app-feeder-state',
  imports: [IonIcon, LocaleNumberPipe, TranslatePipe],
  template: `
    <div [class]="level().state">
      <span class="name">{{ 'FEEDING.FEEDER.FILL_LEVEL' | translate }}</span>
      <span class="figure">{{ (feeder().feederFillingLevel | localeNumber) || '---' }}</span>
      @if (level().sign; as sign) {
        <ion-icon [name]="sign" role="img" [attr.aria-label]="level().text! | translate" />
      }
    </div>
    @if (hasLightBarrier) {
      <div [class]="barrier().state">
        <span class="name">{{ 'FEEDING.FEEDER.STATE' | translate }}</span>
        @if (barrier().sign; as sign) {
          <ion-icon [name]="sign" role="img" [attr.aria-label]="barrier().text! | translate" />
        } @else {
          <span class="figure">---</span>
        }
      </div>
    }
  `,
  styleUrl: './feeder-state.css',
})
export class FeederState {
  readonly feeder = input.required<FeederPara>();
  protected readonly hasLightBarrier = hasLightBarrier(inject(DEVICE));

  protected readonly level = computed((): Sign => {
    const { IsAlarm, IsWarning } = this.feeder();
    if (IsAlarm) return { state: 'alarm', sign: 'alert-circle', text: 'FEEDING.FEEDER.ALARM' };
    if (IsWarning) return { state: 'warning', sign: 'warning', text: 'FEEDING.FEEDER.WARNING' };
    return IsAlarm === null ? {} : { state: 'good' };
  });
  protected readonly barrier = computed((): Sign => {
    const { IsIRBarrierAlarm } = this.feeder();
    if (IsIRBarrierAlarm === null) return {};
    return IsIRBarrierAlarm
      ? { state: 'alarm', sign: 'close-circle', text: 'FEEDING.FEEDER.EMPTY' }
      : { state: 'good', sign: 'checkmark-circle', text: 'FEEDING.FEEDER.NOT_EMPTY' };
  });
}

/** Nothing while it isn't known. */
interface Sign {
  readonly state?: 'good' | 'warning' | 'alarm';
  readonly sign?: string;
  readonly text?: string;
}
