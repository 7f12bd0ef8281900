import { Component, computed, input, numberAttribute } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { GaugeComponent } from '@app/widgets/gauge';
import { type IlluminationChannelPara, isDimmed } from './illumination-model';

/** How bright a channel is now; of one that is only switched, whether it is on. */
@Component({
  selector: 'app-illumination-gauge',
  imports: [GaugeComponent, TranslatePipe],
  template: `
    <arc-gauge
      type="semi"
      numberFormat="1.0-0"
      [size]="size()"
      [label]="label()"
      [topic]="'ILLUMINATION.VIEW_DETAILS.BRIGHTNESS' | translate"
      [value]="channel().actBrightness ?? 0"
      [displayValue]="word() ? (word() | translate) : (channel().actBrightness ?? '---')"
      [append]="isDimmed() ? '%' : ''"
      [animate]="false"
    />
  `,
})
export class IlluminationGauge {
  readonly channel = input.required<IlluminationChannelPara>();
  readonly size = input(125, { transform: numberAttribute });
  readonly label = input('');

  protected readonly isDimmed = computed(() => isDimmed(this.channel()));
  protected readonly word = computed(() => {
    const { actBrightness } = this.channel();
    if (this.isDimmed() || actBrightness === null) return '';
    return actBrightness > 0 ? 'SHARED.SWITCH_STATE.ON' : 'SHARED.SWITCH_STATE.OFF';
  });
}
