import { Component, computed, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import {
  DateRow,
  NumberRow,
  RowGroup,
  SegmentRow,
  SettingsForm,
  SliderRow,
  TimeRow,
  ToggleRow,
  WeekdaysRow,
} from '@app/forms';
import { PageHeader } from '@app/widgets/page-header';
import { ProgressBarComponent } from '@app/widgets/progress-bar';
import { UNITS } from '../units';
import { MoonPhaseWidget } from './moon-phase';
import { MOON_PHASE_MODE_ADVANCED, MOON_PHASE_MODE_BASIC, type SimulationPara } from './simulation-codes';
import { SimulationEditor } from './simulation-editor';

/** The clouds, the moon and the rain that a device imitates. */
@Component({
  selector: 'app-simulation',
  imports: [
    DateRow,
    IonIcon,
    MoonPhaseWidget,
    NumberRow,
    PageHeader,
    ProgressBarComponent,
    RowGroup,
    SegmentRow,
    SettingsForm,
    SliderRow,
    TimeRow,
    ToggleRow,
    TranslatePipe,
    WeekdaysRow,
  ],
  providers: [SimulationEditor],
  templateUrl: './simulation.html',
  styleUrl: './simulation.css',
})
export class SimulationPage extends DetailsPage<SimulationPara> {
  protected readonly editor = inject(SimulationEditor);
  protected readonly form = this.editor.form;
  protected readonly units = UNITS;
  protected readonly moonModes = [
    { value: MOON_PHASE_MODE_BASIC, text: 'SIMULATION.MOON_PHASE_BASIC' },
    { value: MOON_PHASE_MODE_ADVANCED, text: 'SIMULATION.MOON_PHASE_ADVANCED' },
  ];
  /** What the mode does, where there is a choice. */
  protected readonly modeText = computed(() => {
    const { moonPhaseMode } = this.editor.copy();
    if (moonPhaseMode === null) return '';
    return moonPhaseMode === MOON_PHASE_MODE_ADVANCED
      ? 'SIMULATION.MOON_PHASE_ADVANCED_DESC'
      : 'SIMULATION.MOON_PHASE_BASIC_DESC';
  });
  protected readonly phase = computed(() => {
    const { moonPhaseActPhase, moonPhaseActBrightness } = this.editor.copy();
    return moonPhaseActPhase ?? moonPhaseActBrightness;
  });
}
