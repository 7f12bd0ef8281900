import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { CountdownRow } from '@app/feature/countdown-row';
import { type Choice, NumberRow, RowGroup, SelectRow, SettingsForm, TextRow, ToggleRow } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { timersOf } from '@features/timers/timer.provider';
import { supportsFeeders } from '../feedpause-codes';
import { FeedpauseEditor } from '../feedpause-editor';
import { getFeeders, runningPausesOf } from '../feedpause.provider';

/** The feed pauses of a controller, with what begins them, and a button that does. */
@Component({
  selector: 'app-feedpause',
  imports: [CountdownRow, NumberRow, PageHeader, RowGroup, SelectRow, SettingsForm, TextRow, ToggleRow, TranslatePipe],
  providers: [FeedpauseEditor],
  templateUrl: './feedpause.html',
})
export class FeedpausePage {
  private readonly device = inject(DEVICE);
  private readonly timers = toSignal(timersOf(this.device).installed(), { initialValue: [] });
  private readonly feeders = toSignal(getFeeders(this.device), { initialValue: [] });
  protected readonly title = supportsFeeders(this.device) ? 'FEEDING.TITLE' : 'FEEDING.FEEDPAUSE.TITLE';
  protected readonly editor = inject(FeedpauseEditor);
  protected readonly running = runningPausesOf(this.device);
  protected readonly timerChoices = computed(() =>
    choices(
      'FEEDING.TIMER_EMPTY',
      this.timers().map(({ resourceIndex }) => resourceIndex),
    ),
  );
  protected readonly feederChoices = computed(() => choices('FEEDING.FEEDPAUSE.FEEDER_EMPTY', this.feeders()));

  constructor() {
    this.editor.ReadPage('known');
  }
}

/** People count from 1. */
const choices = (none: string, indexes: readonly number[]): Choice<number>[] => [
  { value: -1, text: none },
  ...indexes.map((index) => ({ value: index, text: `${index + 1}` })),
];
