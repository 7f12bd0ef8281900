import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  Component,
  computed,
  contentChildren,
  Directive,
  ElementRef,
  inject,
  input,
  linkedSignal,
  TemplateRef,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { Modals, nameByTitle } from '@app/navigation/modals';
import { ModalFrame } from '@app/widgets/modal-frame';
import { SlideDirection, type SlidesProvider } from './slides.provider';

/** What a step shows: `<ng-template [slide]="Step.START">`. */
@Directive({ selector: 'ng-template[slide]' })
export class Slide {
  readonly slide = input.required<unknown>();
  readonly template = inject<TemplateRef<unknown>>(TemplateRef);
}

/**
 * The frame of a wizard, which is a modal: its title, the slide of the current step, and the buttons that the step allows. A
 * button of the step's own (`<ion-button footer>`) stands beside them; anything else in it stands below every slide.
 */
@Component({
  selector: 'app-wizard-frame',
  imports: [IonButton, IonFooter, IonToolbar, ModalFrame, NgTemplateOutlet, TranslatePipe],
  template: `
    <app-modal-frame action="" [heading]="heading()" (done)="submit()">
      <div class="page" aria-live="polite">
        @for (slide of shown(); track slide) {
          <div [class.back]="back()"><ng-container [ngTemplateOutlet]="slide.template" /></div>
        }
        <ng-content />
      </div>
    </app-modal-frame>
    @let step = slides().currentStep();
    <ion-footer>
      <ion-toolbar [class]="arrived() ? 'one' : 'other'">
        <div class="buttons">
          @if (slides().canGoBack()) {
            <ion-button expand="block" fill="outline" (click)="slides().previousStep()">
              {{ 'SHARED.BUTTONS.PREVIOUS' | translate }}
            </ion-button>
          }
          <ng-content select="[footer]" />
          @if (slides().hasNext()) {
            <ion-button expand="block" [disabled]="!slides().IsValid()" (click)="next(step)">
              {{ step.nextText?.() ?? 'SHARED.BUTTONS.NEXT' | translate }}
            </ion-button>
          } @else if (slides().isLastStep()) {
            <ion-button expand="block" (click)="modals.close(result())">{{
              'SHARED.BUTTONS.DONE' | translate
            }}</ion-button>
          }
        </div>
      </ion-toolbar>
    </ion-footer>
  `,
  styles: `
    :host {
      display: contents;
    }
    /* A slide on its way in lets nothing scroll sideways. */
    .page {
      overflow-x: clip;
    }
    .page > div {
      animation: arrive var(--app-calm);
      --from: 32px;
    }
    .page > .back {
      --from: -32px;
    }
    /* A step that goes on by a choice may have no button at all. */
    ion-footer:not(:has(ion-button)) {
      display: none;
    }
    /* The second tap of an impatient two was meant for the slide before. */
    .one {
      animation: hold-one 0.6s;
    }
    .other {
      animation: hold-other 0.6s;
    }
    @keyframes hold-one {
      from,
      to {
        pointer-events: none;
      }
    }
    @keyframes hold-other {
      from,
      to {
        pointer-events: none;
      }
    }
    @keyframes arrive {
      from {
        opacity: 0;
        transform: translateX(var(--from));
      }
    }
  `,
})
export class WizardFrame {
  readonly heading = input.required<string>();
  readonly slides = input.required<SlidesProvider<unknown>>();
  /** What the wizard answers to its opener when it is done. */
  readonly result = input<unknown>();

  protected readonly modals = inject(Modals);
  private readonly templates = contentChildren(Slide);
  protected readonly shown = computed(() =>
    this.templates().filter(({ slide }) => slide() === this.slides().currentStep().ID),
  );
  protected readonly back = computed(() => this.slides().direction() === SlideDirection.BACKWARD);

  /** Changes with each step, and so starts the animation anew. */
  protected readonly arrived = linkedSignal<unknown, boolean>({
    source: () => this.slides().currentStep(),
    computation: (_, before) => !before?.value,
  });

  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    // Each step has a title of its own.
    afterRenderEffect(() => {
      const modal = this.heading() && nativeElement.closest('ion-modal');
      if (modal) nameByTitle(modal);
    });
    afterRenderEffect(() => {
      if (!this.shown().length) return;
      // Each slide is read from its beginning.
      void nativeElement.querySelector('ion-content')?.scrollToTop?.();
      // What was pressed may have gone with its slide. The keys belong to the wizard all the same.
      if (document.activeElement === document.body) nativeElement.closest<HTMLElement>('ion-modal')?.focus();
    });
  }

  /** By the keyboard's key in any row. */
  protected submit(): void {
    if (this.slides().hasNext()) this.slides().nextStep();
  }

  /** The second tap may even come before the next slide is drawn. */
  protected next(shown: unknown): void {
    if (shown === this.slides().currentStep()) this.slides().nextStep();
  }
}
