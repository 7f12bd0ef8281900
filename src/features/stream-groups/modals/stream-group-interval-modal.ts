/*
 * Edits a copy of one interval, or of the standard, and closes with the edited set or the word
 * 'deleted'. The input feeds a writable signal, the form works on that signal, and edited() reads
 * the result from it. ActivationDetails has two meanings: an index for a timer or switch channel,
 * and a word of bits for activities. The form therefore holds the activities as a list beside the
 * set, and they are packed again only at the end.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { apply, form, required, schema, validate } from '@angular/forms/signals';
import { TranslateService } from '@ngx-translate/core';
import type { Resource } from '@app/feature/bound-rows';
import { readBeside } from '@app/feature/read-beside';
import { type Choice, countedChoices, deviceText, RowGroup, SelectRow, shownIf, TextRow, TimeRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { EntryFrame } from '@app/widgets/entry-frame';
import { bitsOf, wordOf } from '@core/model/bits';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { flowSensorsOf } from '@features/flow-sensors/flow-sensor.provider';
import { switchChannelsOf } from '@features/switches/switch.provider';
import { timersOf } from '@features/timers/timer.provider';
import { map, type Observable } from 'rxjs';
import { IntervalSettings } from '../interval-settings';
import { PresetSelection } from '../preset-selection';
import { setRules } from '../set-rules';
import { ActivationMode, clockText, type CurrentPumpGroupParaSet, EMPTY_SET } from '../stream-group-model';

const NOON = clockText(12 * 3600);
/**
 * Start and end are equal, so a new interval takes no time until people change it; the day chart
 * draws it as a line from minute 720 to 721.
 */
const NEW_INTERVAL = { ...EMPTY_SET, Start: NOON, End: NOON };
/** The place for it in the device has two bits. */
const MOST_FLOW_SENSORS = 4;

/** What can let an interval run, in the order of its bits: four of each of the first three, and one of the others. */
const ACTIVITIES = ['MAINTENANCE', 'FEEDPAUSE', 'WATERCHANGE'].flatMap((name) =>
  [1, 2, 3, 4].map((number) => ({ name, number: ` ${number}` })),
);
/**
 * They follow the twelve numbered ones, so they get the values 12 and 13. The order in both lists
 * fixes the bits and mustn't change.
 */
const SINGLE_ACTIVITIES = ['THUNDERSTORM', 'POWERCUT'].map((name) => ({ name, number: '' }));

/** Adds an interval to a stream group, or edits or deletes one; also edits the standard, which has no times. */
@Component({
  selector: 'app-stream-group-interval-modal',
  imports: [EntryFrame, IntervalSettings, PresetSelection, RowGroup, SelectRow, TextRow, TimeRow],
  template: `
    <app-entry-frame
      texts="STREAM_GROUPS.MODAL_INTERVAL"
      [isNew]="isNew()"
      [needed]="isStandard()"
      [ready]="form().valid() && (form().dirty() || isCopy())"
      (done)="modals.close(edited())"
      (deleted)="modals.close('deleted')"
    >
      <div class="page">
        <app-row-group>
          <app-text-row label="SHARED.DESCRIPTION" [field]="form.set.description" />
        </app-row-group>
        <app-row-group heading="STREAM_GROUPS.GROUPS.ACTIVATION">
          <app-select-row
            label="STREAM_GROUPS.ACTIVATION.MODE"
            [field]="form.set.ActivationMode"
            [choices]="activationModes"
          />
          <app-time-row label="STREAM_GROUPS.ACTIVATION.START" [field]="form.set.Start" />
          <app-time-row label="STREAM_GROUPS.ACTIVATION.END" [field]="form.set.End" />
          <app-select-row
            label="STREAM_GROUPS.ACTIVATION.INDEX"
            [field]="form.set.ActivationDetails"
            [choices]="indexes()"
          />
          <app-select-row
            multiple
            label="STREAM_GROUPS.ACTIVATION.ACTIVITIES_DESC"
            [field]="form.activities"
            [choices]="activities"
          />
        </app-row-group>
        <app-interval-settings wavePatternAndIntensitySupported [set]="form.set" [flowSensors]="flowSensors()" />
        <app-preset-selection
          wavePatternAndIntensitySupported
          [set]="form.set"
          [mostLetters]="limits.descriptionMaxLength"
        />
      </div>
    </app-entry-frame>
  `,
})
export class StreamGroupIntervalModal {
  /**
   * Only a type: declare creates no field on the instance.
   */
  declare readonly result?: CurrentPumpGroupParaSet | 'deleted';
  /** None for one that begins empty. */
  readonly interval = input<CurrentPumpGroupParaSet>();
  readonly isNew = input(true);
  /**
   * Takes away the choice of activation and, through by(), all the fields that depend on it.
   */
  readonly isStandard = input(false);
  /** The device has a place for its name. */
  readonly isNamed = input(true);

  protected readonly modals = inject(Modals);
  private readonly device = inject(DEVICE);
  private readonly translate = inject(TranslateService);
  protected readonly limits = getValidationParas(this.device).streamGroups;

  /** It can be added as it is. */
  protected readonly isCopy = computed(() => this.isNew() && !!this.interval());

  /**
   * These numbers are both the values of ActivationMode and the ends of the text keys.
   */
  protected readonly activationModes = [0, 1, 2, 3].map((value) => ({
    value,
    text: `STREAM_GROUPS.ACTIVATION.MODES.${value}`,
  }));
  /**
   * The place in the joined list is the value: the second feed pause has 5. The text is translated
   * here, once, because a number is added to it.
   */
  protected readonly activities: readonly Choice<number>[] = [...ACTIVITIES, ...SINGLE_ACTIVITIES].map(
    ({ name, number }, value) => ({
      value,
      text: this.translate.instant(`STREAM_GROUPS.ACTIVATION.ACTIVITIES.${name}`) + number,
    }),
  );
  private readonly timers = this.choicesOf(timersOf(this.device));
  private readonly switchChannels = this.choicesOf(switchChannelsOf(this.device));
  private readonly allFlowSensors = this.choicesOf(flowSensorsOf(this.device));
  /**
   * Two bits hold 0 to 3, so a fifth sensor couldn't be stored.
   */
  protected readonly flowSensors = computed(() => this.allFlowSensors().slice(0, MOST_FLOW_SENSORS));
  /**
   * Any mode but the timer gets the switch channels; that does no harm for the others, as the row
   * is shown only for these two. The form is declared further down, which works because a computed
   * runs only when it is read.
   */
  protected readonly indexes = computed(() =>
    this.form.set.ActivationMode().value() === ActivationMode.Timer ? this.timers() : this.switchChannels(),
  );

  /**
   * Can be written like a signal, but starts again from the input when another interval comes in,
   * dropping what was edited.
   */
  private readonly edit = linkedSignal(() => {
    const set = this.interval() ?? NEW_INTERVAL;
    // The bits are taken apart whatever the mode is, so for a timer the list merely mirrors its
    // index. It counts only once the mode is Activities.
    return { set, activities: bitsOf(set.ActivationDetails) as readonly number[] };
  });
  protected readonly form = form(
    this.edit,
    schema((edit) => {
      const { set } = edit;
      apply(set, setRules(this.limits, true));
      deviceText(set.description, () => this.limits.descriptionMaxLength);
      shownIf(set, () => this.isNamed(), [set.description]);
      required(set.Start);
      required(set.End);
      // What another way to activate it has left here may be none of these.
      validate(set.ActivationDetails, ({ value }) =>
        this.indexes().some((choice) => choice.value === value()) ? undefined : { kind: 'choice' },
      );

      // Makes a test from a list of modes: by(Timer, SwitchChannel) is true for a set with either
      // of them, but never for the standard.
      const by =
        (...modes: ActivationMode[]) =>
        (set: CurrentPumpGroupParaSet) =>
          !this.isStandard() && modes.includes(set.ActivationMode);
      shownIf(set, () => !this.isStandard(), [set.ActivationMode]);
      shownIf(set, by(ActivationMode.StartEndTime), [set.Start, set.End]);
      shownIf(set, by(ActivationMode.Timer, ActivationMode.SwitchChannel), [set.ActivationDetails]);
      // The activities lie beside the set and not in it, so this rule starts from the whole edit
      // and passes its set on.
      shownIf(edit, ({ set }) => by(ActivationMode.Activities)(set), [edit.activities]);
    }),
  );

  protected edited(): CurrentPumpGroupParaSet {
    const { set, activities } = this.edit();
    // The form writes into the edit signal, so this holds the latest input. Ticking the values 4
    // and 12 sets these two bits; in the other modes the index stays as it is. The spread leaves
    // the set in the signal unchanged.
    return set.ActivationMode === ActivationMode.Activities ? { ...set, ActivationDetails: wordOf(activities) } : set;
  }

  private choicesOf(resources: { installed(): Observable<readonly Resource[]> }) {
    // Only the indexes are needed, since the choices are numbered and not named. An empty list
    // matches no ActivationDetails, so the rule on that field then reports an error.
    const choices = map((all: readonly Resource[]) => countedChoices(all.map(({ resourceIndex }) => resourceIndex)));
    return readBeside(resources.installed().pipe(choices), []);
  }
}
