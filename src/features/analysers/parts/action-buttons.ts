import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { WritePermissionRequired } from '@app/forms';
import { AnalyserTabsProvider, type AnalyserAction } from '../analyser-tabs.provider';

/** Buttons that start what an analyser can do, or end it. */
@Component({
  selector: 'app-action-buttons',
  imports: [IonButton, TranslatePipe, WritePermissionRequired],
  template: `
    @if (heading(); as text) {
      <div class="group-head">
        <h2>{{ text | translate }}</h2>
      </div>
    }
    <div class="cards">
      <ng-content />
      @for (action of actions(); track action.text) {
        <ion-button
          expand="block"
          fill="outline"
          writePermissionRequired
          [disabled]="!tabs.mayAct(action)"
          (click)="tabs.act(action).subscribe()"
        >
          {{ action.text | translate }}
        </ion-button>
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
    }
    .cards:first-child {
      margin-top: var(--app-gap);
    }
  `,
})
export class ActionButtons {
  readonly actions = input.required<readonly AnalyserAction[]>();
  readonly heading = input('');
  protected readonly tabs = inject(AnalyserTabsProvider);
}
