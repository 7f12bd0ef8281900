import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';

/** Something with a value of its own in a list: its gauge, which is the content, beside its name and the user's name for it. */
@Component({
  selector: 'app-list-card',
  imports: [IonIcon],
  template: `
    <button type="button">
      <ng-content />
      <div>
        <h2 class="numbered">{{ heading() }}</h2>
        @if (description()) {
          <p class="given">{{ description() }}</p>
        }
      </div>
      <ion-icon name="chevron-forward" aria-hidden="true" />
    </button>
  `,
  styleUrl: './list-card.css',
})
export class ListCard {
  readonly heading = input.required<string>();
  readonly description = input('');
}
