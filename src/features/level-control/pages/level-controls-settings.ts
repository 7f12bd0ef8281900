import { Component, computed, inject, type Signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { Resource } from '@app/feature/bound-rows';
import { DetailsPage } from '@app/feature/details-page';
import type { Resources } from '@app/feature/device-resources';
import { readBeside } from '@app/feature/read-beside';
import {
  type Choice,
  countedChoices,
  ReadingRow,
  RowGroup,
  SelectRow,
  SettingsForm,
  TextRow,
  TimeRow,
  ToggleRow,
  ValueRow,
} from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { isDosingPump } from '@core/model/family';
import { timersOf } from '@features/timers/timer.provider';
import { LevelCommands } from '../level-commands';
import { LevelControlEditor } from '../level-control-editor';
import { LevelMarks } from '../level-marks';
import { LEVELOPMODE as MODE, type LevelControlPara, modeText, waterChangeText } from '../level-model';
import { levelInputsOf } from '../level.provider';

/** In the order in which they are offered. */
const MODES = [
  MODE.DISABLED,
  MODE.ATO,
  MODE.LEAKAGE,
  MODE.RETURNPUMP,
  MODE.MINMAX,
  MODE.WATEREXCHANGE,
  MODE.WATEREXCHANGE_ATO,
  MODE.ATO_2SENSORS,
];
const NOT_ON_PUMPS = [MODE.LEAKAGE, MODE.RETURNPUMP];

/** One level control: what it does now, and its settings. */
@Component({
  selector: 'app-level-controls-settings',
  imports: [
    IonIcon,
    LevelCommands,
    LevelMarks,
    PageHeader,
    ReadingRow,
    RowGroup,
    SelectRow,
    SettingsForm,
    TextRow,
    TimeRow,
    ToggleRow,
    TranslatePipe,
    ValueRow,
  ],
  providers: [LevelControlEditor],
  templateUrl: './level-controls-settings.html',
  styles: `
    ion-icon {
      color: var(--app-alarm);
      font-size: 1.5rem;
    }
  `,
})
export class LevelControlsSettingsPage extends DetailsPage<LevelControlPara> {
  private readonly device = inject(DEVICE);
  private readonly translate = inject(TranslateService);
  protected readonly editor = inject(LevelControlEditor);
  protected readonly form = this.editor.form;
  protected readonly timers = this.numbersOf(timersOf(this.device));
  protected readonly inputs = this.numbersOf(levelInputsOf(this.device));
  protected readonly modes = MODES.filter((mode) => !isDosingPump(this.device) || !NOT_ON_PUMPS.includes(mode)).map(
    (value) => ({ value, text: modeText(value) }),
  );

  /** What the device does by its own settings, whatever is being edited. */
  protected readonly control = computed(() => this.editor.stored);
  protected readonly waterChangeText = waterChangeText;

  protected onOff(isOn: boolean | null): string | null {
    return isOn === null ? null : this.translate.instant(`SHARED.SWITCH_STATE.${isOn ? 'ON' : 'OFF'}`);
  }

  private numbersOf<R extends Resource>(resources: Resources<R>): Signal<readonly Choice<number>[]> {
    const installed = readBeside(resources.installed(), []);
    return computed(() => countedChoices(installed().map(({ resourceIndex }) => resourceIndex)));
  }
}
