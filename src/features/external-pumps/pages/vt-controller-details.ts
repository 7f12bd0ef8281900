import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import {
  AddRow,
  countedChoices,
  RowGroup,
  SelectRow,
  SettingsForm,
  timeText,
  ToggleRow,
  ValueRow,
  WritePermissionRequired,
} from '@app/forms';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { PageHeader } from '@app/widgets/page-header';
import { ExternalPumpEditor } from '../external-pump-editor';
import { DEFAULT_MODES, type VTControllerPump } from '../external-pump-model';
import { modeOf } from '../pump-modes';
import { keyOfDefault, pumpTexts } from '../pump-texts';

/** An external pump: what it does over the day, and when the controller does something. */
@Component({
  selector: 'app-vt-controller-details',
  imports: [
    AddRow,
    IonIcon,
    NgTemplateOutlet,
    PageHeader,
    RowGroup,
    SelectRow,
    SettingsForm,
    ToggleRow,
    TranslatePipe,
    ValueRow,
    WritePermissionRequired,
  ],
  providers: [ExternalPumpEditor],
  templateUrl: './vt-controller-details.html',
  styles: `
    .row ion-icon {
      margin-inline-start: var(--app-gap);
      color: var(--app-soft);
    }
    .removed {
      margin: var(--app-pad);
    }
  `,
})
export class VtControllerDetailsPage extends DetailsPage<VTControllerPump> {
  protected readonly editor = inject(ExternalPumpEditor);
  protected readonly texts = pumpTexts();
  private readonly times = inject(LocaleDateFormatPipe);

  protected readonly activities = countedChoices([0, 1, 2, 3]);
  protected readonly intervals = computed(() =>
    this.editor.copy().PumpIntervals.map((interval, i) => ({
      interval,
      name: `${i + 1}: ${this.time(interval.Start)} – ${this.time(interval.End)}`,
      mode: this.texts.mode(modeOf(interval.ModeAndData)),
      runs: this.editor.running() === i,
      edit: () => this.editor.editInterval(interval),
    })),
  );
  /** Those that the pump controller knows. */
  protected readonly defaultModes = computed(() =>
    DEFAULT_MODES.flatMap((mode) => {
      const words = this.editor.copy()[mode.field];
      if (!words) return [];
      return {
        name: keyOfDefault(mode),
        mode: this.texts.mode(modeOf(words)),
        runs: this.editor.running() === mode.number,
        edit: () => this.editor.editMode(mode),
      };
    }),
  );

  private time(minutes: number): string {
    return this.times.transform(timeText(minutes), 'LT');
  }
}
