import { Component, inject, input, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { BackButton } from '@app/widgets/toolkit';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonInput } from '@ionic/angular/ion-input';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Modals } from '@app/navigation/modals';
import { Navigation, askBeforeLeaving } from '@app/navigation/navigation';
import { DetailsPage, PickModal } from './pages';

/** Holds an edit that can be lost, gives a result, and opens modals and further details. */
@Component({
  selector: 'app-test-details',
  imports: [FormsModule, BackButton, IonButton, IonButtons, IonContent, IonHeader, IonInput, IonTitle, IonToolbar],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start"><ion-back-button /></ion-buttons>
        <ion-title>Details {{ index() }}</ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <ion-button (click)="save()">Save</ion-button>
      <ion-button (click)="more()">More</ion-button>
      <ion-button (click)="pick()">Pick</ion-button>
      <output class="picked">{{ picked() }}</output>
      <div style="height: 900px"></div>
      <ion-input label="Name" [(ngModel)]="name" />
      <div style="height: 2000px"></div>
    </ion-content>
  `,
})
export class Details {
  declare readonly result?: string;
  readonly index = input(0);
  readonly onSave = input<(name: string) => void>();
  private readonly navigation = inject(Navigation);
  private readonly modals = inject(Modals);
  protected readonly picked = signal('');
  protected name = '';

  constructor() {
    askBeforeLeaving(() => this.name !== '');
  }

  protected async save(): Promise<void> {
    const name = this.name;
    this.onSave()?.(name);
    this.name = '';
    await this.navigation.back(`saved ${name}`);
  }

  protected more(): void {
    void this.navigation.push(DetailsPage, { index: this.index() + 100 });
  }

  protected async pick(): Promise<void> {
    this.picked.set((await this.modals.open(PickModal, { title: `Pick for ${this.index()}` })) ?? 'none');
  }
}
