import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Modals } from '@app/navigation/modals';
import { GuidedTour, type Tour } from '@app/widgets/guided-tour';
import { MarkupText } from '@app/widgets/markup-text';
import { Picture, PictureRow } from '@app/widgets/picture-row';
import { StayingModal } from './pages';

/** What leads people through the app: tours, links in texts, pictures to turn, and a modal that stays. */
@Component({
  selector: 'app-guides-showcase',
  imports: [IonButton, MarkupText, Picture, PictureRow],
  template: `
    <div class="group-head"><h2>Guides</h2></div>
    <div class="cards">
      <ion-button expand="block" data-tour="start" (click)="explain()">Guided tour</ion-button>
      <ion-button expand="block" (click)="open()">Modal that stays</ion-button>
      <output>{{ ended() }}</output>
      <p
        data-tour="text"
        markup="Links to the <a href='#kbHome'>knowledge base</a>, to the <a href='#wifiSettings'>Wi-Fi settings</a> and to a <a href='#showcase-widgets'>page</a>"
      ></p>
    </div>

    <div class="group-head"><h2>Pictures</h2></div>
    <app-picture-row data-tour="pictures">
      @for (colour of colours; track colour) {
        <div picture #place="picture" class="picture" [style.background]="colour">
          {{ $index + 1 }} {{ place.isShown() ? 'shown' : 'rests' }}
        </div>
      }
    </app-picture-row>
  `,
  styles: `
    p {
      margin: 0;
    }
    .picture {
      display: grid;
      place-content: center;
      height: 10rem;
      border-radius: var(--app-radius);
      color: var(--app-surface);
    }
  `,
})
export class GuidesShowcase {
  private readonly modals = inject(Modals);
  private readonly tour = inject(GuidedTour);
  protected readonly colours = [1, 2, 3].map((line) => `var(--app-chart-${line})`);
  protected readonly ended = signal('');

  protected async explain(): Promise<void> {
    const tour: Tour = {
      title: 'Guided tour',
      steps: [
        { at: 'tab-Widgets', text: 'This page shows <b>everything</b> that screens are made of.' },
        { at: 'start', text: 'What is explained stays light.' },
        { at: 'nowhere', text: 'Nobody sees this step.' },
        { at: 'pictures', title: 'Pictures', text: 'A finger turns them.' },
        { at: 'staying', text: 'A step can open a modal.', modal: () => this.modals.open(StayingModal) },
        { at: 'text', text: 'After it the tour goes on.', canGoBack: false },
      ],
    };
    this.ended.set((await this.tour.start(tour)) ? 'followed to its end' : 'cancelled');
  }

  protected async open(): Promise<void> {
    this.ended.set((await this.modals.open(StayingModal)) ?? 'closed');
  }
}
