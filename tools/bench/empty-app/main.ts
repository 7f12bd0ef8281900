import { Component } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { provideIonicAngular } from '@ionic/angular/provide';
import { IonApp } from '@ionic/angular/ion-app';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';

/** What the app's start is compared with: the same toolkit, and nothing to do. */
@Component({
  selector: 'app-root',
  imports: [IonApp, IonContent, IonHeader, IonTitle, IonToolbar],
  template: `
    <ion-app>
      <ion-header>
        <ion-toolbar><ion-title>Empty</ion-title></ion-toolbar>
      </ion-header>
      <ion-content><span class="figure">0</span></ion-content>
    </ion-app>
  `,
})
class EmptyApp {}

void bootstrapApplication(EmptyApp, { providers: [provideIonicAngular()] });
