import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CountdownRow } from '@app/feature/countdown-row';
import { readBeside } from '@app/feature/read-beside';
import { NumberRow, RowGroup, SelectRow, SettingsForm, TextRow, ToggleRow } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { knowsFeeders } from '@core/model/device-abilities';
import { EMPTY } from 'rxjs';
import { timersOf } from '@features/timers/timer.provider';
import { FeedpauseEditor } from '../feedpause-editor';
import { runningPausesOf } from '../feedpause.provider';
import { feedersOf } from '../feeder.provider';
import { numberedChoices } from '../numbered-choices';

/** The feed pauses of a controller, with what begins them, and a button that does. */
@Component({
  selector: 'app-feedpause',
  imports: [CountdownRow, NumberRow, RowGroup, SelectRow, SettingsForm, TextRow, ToggleRow, TranslatePipe],
  templateUrl: './feedpause.html',
  styles: ':host { display: contents; }',
})
export class FeedpausePage {
  private readonly device = inject(DEVICE);
  private readonly timers = readBeside(timersOf(this.device).installed(), []);
  private readonly feeders = readBeside(knowsFeeders(this.device) ? feedersOf(this.device).installed() : EMPTY, []);
  protected readonly editor = inject(FeedpauseEditor);
  protected readonly running = runningPausesOf(this.device);
  protected readonly timerChoices = computed(() => numberedChoices('FEEDING.TIMER_EMPTY', this.timers()));
  protected readonly feederChoices = computed(() => numberedChoices('FEEDING.FEEDPAUSE.FEEDER_EMPTY', this.feeders()));

  constructor() {
    this.editor.readPage('known');
  }
}
