import { Component, DestroyRef, effect, ElementRef, inject, input, output, signal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '@app/navigation/navigation';
import { BackKey } from '@platform/back-key';
import { MarkupText } from './markup-text';

export interface OpenStep {
  /** Keys of texts. */
  readonly title: string;
  readonly text: string;
  readonly element?: HTMLElement;
  /** What the button beside "Next" does. Without it there is none. */
  readonly back?: 'cancel' | 'previous';
  readonly isLast: boolean;
}

/** Between the bubble, what it explains, and the edge of the screen, in pixels. */
const GAP = 12;

/** The bubble of a guided tour, and the shade over all but the element that it explains. */
@Component({
  selector: 'app-tour-bubble',
  host: { '(keydown.escape)': 'leave($event)' },
  imports: [IonButton, IonIcon, MarkupText, TranslatePipe],
  template: `
    <dialog #dialog aria-labelledby="tour-title" (cancel)="leave($event)">
      @if (step(); as step) {
        <div class="light" [style]="light()"></div>
        <section #bubble [style]="place()">
          <header>
            <h2 id="tour-title">{{ step.title | translate }}</h2>
            <ion-button fill="clear" [attr.aria-label]="'SHARED.BUTTONS.CLOSE' | translate" (click)="cancelled.emit()">
              <ion-icon slot="icon-only" name="close" aria-hidden="true" />
            </ion-button>
          </header>
          <p aria-live="polite" [markup]="step.text"></p>
          <footer>
            @if (step.back === 'cancel') {
              <ion-button fill="clear" (click)="cancelled.emit()">{{ 'SHARED.BUTTONS.CANCEL' | translate }}</ion-button>
            } @else if (step.back === 'previous') {
              <ion-button fill="clear" (click)="previous.emit()">{{
                'SHARED.BUTTONS.PREVIOUS' | translate
              }}</ion-button>
            }
            <ion-button (click)="next.emit()">
              {{ (step.isLast ? 'SHARED.BUTTONS.DONE' : 'SHARED.BUTTONS.NEXT') | translate }}
            </ion-button>
          </footer>
        </section>
      }
    </dialog>
  `,
  styles: `
    dialog {
      position: fixed;
      inset: 0;
      overflow: hidden;
      width: 100%;
      max-width: none;
      height: 100%;
      max-height: none;
      padding: 0;
      border: 0;
      background: transparent;
      color: inherit;
    }
    dialog::backdrop {
      background: transparent;
    }
    .light {
      position: absolute;
      box-sizing: content-box;
      margin: -4px;
      border: 4px solid transparent;
      border-radius: var(--app-radius);
      box-shadow: 0 0 0 200vmax rgb(5 23 31 / 55%);
    }
    section {
      position: absolute;
      overflow: auto;
      box-sizing: border-box;
      width: min(22rem, 100% - 24px);
      max-height: calc(100% - 24px);
      padding: var(--app-pad);
      border-radius: var(--app-radius);
      background: var(--app-surface);
    }
    header,
    footer {
      display: flex;
      align-items: center;
    }
    header {
      justify-content: space-between;
    }
    footer {
      flex-wrap: wrap;
      justify-content: flex-end;
      gap: var(--app-gap);
    }
    h2 {
      margin: 0;
      font-size: var(--app-text-l);
      font-weight: 600;
    }
    header ion-button {
      --padding-start: 0;
      --padding-end: 0;
      width: var(--app-touch);
      margin: -0.5rem -0.5rem -0.5rem 0;
    }
    p {
      margin: var(--app-gap) 0 var(--app-pad);
      font-size: var(--app-text-m);
      line-height: 1.4;
    }
  `,
})
export class TourBubble {
  readonly step = input<OpenStep>();
  readonly next = output();
  readonly previous = output();
  readonly cancelled = output();

  private readonly dialog = viewChild.required<ElementRef<HTMLDialogElement>>('dialog');
  private readonly bubble = viewChild<ElementRef<HTMLElement>>('bubble');
  protected readonly light = signal('');
  protected readonly place = signal('');

  constructor() {
    const navigation = inject(Navigation);
    const page = navigation.top;
    effect(() => this.dialog().nativeElement.showModal());
    effect(() => void scrollToTop(this.step()?.element));
    // A tour ends with its page, and makes way for a question: that would lie below it.
    effect(() => navigation.top === page || this.cancelled.emit());
    const cancel = () => this.cancelled.emit();
    document.addEventListener('ionAlertWillPresent', cancel);
    const ends = [inject(BackKey).register(cancel), () => document.removeEventListener('ionAlertWillPresent', cancel)];

    // What is explained moves: modals slide in, lists grow, people turn their phone.
    const follow = () => {
      this.follow();
      frame = requestAnimationFrame(follow);
    };
    let frame = requestAnimationFrame(follow);
    inject(DestroyRef).onDestroy(() => {
      cancelAnimationFrame(frame);
      for (const end of ends) end();
    });
  }

  /** The key would also close a modal below. */
  protected leave(key: Event): void {
    key.preventDefault();
    key.stopPropagation();
    this.cancelled.emit();
  }

  private follow(): void {
    const { offsetWidth: width = 0, offsetHeight: height = 0 } = this.bubble()?.nativeElement ?? {};
    const lastTop = innerHeight - height - GAP;
    const lastLeft = innerWidth - width - GAP;
    const lit = this.step()?.element?.getBoundingClientRect();
    if (!lit) {
      this.light.set('inset: 50%');
      return this.place.set(`left: ${(innerWidth - width) / 2}px; top: ${(innerHeight - height) / 2}px`);
    }
    const { left, top, bottom } = lit;
    this.light.set(`left: ${left}px; top: ${top}px; width: ${lit.width}px; height: ${lit.height}px`);
    // Below it, else above it, else over its end.
    const above = top - height - GAP;
    const y = bottom + GAP <= lastTop || above < GAP ? Math.min(bottom + GAP, lastTop) : above;
    const x = Math.max(GAP, Math.min(left + (lit.width - width) / 2, lastLeft));
    this.place.set(`left: ${x}px; top: ${y}px`);
  }
}

/** Brings an element to the top of the content that it scrolls in. */
async function scrollToTop(element?: HTMLElement): Promise<void> {
  const scrolled = await element?.closest('ion-content')?.getScrollElement();
  if (element && scrolled)
    scrolled.scrollTop += element.getBoundingClientRect().top - scrolled.getBoundingClientRect().top - GAP;
}
