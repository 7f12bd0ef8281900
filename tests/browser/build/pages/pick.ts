import { Component, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Modals } from '@app/navigation/modals';
import { PickModal } from './pages';

@Component({
  selector: 'app-test-pick',
  imports: [IonButton, IonContent, IonHeader, IonTitle, IonToolbar],
  template: `
    <ion-header>
      <ion-toolbar
        ><ion-title>{{ title() }}</ion-title></ion-toolbar
      >
    </ion-header>
    <ion-content>
      <ion-button (click)="modals.close('chosen')">Choose</ion-button>
      <ion-button (click)="deeper()">Deeper</ion-button>
      <output class="deeper">{{ answer() }}</output>
    </ion-content>
  `,
})
export class Pick {
  declare readonly result?: string;
  readonly title = input('');
  protected readonly modals = inject(Modals);
  protected readonly answer = signal('');

  protected async deeper(): Promise<void> {
    this.answer.set((await this.modals.open(PickModal, { title: 'Second' })) ?? 'none');
  }
}
