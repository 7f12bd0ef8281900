import { Component, inject, signal } from '@angular/core';
import { BackButton } from '@app/widgets/toolkit';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonItem } from '@ionic/angular/ion-item';
import { IonList } from '@ionic/angular/ion-list';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Navigation } from '@app/navigation/navigation';
import { DetailsPage } from './pages';

/** Opens details, hears of each read through a callback and gets their result. */
@Component({
  selector: 'app-test-list',
  imports: [BackButton, IonButtons, IonContent, IonHeader, IonItem, IonList, IonTitle, IonToolbar],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start"><ion-back-button /></ion-buttons>
        <ion-title>List</ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <output class="shown">shown {{ shown() }}</output>
      <output class="result">{{ result() }}</output>
      <ion-list>
        @for (name of names(); track $index) {
          <ion-item button (click)="open($index)">{{ name }}</ion-item>
        }
      </ion-list>
    </ion-content>
  `,
})
export class List {
  private readonly navigation = inject(Navigation);
  protected readonly shown = signal(0);
  protected readonly result = signal('nothing');
  protected readonly names = signal(Array.from({ length: 60 }, (_, index) => `Item ${index}`));

  ionViewWillEnter(): void {
    this.shown.update((count) => count + 1);
  }

  protected async open(index: number): Promise<void> {
    const onSave = (name: string) => this.names.update((names) => names.with(index, name));
    this.result.set((await this.navigation.push(DetailsPage, { index, onSave })) ?? 'nothing');
  }
}
