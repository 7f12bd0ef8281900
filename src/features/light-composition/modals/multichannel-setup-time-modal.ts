import { Component, computed, effect, inject, input, linkedSignal, untracked } from '@angular/core';
import { applyEach, form, required, schema } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { TranslatePipe } from '@ngx-translate/core';
import { Held } from '@app/feature/held';
import {
  limitsOf,
  minutesOf,
  RowGroup,
  SliderRow,
  timeText,
  TimeRow,
  within,
  WritePermissionRequired,
} from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { DEVICE } from '@app/services/current-device';
import { EntryFrame } from '@app/widgets/entry-frame';
import { SpectrumChart } from '@app/widgets/spectrum-chart';
import { isLuminaire } from '@core/model/family';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { manualIllumination } from '@features/illumination/illumination.provider';
import type { GroupPoint } from '../group-day';
import { mixOf, withShiftedColour } from '../group-light';
import type { GroupChannel } from '../multichannel-setup-tabs.provider';

/** On either side of the slider that makes the light redder or bluer, which shows a hundred steps there. */
const SHIFTS = { min: -700, max: 700, step: 7 };

interface PointEdit {
  time: string;
  shift: number | null;
  levels: readonly (number | null)[];
}

/** Mixes the light of a group at a time of its day. Ends with what takes the place of that point: nothing for a deleted one. */
@Component({
  selector: 'app-multichannel-setup-time-modal',
  imports: [
    EntryFrame,
    Held,
    IonButton,
    IonItem,
    IonToggle,
    RowGroup,
    SliderRow,
    SpectrumChart,
    TimeRow,
    TranslatePipe,
    WritePermissionRequired,
  ],
  templateUrl: './multichannel-setup-time-modal.html',
  styles: `
    /* Stays in sight while the sliders below it are moved. */
    .mix {
      position: sticky;
      z-index: 2;
      top: 0;
      padding-block: var(--app-gap);
      background: var(--app-ground);
    }
    app-spectrum-chart {
      height: clamp(110px, 22vh, 180px);
    }
    app-row-group + app-row-group {
      margin-top: var(--app-gap);
    }
  `,
})
export class MultichannelSetupTimeModal {
  declare readonly result?: readonly GroupPoint[];
  readonly isNew = input(true);
  /** Of a new one what is proposed. */
  readonly point = input<GroupPoint>({ time: 0, levels: [] });
  readonly channels = input<readonly GroupChannel[]>([]);

  protected readonly modals = inject(Modals);
  private readonly alerts = inject(Alerts);
  private readonly device = inject(DEVICE);

  /** Luminaires are set in tenths. */
  private readonly isFine = isLuminaire(this.device);
  protected readonly percent = { text: '%', ...(this.isFine && { decimals: 1 }) };
  protected readonly parts = { text: '', factor: 1 / SHIFTS.step, decimals: 0 };

  private readonly edit = linkedSignal<PointEdit>(() => {
    const { time, levels } = this.point();
    return { time: timeText(time), shift: 0, levels };
  });
  protected readonly form = form(
    this.edit,
    schema((row) => {
      const limits = limitsOf(getValidationParas(this.device).illumination, 'brightness');
      required(row.time);
      within(row.shift, () => SHIFTS);
      applyEach(row.levels, (level) => within(level, () => ({ ...limits, step: this.isFine ? 0.1 : 1 })));
    }),
  );

  /** Where the light of all channels is known. */
  private readonly lamps = computed(() => {
    const lamps = this.channels().flatMap(({ lamp }) => lamp ?? []);
    return lamps.length && lamps.length === this.channels().length ? lamps : undefined;
  });
  protected readonly mix = computed(() => this.lamps() && mixOf(this.lamps()!, this.edit().levels));

  constructor() {
    // The colour is moved from where a hand has set the channels last, so that its middle brings that back.
    let start: PointEdit['levels'] = [];
    let own: PointEdit['levels'] | undefined;
    let shown = 0;
    effect(() => {
      const { levels, shift } = this.edit();
      untracked(() => {
        if (levels !== own) {
          start = own = levels;
          shown = 0;
          if (shift) this.edit.update((edit) => ({ ...edit, shift: 0 }));
        } else if (shift !== shown && this.lamps()) {
          shown = shift ?? 0;
          own = shown ? withShiftedColour(this.lamps()!, start, shown) : start;
          this.edit.update((edit) => ({ ...edit, levels: own! }));
        }
      });
    });
  }

  protected readonly test = () =>
    manualIllumination(this.device, () =>
      this.channels().map(({ resourceIndex: index }, i) => ({ index, brightness: this.edit().levels[i] ?? 0 })),
    );

  protected async setPercentOfAllChannels(): Promise<void> {
    const text = 'MULTICHANNEL_SETUP.VIEW_DETAILS.PROMPT_ADJUST_ALL.MESSAGE';
    const percent = await this.alerts.askNumber({ text, min: 0, max: 100 });
    if (percent !== undefined) this.form.levels().controlValue.set(this.channels().map(() => percent));
  }

  protected edited(): GroupPoint {
    const { time, levels } = this.edit();
    return { time: minutesOf(time), levels: levels.map((level) => level ?? 0) };
  }
}
