/*
 * Leads through the slides from the type of lamp to a light test and ends with a `NewLamp`. The
 * answers are kept in `choice` and `lampModelMix`; from them `lamp`, then `sources` and then
 * `project` are derived, so a changed answer carries through to the end. The device is read at the
 * start and written when the channels slide is left, since the test needs the channels connected.
 * From then on closing goes through `cancel`, which can roll the writes back.
 */
import {
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { EMPTY, finalize, firstValueFrom, map, type Observable, of, switchMap } from 'rxjs';
import { DeviceTasks } from '@app/feature/device-tasks';
import { readBeside } from '@app/feature/read-beside';
import { ChoiceRows, RowGroup, SegmentRow, SelectRow, ToggleRow, WritePermissionRequired } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { stayOpen } from '@app/navigation/open-modal';
import { Alerts } from '@app/services/alerts';
import { DEVICE } from '@app/services/current-device';
import { MarkupText } from '@app/widgets/markup-text';
import { SlideDirection, SlidesProvider } from '@app/wizard/slides.provider';
import { Slide, WizardFrame } from '@app/wizard/wizard-frame';
import { Family } from '@core/model/family';
import type { LightMixProject } from '@core/model/light-mix-project';
import type { ApiLightsource } from '@core/model/light-spectrum';
import { manualIllumination } from '@features/illumination/illumination.provider';
import { getLightsourceShortNameKey } from '@features/illumination/light-sources.provider';
import { replacedDays, UNKNOWN_LIGHT_SOURCE } from '../apply-project';
import { ChannelAssignment } from './channel-assignment';
import { LAMP_TYPES, LAMPS, type LampType, nameOfModel, onlyLengthOf } from './lamp-models';
import { isLightbar, type Lamp, type LampPart, type LampSource, projectOf, sourcesOf } from './lamp-project';

/**
 * The order counts: `replacedDays` compares with `>= Step.TEST`, which holds for TEST (5) and
 * FINISH (6). A new step has to be put in its place in the sequence.
 */
enum Step {
  START,
  TYPE,
  INSTALLATION,
  MODEL,
  CHANNELS,
  TEST,
  FINISH,
}

const TEXTS = 'MULTICHANNEL_SETUP.CONFIGURE_ILLUMINATION_WIZARD';
/** Until the list of lengths opens by itself. */
const OPENING = 100;

/** What the wizard ends with. The channels already lead to the lamp, and what led to it before can be brought back. */
export interface NewLamp {
  readonly project: LightMixProject;
  readonly assignment: ChannelAssignment;
}

/** Asks which lamps hang on a controller and which channels drive them, and lights each of these. */
@Component({
  selector: 'app-configure-illumination-wizard',
  imports: [
    ChoiceRows,
    IonButton,
    IonIcon,
    IonItem,
    IonToggle,
    MarkupText,
    RowGroup,
    SegmentRow,
    SelectRow,
    Slide,
    ToggleRow,
    TranslatePipe,
    WizardFrame,
    WritePermissionRequired,
  ],
  providers: [ChannelAssignment],
  templateUrl: './configure-illumination-wizard.html',
  styles: `
    app-row-group {
      margin-top: var(--app-gap);
    }
  `,
})
export class ConfigureIlluminationWizardPage {
  /**
   * Only declared for its type; no field is created for it at run time.
   */
  declare readonly result?: NewLamp;
  readonly lightSources = input<readonly ApiLightsource[]>([]);
  /** What people call the channels, as soon as that is known. */
  readonly names = input<() => readonly string[]>(() => []);

  protected readonly Step = Step;
  protected readonly LAMP_TYPES = LAMP_TYPES;
  protected readonly modals = inject(Modals);
  private readonly device = inject(DEVICE);
  private readonly tasks = inject(DeviceTasks);
  private readonly alerts = inject(Alerts);
  private readonly translate = inject(TranslateService);
  private readonly ended = inject(DestroyRef);
  private readonly assignment = inject(ChannelAssignment);

  /** Only there a luminaire, or a lightbar on the bus, can be driven, and a port has to be set to it. */
  protected readonly isLarge = this.device.family === Family.Medrix4;

  /**
   * Null means not answered yet. `length` may stay null for a model that has just one, and
   * `defaultAssignment` picks which proposal `sources` makes.
   */
  private readonly choice = signal({
    type: null as LampType | null,
    model: null as number | null,
    length: null as number | null,
    isOnBus: false,
    defaultAssignment: 'default',
  });
  protected readonly form = form(this.choice);
  /** Several lightbars. */
  protected readonly lampModelMix = signal<readonly LampPart[]>([]);

  protected readonly type = computed(() => this.choice().type);
  /**
   * The luminaire is offered only on the large controller.
   */
  protected readonly types = Object.entries(LAMP_TYPES)
    .filter(([, value]) => this.isLarge || value !== LAMP_TYPES.LIRRA_KQ)
    .map(([name, value]) => ({ value, text: `${TEXTS}.SLIDE_SELECT_LAMP_TYPE.LAMP_TYPES.${name}` }));
  protected readonly isMix = computed(() => this.type() === LAMP_TYPES.LIGHTBAR_MIX);
  protected readonly isLightbar = computed(() => isLightbar(this.type()));
  /**
   * Before a type is chosen the lists come from a stand-by type, so that the templates always have
   * models and lengths to read.
   */
  private readonly lamps = computed(() => LAMPS[this.type() ?? LAMP_TYPES.LIGHTBAR_CORVANE]);
  protected readonly models = computed(() =>
    this.lamps().models.map((value) => ({ value, text: this.nameOfModel(value) })),
  );
  protected readonly lengths = computed(() => this.lamps().lengths);
  /**
   * A model with a single length answers the question itself, so nobody is asked for it.
   */
  protected readonly needsLength = computed(() => {
    const { model } = this.choice();
    return model !== null && onlyLengthOf(model) === undefined;
  });
  /** The model and length that are chosen at the moment. */
  private readonly part = computed((): LampPart | undefined => {
    const { model, length: chosen } = this.choice();
    // The only length of a model wins over one in the form, which may still be from a model chosen
    // before.
    const length = model === null ? null : (onlyLengthOf(model) ?? chosen);
    return model === null || length === null ? undefined : { model, length, count: 1 };
  });

  private readonly lamp = computed((): Lamp => {
    const { type, isOnBus } = this.choice();
    // An incomplete part becomes an empty list and not a list with a hole. A mix ignores the part
    // being chosen until it has been added.
    const parts = this.isMix() ? this.lampModelMix() : [this.part() ?? []].flat();
    // The bus counts only for lightbars: a switch left on from an earlier type has no effect on
    // other lamps.
    return { type: type ?? LAMP_TYPES.LIGHTBAR_CORVANE, parts, isOnBus: this.isLightbar() && isOnBus };
  });
  /** Proposed anew whenever something else is told of the lamp. */
  private readonly sources = linkedSignal<readonly LampSource[]>(() =>
    sourcesOf(this.lamp(), this.assignment.outputsFor(this.lamp()), this.choice().defaultAssignment === 'current'),
  );
  /**
   * The rows edit `sources` directly. Such an edit lasts until something that the proposal reads
   * changes, such as the model or the chosen default; then it is replaced.
   */
  protected readonly rows = form(this.sources);
  protected readonly defaults = [
    { value: 'default', text: `${TEXTS}.SLIDE_ASSIGN_CHANNELS.DISPLAY_DEFAULT_SETTINGS` },
    { value: 'current', text: `${TEXTS}.SLIDE_ASSIGN_CHANNELS.DISPLAY_CURRENT_SETTINGS` },
  ];
  protected readonly illuminationChannels = computed(() => [
    { value: -1, text: `${TEXTS}.SLIDE_ASSIGN_CHANNELS.CHANNEL_NOT_ASSIGNED` },
    ...Array.from({ length: this.device.illuminationCount }, (_, value) => {
      // Channel 2 with the name "Royal blue" reads "3: Royal blue". If no name is known, or it is
      // just the numbered one, the number isn't put in front a second time.
      const [name, numbered] = [this.names()()[value], this.nameOfChannel(value)];
      return { value, text: name && name !== numbered ? `${value + 1}: ${name}` : numbered };
    }),
  ]);

  protected readonly project = computed(() => projectOf(this.lamp(), this.sources()));
  /**
   * Carries the same assignment that has done the writing, as only this instance knows how to undo
   * it.
   */
  protected readonly newLamp = computed((): NewLamp => ({ project: this.project(), assignment: this.assignment }));
  /** One for each channel. */
  protected readonly testChannels = computed(() =>
    this.project().LightSources.map((source) => ({
      channel: source.AssignedIlluminationChannel,
      name: this.nameOf(source as LampSource),
    })),
  );
  /** The channel that shines alone. */
  protected readonly tested = signal<number | null>(null);

  /**
   * A step without `onNext` goes on to its `NextStepID`. The model slide decides by the type, and
   * a luminaire skips the channels slide and with it the writing. The channels slide leads to the
   * test only when `assign` has given a value.
   */
  protected readonly slides: SlidesProvider<Step> = new SlidesProvider<Step>([
    { ID: Step.START, NextStepID: Step.TYPE },
    {
      ID: Step.TYPE,
      NextStepID: Step.INSTALLATION,
      isValid: () => this.type() !== null,
      // A model belongs to its type, so one that was chosen before must not be carried over to
      // another type.
      onEnter: () => this.form.model().value.set(null),
    },
    { ID: Step.INSTALLATION, NextStepID: Step.MODEL },
    {
      ID: Step.MODEL,
      // A mix needs at least one added part, any other lamp a model together with its length.
      isValid: () => (this.isMix() ? this.lampModelMix().length > 0 : this.part() !== undefined),
      onEnter: (direction) => this.prepareModels(direction),
      // What a luminaire does with its channels is set there.
      onNext: () => of(this.type() === LAMP_TYPES.LIRRA_KQ ? Step.TEST : Step.CHANNELS),
    },
    { ID: Step.CHANNELS, onNext: () => this.assign().pipe(map(() => Step.TEST)) },
    { ID: Step.TEST, NextStepID: Step.FINISH, onEnter: () => () => this.tested.set(null) },
    { ID: Step.FINISH },
  ]);

  /** Asked for in time for the last slide. */
  private readonly replacedDays = readBeside(
    toObservable(computed(() => (this.slides.currentStep().ID >= Step.TEST ? this.project() : undefined))).pipe(
      switchMap((project) => (project ? replacedDays(this.device, project) : of([]))),
    ),
    [],
  );
  /** The names of the channels that lose a schedule of their own. */
  protected readonly replaced = computed(() =>
    this.replacedDays()
      .map((index) => this.names()()[index] ?? this.nameOfChannel(index))
      .join(', '),
  );

  /**
   * Undefined as long as the row isn't in the view, which `openLengthSelect` allows for.
   */
  private readonly lengthRow = viewChild('length', { read: ElementRef });

  constructor() {
    const { assignment } = this;
    const ask = () => this.cancel();
    stayOpen({
      // As long as there is nothing to undo, links in the texts lead away at once.
      get ask() {
        // A getter, so that each look at `ask` sees whether something has been written by then. A
        // plain value would stay as it was when the wizard opened.
        return assignment.isChanged ? ask : undefined;
      },
    });
    // The proposals rest on this reading: until it arrives, `outputsFor` reports no interfaces and
    // no connected channel. Then `asRead` changes and `sources` is computed anew.
    this.assignment.readAssignements().pipe(this.tasks.reading(), takeUntilDestroyed()).subscribe();
    effect(() => {
      // Read only to make the effect depend on the model. The rest is untracked, so that clearing
      // a length or changing the type doesn't open the list.
      this.form.model().value();
      const isMissing = untracked(() => !this.isMix() && this.needsLength() && !this.choice().length);
      if (isMissing) setTimeout(() => this.openLengthSelect(), OPENING);
    });
    // The same test goes on when another channel is chosen: the lamp never shows its day between two of them.
    toObservable(computed(() => this.tested() !== null))
      .pipe(
        switchMap((isOn) =>
          isOn ? this.tasks.holding(this.testLight()).pipe(finalize(() => this.tested.set(null))) : EMPTY,
        ),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  protected readonly nameOfModel = (model: number): string => nameOfModel(model, (key) => this.translate.instant(key));

  /**
   * Two pieces of one model give "2x", the model and the text of the length. A length that isn't
   * in the list leaves its text empty.
   */
  protected nameOfPart({ model, length, count }: LampPart): string {
    const { text = '' } = this.lengths().find(({ value }) => value === length) ?? {};
    return `${count}x ${this.nameOfModel(model)} ${text}`;
  }

  /** A light source by its colour, an unknown lamp by its interface. */
  protected nameOf({ LightSourceID, output }: LampSource): string {
    // Interfaces count from 0 in the data and from 1 on the screen: output 0 is shown as 1.
    if (LightSourceID === UNKNOWN_LIGHT_SOURCE)
      return `${this.translate.instant(`${TEXTS}.SLIDE_ASSIGN_CHANNELS.INTERFACE`)} ${output + 1}`;
    const key = getLightsourceShortNameKey(this.lightSources(), LightSourceID);
    if (key) return this.translate.instant(key);
    // Without a short name the full name has to do, and without that the bare ID, so a row is
    // never left without a label.
    return this.lightSources().find(({ ID }) => ID === LightSourceID)?.name ?? `${LightSourceID}`;
  }

  protected addModelToMix(): void {
    const part = this.part();
    // Does nothing while the model or its length is still missing.
    if (part) this.count(part, 1);
  }

  protected removeModelFromMix(part: LampPart): void {
    this.count(part, -1);
  }

  /**
   * Keeps one entry for each pair of model and length. A new part has place -1, counts 0 + 1 and
   * is appended; a known one is replaced at its place, so the order stays. When the last piece
   * goes, the count is 0 and the entry is cut out.
   */
  private count({ model, length }: LampPart, more: number): void {
    const mix = this.lampModelMix();
    const place = mix.findIndex((one) => one.model === model && one.length === length);
    const count = (mix[place]?.count ?? 0) + more;
    const changed = count > 0 ? [{ model, length, count }] : [];
    this.lampModelMix.set(place < 0 ? [...mix, ...changed] : mix.toSpliced(place, 1, ...changed));
  }

  private nameOfChannel(index: number): string {
    return `${this.translate.instant('ILLUMINATION.ILLUMINATION')} ${index + 1}`;
  }

  /** A length is chosen anew; of a mix the first ones are proposed. */
  private prepareModels(direction: SlideDirection): void {
    // Someone who comes back from a later slide finds the choice as it was.
    if (direction === SlideDirection.BACKWARD) return;
    const length = this.isMix() ? this.lengths()[0]!.value : null;
    // Model and length are set in one update. For a lamp that isn't a mix the spread of `false`
    // adds nothing, so its model stays untouched.
    this.choice.update((choice) => ({ ...choice, length, ...(this.isMix() && { model: this.lamps().models[0]! }) }));
  }

  /**
   * A click on the select is what opens its list. If the slide has been left during the delay,
   * there may be no row any more and nothing happens.
   */
  private openLengthSelect(): void {
    this.lengthRow()?.nativeElement.querySelector('ion-select')?.click();
  }

  /** The light test needs it. */
  private assign(): Observable<unknown> {
    // This runs from a slide and not during construction, so `takeUntilDestroyed` must be given
    // the `DestroyRef`.
    return this.assignment
      .saveAssignment(this.lamp(), this.sources())
      .pipe(this.tasks.writing(), takeUntilDestroyed(this.ended));
  }

  /**
   * Reads `tested` at each call, which lets a running test move to another channel without a
   * restart. Channel 2 gives one entry with index 2 at 100; null gives an empty list.
   */
  private readonly testLight = () =>
    manualIllumination(this.device, () => {
      const index = this.tested();
      return index === null ? [] : [{ index, brightness: 100 }];
    });

  /** Whether the wizard may close without a result. */
  private async cancel(): Promise<boolean> {
    if (!(await this.alerts.ask(`${TEXTS}.ALERT_CANCEL.MESSAGE`))) return true;
    const undone = this.assignment.rollbackAssignment().pipe(
      this.tasks.writing(),
      map(() => true),
    );
    // If the rollback completes without a value, the answer is false and the wizard stays open, as
    // the old state may not be back yet.
    return firstValueFrom(undone, { defaultValue: false });
  }
}
