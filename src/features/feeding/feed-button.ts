import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { DeviceTasks } from '@app/feature/device-tasks';
import { WritePermissionRequired } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { feedingsOf, REST } from './feeder.provider';

/** Makes a feeder feed at once, and then rests, on board and page alike. */
@Component({
  selector: 'app-feed-button',
  imports: [IonButton, TranslatePipe, WritePermissionRequired],
  template: `
    <ion-button
      expand="block"
      fill="outline"
      writePermissionRequired
      [disabled]="feedings.isActive(index())"
      (click)="startFeeder()"
    >
      {{ 'FEEDING.FEEDER.BTN_FEED_NOW' | translate }}
    </ion-button>
  `,
  styles: ':host { display: block; }',
})
export class FeedButton {
  readonly index = input.required<number>();
  private readonly tasks = inject(DeviceTasks);
  protected readonly feedings = feedingsOf(inject(DEVICE));

  protected startFeeder(): void {
    this.feedings.start(this.index(), REST).pipe(this.tasks.quietly()).subscribe();
  }
}
