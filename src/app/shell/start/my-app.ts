import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { StartUp } from './start-up';

/** Shown while a device is being connected, below the alert that says so. */
@Component({
  selector: 'app-my-app',
  imports: [IonContent],
  template: `<ion-content />`,
})
export class MyApp {
  constructor() {
    void inject(StartUp).run();
  }
}
