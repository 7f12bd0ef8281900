import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import type { SegmentCustomEvent } from '@ionic/angular';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonSegment } from '@ionic/angular/ion-segment';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { DEVICE } from '@app/services/current-device';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { OverlaysProvider } from '@app/services/overlays';
import { type Choice, manualModeOf } from './manual-mode';
import { knowsSockets } from './switch-codes';
import type { SwitchchannelPara } from './switch-model';

/** A switch channel in the list or on the board: what it does, and in manual mode the means to change that. */
@Component({
  selector: 'app-switch-row',
  imports: [IonIcon, IonSegment, IonSegmentButton, LocaleNumberPipe, TranslatePipe],
  templateUrl: './switch-row.html',
  styleUrl: './switch-row.css',
})
export class SwitchRow {
  readonly channel = input.required<SwitchchannelPara>();
  /** Shows that a tap opens the channel's own page. */
  readonly chevron = input(false, { transform: booleanAttribute });
  readonly disabled = input(false);
  readonly details = output();

  private readonly device = inject(DEVICE);
  private readonly overlays = inject(OverlaysProvider);
  private readonly translate = inject(TranslateService);
  protected readonly mode = manualModeOf(this.device);
  protected readonly isSocketKnown = knowsSockets(this.device);
  /** The control takes no choice yet; a tap meant for it must not open the channel's page instead, which ends the mode. */
  protected readonly isStarting = computed(() => this.mode.enabled() && !this.mode.switchesActivated());
  protected readonly state = computed(() => this.mode.getSwitchState(this.channel()));
  /** Null while that isn't known. A choice holds from the tap on; what follows its function is asked. */
  protected readonly isRunning = computed(() => {
    const state = this.state();
    return state === 'auto' || state === undefined ? this.channel().on : state === 'on';
  });
  protected readonly running = computed(() => {
    const isRunning = this.isRunning();
    return isRunning === null ? '---' : `SHARED.SWITCH_STATE.${isRunning ? 'ON' : 'OFF'}`;
  });

  protected choose({ detail, target }: SegmentCustomEvent): void {
    this.mode.setSwitchState(this.channel().resourceIndex, detail.value as Choice).subscribe({
      error: () => this.overlays.errorToast(this.translate.instant('SWITCHES.NOT_SWITCHED')),
    });
    // The control has moved by itself; a choice that was not taken moves it back.
    target.value = this.state();
  }
}
