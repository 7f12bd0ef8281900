import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { DeviceTasks } from '@app/feature/device-tasks';
import { readBeside } from '@app/feature/read-beside';
import { limitsOf, NumberRow, RowGroup, SelectRow, SettingsForm, TextRow, WritePermissionRequired } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { DEVICE } from '@app/services/current-device';
import { supports } from '@core/model/limits/supports';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { timersOf } from '@features/timers/timer.provider';
import { FeedButton } from '../feed-button';
import { FeederEditor, type FeederRow } from '../feeder-editor';
import { FeederState } from '../feeder-state';
import { FeedpauseEditor } from '../feedpause-editor';
import { numberedChoices } from '../numbered-choices';
import { FeederNumberingModal } from '../pages';

/** The automatic feeders of a controller, with buttons to feed and to tell that one was refilled. */
@Component({
  selector: 'app-feeder',
  imports: [
    FeedButton,
    FeederState,
    IonButton,
    NumberRow,
    RowGroup,
    SelectRow,
    SettingsForm,
    TextRow,
    TranslatePipe,
    WritePermissionRequired,
  ],
  templateUrl: './feeder.html',
  styleUrl: './feeder.css',
})
export class FeederPage {
  private readonly device = inject(DEVICE);
  private readonly alerts = inject(Alerts);
  private readonly modals = inject(Modals);
  private readonly tasks = inject(DeviceTasks);
  private readonly timers = readBeside(timersOf(this.device).installed(), []);
  protected readonly editor = inject(FeederEditor);
  /** Its "Save" is that of both tabs. */
  protected readonly saving = inject(FeedpauseEditor);
  protected readonly hasLightBarrier = supports(this.device, 'feeder', 'feederLightBarrierMinFirmware');
  protected readonly hasNumbers = supports(this.device, 'feeder', 'feederNumberingMinFirmware');
  protected readonly timerChoices = computed(() => numberedChoices('FEEDING.TIMER_EMPTY', this.timers()));

  constructor() {
    this.editor.readPage('known');
  }

  protected async refillFeeder(feeder: FeederRow): Promise<void> {
    const limits = limitsOf(getValidationParas(this.device).feeder, 'capacity');
    const value = feeder.copy().feederCapacity ?? undefined;
    const amount = await this.alerts.askNumber({ ...limits, text: 'FEEDING.FEEDER.PROMPT_REFILL.MESSAGE', value });
    if (amount === undefined) return;
    const refilled = this.editor.refillFeeder(feeder, Math.trunc(amount));
    refilled.pipe(this.tasks.acting({ loading: 'FEEDING.FEEDER.PROMPT_REFILL.LOADING' })).subscribe();
  }

  protected configFeeder(): void {
    void this.modals.open(FeederNumberingModal);
  }
}
