import { booleanAttribute, Component, computed, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { type Choice, ChoiceRows, NumberRow, RowGroup, SelectRow, TimeRow } from '@app/forms';
import { Row } from '@app/forms/row';
import { AccordionListComponent } from '@app/widgets/accordion-list';
import type { CurrentPumpGroupParaSet } from './stream-group-model';
import { MODE_ICONS, WAVE_FORM_ICONS, WAVE_PATTERN_ICONS } from './stream-icons';

/** Choices whose texts stand under a key by their values. */
const pictured = (key: string, icons: readonly string[]): Choice<number>[] =>
  icons.map((icon, value) => ({ value, text: `${key}.${value}`, icon }));

const MODES = pictured('STREAM_GROUPS.MODES', MODE_ICONS);
const WAVE_FORMS = pictured('STREAM_GROUPS.WAVE_FORMS', WAVE_FORM_ICONS);
const WAVE_PATTERNS = pictured('STREAM_GROUPS.WAVE_PATTERNS', WAVE_PATTERN_ICONS);

/** A choice between pictures, of which only the chosen one is seen until people want another. */
@Component({
  selector: 'app-pictured-choice',
  imports: [AccordionListComponent, ChoiceRows, TranslatePipe],
  template: `
    @if (!state().hidden()) {
      <accordion-list
        [title]="label() | translate"
        [subtitle]="text() && (text() | translate)"
        [icon]="choices()[state().value()]?.icon ?? ''"
      >
        <app-choice-rows [label]="label()" [field]="field()" [choices]="choices()" />
      </accordion-list>
    }
  `,
})
export class PicturedChoice extends Row<number> {
  /** In the order of their values. */
  readonly choices = input.required<readonly Choice<number>[]>();
  protected readonly text = computed(() => this.choices()[this.state().value()]?.text ?? '');
}

/** How a group's pumps take turns, and the waves that they make: of its standard or of an interval. */
@Component({
  selector: 'app-interval-settings',
  imports: [NumberRow, PicturedChoice, RowGroup, SelectRow, TimeRow],
  template: `
    <app-row-group heading="STREAM_GROUPS.GROUPS.MODE">
      <app-pictured-choice label="STREAM_GROUPS.MODE" [field]="set().Mode" [choices]="modes()" />
      <app-time-row label="STREAM_GROUPS.MODE_MIN_DURATION" format="HH:mm:ss" [field]="set().MinDuration" />
      <app-time-row label="STREAM_GROUPS.MODE_MAX_DURATION" format="HH:mm:ss" [field]="set().MaxDuration" />
      <app-select-row label="STREAM_GROUPS.FLOW_SENSOR" [field]="set().FlowSensorIndex" [choices]="flowSensors()" />
    </app-row-group>
    <app-row-group heading="STREAM_GROUPS.GROUPS.WAVES">
      <app-pictured-choice label="STREAM_GROUPS.WAVE_FORM" [field]="set().WaveForm" [choices]="waveForms" />
      <app-number-row
        label="STREAM_GROUPS.WAVE_MIN_DURATION"
        unit="STREAM_GROUPS.WAVE_DURATION_UNIT"
        [field]="set().MinWaveDuration"
      />
      <app-number-row
        label="STREAM_GROUPS.WAVE_MAX_DURATION"
        unit="STREAM_GROUPS.WAVE_DURATION_UNIT"
        [field]="set().MaxWaveDuration"
      />
      <app-pictured-choice label="STREAM_GROUPS.WAVE_PATTERN" [field]="set().WavePattern" [choices]="wavePatterns" />
      <app-number-row label="STREAM_GROUPS.WAVE_REDUCTION" unit="%" [field]="set().RandomReduction" />
      <app-number-row label="STREAM_GROUPS.WAVE_INTENSITY" unit="%" [field]="set().WaveIntensity" />
    </app-row-group>
  `,
})
export class IntervalSettings {
  readonly set = input.required<FieldTree<CurrentPumpGroupParaSet>>();
  /** What people can choose from; without it there is no mode that needs one. */
  readonly flowSensors = input<readonly Choice<number>[]>([]);
  readonly wavePatternAndIntensitySupported = input(false, { transform: booleanAttribute });

  /** One that old firmware doesn't know, but holds, stays until people choose another. */
  protected readonly modes = computed(() => {
    if (this.wavePatternAndIntensitySupported()) return MODES;
    const [last, known] = [MODES.at(-1)!, MODES.slice(0, -1)];
    return this.set().Mode().value() === last.value ? [...known, { ...last, disabled: true }] : known;
  });
  protected readonly waveForms = WAVE_FORMS;
  protected readonly wavePatterns = WAVE_PATTERNS;
}
