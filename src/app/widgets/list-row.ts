import { Component, input } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';

/** Leads from a list to one of its entries. The description is the user's name for it, its content tells more; what is marked `slot="end"` stands at its end. */
@Component({
  selector: 'app-list-row',
  imports: [IonItem, IonLabel],
  template: `
    <ion-item button detail>
      <ion-label>
        <h2 class="numbered">{{ heading() }}</h2>
        @if (description()) {
          <p class="given">{{ description() }}</p>
        }
        <ng-content />
      </ion-label>
      <ng-content select="[slot=end]" />
    </ion-item>
  `,
  styles: `
    ion-item {
      --min-height: 4rem;
    }
    p.given {
      font-size: inherit;
    }
  `,
})
export class ListRow {
  readonly heading = input.required<string>();
  readonly description = input('');
}
