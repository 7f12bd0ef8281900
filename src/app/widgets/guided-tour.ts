import {
  ApplicationRef,
  createComponent,
  EnvironmentInjector,
  inject,
  Injectable,
  inputBinding,
  outputBinding,
  signal,
} from '@angular/core';
import type { AppSettings } from '@app/services/app-settings';
import { Modals } from '@app/navigation/modals';
import { SettingsProvider } from '@app/services/settings';
import { TourBubble, type OpenStep } from './tour-bubble';

/** One bubble of a tour. Titles and texts are keys; a text may hold markup. */
export interface TourStep {
  readonly text: string;
  /** Without it the step has the title of its tour. */
  readonly title?: string;
  /**
   * What the step explains: the element on screen with this name as its `data-tour`. A page may draw the same row in two
   * layouts, both with the same name. A step whose element isn't there is left out. Tabs are called "tab-" and their value, the
   * buttons that end a settings page or a modal "save" and "done".
   */
  readonly at?: string;
  /** Done before the step is shown, from whichever side people come: as choosing a tab. Steps of one tab share the function. */
  readonly before?: () => unknown;
  /** Opens the modal that holds the element. It stays open for the steps beside this one that share the function. */
  readonly modal?: () => Promise<unknown>;
  /** False where nothing leads back to the step before. */
  readonly canGoBack?: boolean;
}

export interface Tour {
  readonly title: string;
  readonly steps: readonly TourStep[];
}

interface Running {
  readonly tour: Tour;
  readonly end: (isComplete: boolean) => void;
  position: number;
  /** What has opened the modal on screen. */
  modal?: TourStep['modal'];
  isMoving: boolean;
}

/** How long a tab or a modal may take until it shows what a step explains, in milliseconds. */
const LONGEST_OPENING = 2000;

/** Explains a page in a few bubbles, each beside what it tells of. */
@Injectable({ providedIn: 'root' })
export class GuidedTour {
  private readonly settings = inject(SettingsProvider);
  private readonly app = inject(ApplicationRef);
  private readonly environmentInjector = inject(EnvironmentInjector);
  private readonly modals = inject(Modals);
  private readonly step = signal<OpenStep | undefined>(undefined);
  private running?: Running;

  /** True once for each installation: a page shows its tour at the first visit, and later only when it is asked to. */
  isFirstVisit(page: keyof AppSettings['ShowTour']): boolean {
    const { ShowTour } = this.settings.allSettings();
    if (ShowTour[page]) void this.settings.saveValue('ShowTour', { ...ShowTour, [page]: false });
    return ShowTour[page];
  }

  /** Ends with the tour, and tells whether it was followed to its end. */
  async start(tour: Tour): Promise<boolean> {
    this.cancel();
    const ended = new Promise<boolean>((end) => (this.running = { tour, position: -1, isMoving: false, end }));
    const bubble = createComponent(TourBubble, {
      environmentInjector: this.environmentInjector,
      bindings: [
        inputBinding('step', this.step),
        outputBinding('next', () => this.next()),
        outputBinding('previous', () => this.previous()),
        outputBinding('cancelled', () => this.cancel()),
      ],
    });
    this.app.attachView(bubble.hostView);
    document.querySelector('ion-app')?.append(bubble.location.nativeElement);
    this.next();
    return ended.finally(() => bubble.destroy());
  }

  next(): void {
    void this.move(1);
  }

  previous(): void {
    void this.move(-1);
  }

  cancel(): void {
    this.finish(false);
  }

  /** Shows the next step in this direction whose element is there. */
  private async move(direction: 1 | -1): Promise<void> {
    const { running } = this;
    if (!running || running.isMoving) return;
    running.isMoving = true;
    const { title, steps } = running.tour;
    for (let position = running.position + direction; steps[position]; position += direction) {
      const step = steps[position]!;
      await this.prepare(running, step);
      const element = await elementOf(step, steps);
      if (running !== this.running) return;
      if (step.at && !element) continue;
      running.position = position;
      running.isMoving = false;
      return this.step.set({
        title: step.title ?? title,
        text: step.text,
        element,
        back: !steps.slice(0, position).some(canBeShown) ? 'cancel' : step.canGoBack === false ? undefined : 'previous',
        isLast: !steps.slice(position + 1).some(canBeShown),
      });
    }
    running.isMoving = false;
    if (direction === 1) this.finish(true);
  }

  private async prepare(running: Running, { modal, before }: TourStep): Promise<void> {
    if (modal !== running.modal) {
      if (running.modal) await this.modals.close();
      running.modal = modal;
      void modal?.();
    }
    await Promise.resolve(before?.()).catch(() => undefined);
  }

  private finish(isComplete: boolean): void {
    const { running } = this;
    this.running = undefined;
    this.step.set(undefined);
    if (running?.modal) void this.modals.close();
    running?.end(isComplete);
  }
}

const onScreen = (name?: string) =>
  [...document.querySelectorAll<HTMLElement>(`[data-tour="${name}"]`)].find((one) => one.getClientRects().length > 0);

/** Until a tab or a modal is open, nobody knows what it holds. */
const canBeShown = ({ at, before, modal }: TourStep): boolean => !at || !!before || !!modal || !!onScreen(at);

/** A tab or a modal has opened as soon as it shows what any of its steps explains. */
async function elementOf(
  { at, before, modal }: TourStep,
  steps: readonly TourStep[],
): Promise<HTMLElement | undefined> {
  if (!at) return undefined;
  const beside = steps.filter((step) => step.before === before && step.modal === modal);
  const latest = Date.now() + (before || modal ? LONGEST_OPENING : 0);
  while (Date.now() < latest && !beside.some((step) => onScreen(step.at)))
    await new Promise((resolve) => setTimeout(resolve, 50));
  return onScreen(at);
}
