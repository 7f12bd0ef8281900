import { computed, DestroyRef, inject, signal } from '@angular/core';
import { finalize, type Observable, Subscription, take, type TeardownLogic } from 'rxjs';

export enum SlideDirection {
  FORWARD,
  BACKWARD,
}

/** One step of a wizard, and its slide. Rules given as functions may read signals: they hold as soon as these change. */
export interface SlideStep<ID> {
  readonly ID: ID;
  /** Whether people may go back from here; without it they may. */
  readonly canGoBack?: () => boolean;
  /** Where they come then in place of the step before. */
  readonly goBackStepId?: () => ID | undefined;
  /** How many steps more than one they go back. */
  readonly goBackSkipCount?: () => number;
  /** What follows. Without it and `onNext` there is no button for it: the slide itself moves on, with `slideTo`. */
  readonly NextStepID?: ID;
  /** The key of that button's text, where it says more than "Next". */
  readonly nextText?: () => string;
  /** Whether there is that button at present; without it there is. */
  readonly offersNext?: () => boolean;
  /** Does what has to be done before, and tells then what follows. */
  readonly onNext?: () => Observable<ID>;
  /** Whether the button can be pressed. */
  readonly isValid?: () => boolean;
  /** Called each time the step is entered. What it returns ends when the step is left. */
  readonly onEnter?: (direction: SlideDirection) => TeardownLogic;
}

/**
 * The way of people through the steps of a wizard, which begins with the first one. Made in a field of the wizard's page, it
 * ends with the page.
 */
export class SlidesProvider<ID> {
  /** The steps that lead to the current one, which is the last, in the order of the slides. */
  private readonly steps = signal<readonly SlideStep<ID>[]>([]);
  /** What the current step does, and the step's work that waits for what follows. */
  private work = new Subscription();
  private leaving?: Subscription;

  readonly direction = signal(SlideDirection.FORWARD);
  readonly currentStep = computed(() => this.steps().at(-1)!);
  readonly IsFirstStep = computed(() => this.currentStep() === this.Slides[0]);
  readonly isLastStep = computed(() => this.currentStep() === this.Slides.at(-1));
  readonly IsValid = computed(() => this.currentStep().isValid?.() ?? true);
  readonly canGoBack = computed(() => !this.IsFirstStep() && (this.currentStep().canGoBack?.() ?? true));
  readonly hasNext = computed(() => {
    const { NextStepID, onNext, offersNext } = this.currentStep();
    return (NextStepID !== undefined || onNext !== undefined) && (offersNext?.() ?? true);
  });

  constructor(private readonly Slides: readonly [SlideStep<ID>, ...SlideStep<ID>[]]) {
    this.steps.set([Slides[0]]);
    // The first step may need what the page makes after this.
    const { work } = this;
    queueMicrotask(() => work.closed || work.add(Slides[0].onEnter?.(SlideDirection.FORWARD)));
    inject(DestroyRef).onDestroy(() => this.work.unsubscribe());
  }

  /** Moves on, when the current step is valid. Once it is asked, further taps do nothing. */
  nextStep(): void {
    const { work } = this;
    if (!this.IsValid() || this.leaving === work) return;
    const { NextStepID, onNext } = this.currentStep();
    if (!onNext) return this.slideTo(NextStepID);
    this.leaving = work;
    const stayed = () => this.leaving === work && (this.leaving = undefined);
    work.add(
      onNext()
        .pipe(take(1), finalize(stayed))
        .subscribe((ID) => this.slideTo(ID)),
    );
  }

  previousStep(): void {
    if (!this.canGoBack()) return;
    const { goBackStepId, goBackSkipCount } = this.currentStep();
    const steps = this.steps();
    const target = goBackStepId?.() ?? steps.at(-2 - (goBackSkipCount?.() ?? 0))?.ID ?? steps[0]!.ID;
    if (this.positionOf(target) < this.positionOf(this.currentStep().ID)) this.slideTo(target);
  }

  /** Shows a step, whatever the current one says. The way back from there leads over the steps before it that were shown. */
  slideTo(ID?: ID): void {
    const position = this.positionOf(ID);
    const step = this.Slides[position];
    if (!step) return;
    const isBefore = (one: SlideStep<ID>) => this.positionOf(one.ID) < position;
    const direction =
      position < this.positionOf(this.currentStep().ID) ? SlideDirection.BACKWARD : SlideDirection.FORWARD;
    this.work.unsubscribe();
    const work = (this.work = new Subscription());
    this.direction.set(direction);
    this.steps.update((steps) => [...steps.filter(isBefore), step]);
    // Entering a step may lead to the next one at once: what this one has begun ends then.
    work.add(step.onEnter?.(direction));
  }

  private positionOf(ID?: ID): number {
    return this.Slides.findIndex((step) => step.ID === ID);
  }
}
