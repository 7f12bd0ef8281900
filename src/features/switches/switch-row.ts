import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import type { SegmentCustomEvent } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { StateRow } from '@app/feature/state-row';
import { DEVICE } from '@app/services/current-device';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { OverlaysProvider } from '@app/services/overlays';
import type { Choice } from './by-hand';
import { manualModeOf } from './manual-mode';
import { knowsSockets } from './switch-codes';
import type { SwitchchannelPara } from './switch-model';

/** A switch channel in the list or on the board. */
@Component({
  selector: 'app-switch-row',
  imports: [LocaleNumberPipe, StateRow, TranslatePipe],
  templateUrl: './switch-row.html',
  styles: ':host { display: block; }',
})
export class SwitchRow {
  readonly channel = input.required<SwitchchannelPara>();
  readonly chevron = input(false, { transform: booleanAttribute });
  readonly disabled = input(false);
  readonly details = output();

  private readonly device = inject(DEVICE);
  private readonly overlays = inject(OverlaysProvider);
  private readonly translate = inject(TranslateService);
  protected readonly mode = manualModeOf(this.device);
  protected readonly isSocketKnown = knowsSockets(this.device);
  protected readonly state = computed(() => this.mode.getSwitchState(this.channel()));
  /** Null while that isn't known. A choice holds from the tap on; what follows its function is asked. */
  protected readonly isRunning = computed(() => {
    const state = this.state();
    return state === 'auto' || state === undefined ? this.channel().on : state === 'on';
  });

  protected choose({ detail, target }: SegmentCustomEvent): void {
    this.mode.setSwitchState(this.channel().resourceIndex, detail.value as Choice).subscribe({
      error: () => this.overlays.errorToast(this.translate.instant('SWITCHES.NOT_SWITCHED')),
    });
    // The control has moved by itself; a choice that was not taken moves it back.
    target.value = this.state();
  }
}
