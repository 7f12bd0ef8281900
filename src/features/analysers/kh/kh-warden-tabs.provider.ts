import { computed, DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { delay, switchMap } from 'rxjs';
import type { Unit } from '@app/forms';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import { Family } from '@core/model/family';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { type AnalyserAction, AnalyserTabsProvider } from '../analyser-tabs.provider';
import {
  getDigitsCountAndUnitForControlMode,
  KHW_CONTROLMODE,
  KHW_STARTACTION,
  type KhWardenPagePara,
  newChannels,
  steersPumps,
} from './kh-warden-model';
import { controlRules, settingsRules } from './kh-warden-rules';
import { khWardensOf } from './kh-warden.provider';

const TRANSFER: AnalyserAction = {
  text: 'WARDEN.KH_WARDEN.CONFIRM_TRANSFER_SETTINGS.TITLE',
  question: 'WARDEN.KH_WARDEN.CONFIRM_TRANSFER_SETTINGS.MESSAGE',
  start: KHW_STARTACTION.TRANSFERCONTROLSETTINGSTODOSINGPUMPS,
};
/** What changes with it. */
const CONTROL = ['controlMode', 'controlChannels', 'adjustments'] as const satisfies (keyof KhWardenPagePara)[];
/** The device needs a moment to move them. */
const TRANSFER_TIME = 450;

/** The analyser that the settings tab and the control tab edit. */
@Injectable()
export class KhWardenTabsProvider extends AnalyserTabsProvider<KhWardenPagePara> {
  private readonly left = inject(DestroyRef);
  protected readonly command = DEVICE_DEFS.SF_KHWSTARTACTION;
  protected readonly actsWith = ['pumpChannelReagent', 'pumpChannelWaste', 'probeVolume', 'correctionFactor'] as const;
  readonly settings = this.formFor(settingsRules(this.device, this.copy));
  readonly control = this.formFor(controlRules(this.device, this.copy));

  /** From then on the pumps themselves know how they follow the analyser. */
  readonly pumpsSince = getValidationParas(this.device).khWarden.adaptiveAndAddOnModeMaxFirmware;
  readonly maySteerPumps = (this.device.firmwareVersion ?? 0) < this.pumpsSince;
  /** A Zuzud3 never knew it otherwise. */
  readonly mayTransfer = !this.maySteerPumps && this.device.family !== Family.Zuzud3;

  /** Of the channels. With 0 decimals their rows would round a half mL up, in place of refusing it. */
  readonly unit = computed((): Unit => {
    const { text, decimals } = getDigitsCountAndUnitForControlMode(this.copy().controlMode);
    return decimals ? { text, decimals } : { text };
  });

  /** What the analyser changes now. In a mode that it doesn't have yet, nobody knows. */
  readonly adjustments = computed(() => {
    const { adjustments, controlMode: mode } = this.stored;
    const scale = 10 ** getDigitsCountAndUnitForControlMode(mode).decimals;
    const isPresent = mode === this.copy().controlMode;
    return adjustments.map((raw) => (raw === null || !isPresent ? null : raw / scale));
  });

  constructor() {
    super(khWardensOf);
  }

  /** Values of another mode mean something else. With the mode that the device has, its channels come back. */
  readonly changeControlMode = (mode: KHW_CONTROLMODE): Promise<boolean> => {
    const { controlMode, controlChannels } = this.stored;
    this.control.controlChannels().controlValue.set(mode === controlMode ? controlChannels : newChannels());
    return Promise.resolve(true);
  };

  readonly canTransfer = computed(() => this.mayTransfer && steersPumps(this.copy().controlMode));

  /** Afterwards the analyser steers nothing. */
  transferSettings(): void {
    this.act(TRANSFER)
      .pipe(
        delay(TRANSFER_TIME),
        switchMap(() => this.resources.read({ resourceIndex: 0 }, CONTROL, 'now').pipe(this.actions.reading())),
        takeUntilDestroyed(this.left),
      )
      .subscribe((analyser) => this.takeControl(analyser));
  }

  /** Edits of these are over; all others stay. */
  private takeControl({ controlMode, controlChannels, adjustments }: KhWardenPagePara): void {
    const { controlMode: mode, controlChannels: channels } = this.stored;
    this.copy.update((copy) => ({ ...copy, controlMode: mode, controlChannels: channels }));
    this.merge({ controlMode, controlChannels, adjustments });
    this.control.controlMode().reset();
    this.control.controlChannels().reset();
  }
}
