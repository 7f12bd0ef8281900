import { booleanAttribute, Component, effect, ElementRef, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { DiscardQuestion } from '@app/navigation/discard-question';
import { Modals } from '@app/navigation/modals';
import { OpenModal } from '@app/navigation/open-modal';
import { Alerts } from '@app/services/alerts';
import { Entered } from './entered';

/** The keys of a question's texts. */
interface Question {
  readonly title: string;
  readonly message: string;
}

/**
 * The frame of a modal: a header that closes it without a result, its content, and the button that ends it, as the
 * keyboard's submit key does in any row. Toolbars in it stand below the title, and a button marked `footer` beside the
 * one that ends it.
 */
@Component({
  selector: 'app-modal-frame',
  imports: [
    Entered,
    IonButton,
    IonButtons,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    IonTitle,
    IonToolbar,
    TranslatePipe,
  ],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start">
          @if (!modal?.isShut) {
            <ion-button [attr.aria-label]="'SHARED.BUTTONS.CLOSE' | translate" (click)="modals.leave()">
              <ion-icon slot="icon-only" name="close" aria-hidden="true" />
            </ion-button>
          }
        </ion-buttons>
        <ion-title
          ><h1>{{ heading() }}</h1></ion-title
        >
      </ion-toolbar>
      <ng-content select="ion-toolbar" />
    </ion-header>
    <ion-content>
      <form (entered)="ready() && finish()" (input)="keepTyped()">
        <ng-content />
        <input type="submit" hidden />
      </form>
    </ion-content>
    @if (action(); as text) {
      <ion-footer>
        <ion-toolbar>
          <div class="buttons">
            @if (deletion()) {
              <ion-button expand="block" fill="outline" color="danger" (click)="delete()">{{
                'SHARED.BUTTONS.DELETE' | translate
              }}</ion-button>
            }
            <ng-content select="[footer]" />
            <ion-button data-tour="done" expand="block" [disabled]="!ready()" (click)="finish()">{{
              text | translate
            }}</ion-button>
          </div>
        </ion-toolbar>
      </ion-footer>
    }
  `,
  styles: `
    :host,
    form {
      display: contents;
    }
    /* The title stays in its place when the cross goes. */
    ion-buttons {
      min-height: var(--app-touch);
    }
  `,
})
export class ModalFrame {
  readonly heading = input.required<string>();
  /** The text of the button in the footer; a modal that only shows something has none. */
  readonly action = input('SHARED.BUTTONS.APPLY');
  readonly ready = input(true);
  /** People are here to type: the cursor waits for them in the first empty field. */
  readonly typing = input(false, { transform: booleanAttribute });
  readonly done = output();
  /** What is asked before the thing that the modal edits is deleted. Without it there is no such button. */
  readonly deletion = input<Question>();
  readonly deleted = output();

  protected readonly modals = inject(Modals);
  protected readonly modal = inject(OpenModal, { optional: true });
  private readonly alerts = inject(Alerts);
  private readonly discard = inject(DiscardQuestion);
  private readonly translate = inject(TranslateService);

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect(() => {
      if (this.modal?.hasArrived() && this.typing()) void startTyping(host);
    });
  }

  /** A tap on a button leaves the cursor in its field on an iPhone, and what is done when the field is left would come late. */
  protected finish(): void {
    if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
    this.done.emit();
  }

  /** A modal without its button has nothing that could be lost. */
  protected keepTyped(): void {
    if (this.modal && this.action()) this.modal.drop = () => this.discard.ask(() => true);
  }

  protected async delete(): Promise<void> {
    const { title, message } = this.deletion()!;
    const texts = { header: this.translate.instant(title), message: this.translate.instant(message) };
    if ((await this.alerts.question(texts).answer).role === 'yes') this.deleted.emit();
  }
}

async function startTyping(frame: HTMLElement): Promise<void> {
  const fields = [...frame.querySelectorAll('ion-input')];
  const input = await (fields.find(({ value }) => !value) ?? fields[0])?.getInputElement();
  // A modal can be slow to arrive, and somebody may type already.
  if (!frame.contains(document.activeElement)) input?.focus();
}
