import { Component, inject, input, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import type { Visit } from '@app/navigation/navigation';
import { StartUp } from './start-up';

/** Shown while a device is being connected, below the alert that says so. */
@Component({
  selector: 'app-my-app',
  imports: [IonContent],
  template: `<ion-content />`,
})
export class MyApp implements OnInit {
  /** The device that the user has chosen; without it the default one. */
  readonly device = input<number>();
  /** What opens then in place of the board. */
  readonly pages = input<Visit[]>();
  private readonly startUp = inject(StartUp);

  ngOnInit(): void {
    void this.startUp.run(this.device(), this.pages());
  }
}
