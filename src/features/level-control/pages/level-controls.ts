import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { ListPagesBar } from '@app/feature/list-pages-bar';
import { RecordList } from '@app/feature/record-list';
import { DEVICE } from '@app/services/current-device';
import { LevelControlRow } from '../level-control-row';
import { levelControlsOf } from '../level.provider';
import { LevelControlsSettingsPage } from '../pages';

/** The level controls of a device, with what they do now. */
@Component({
  selector: 'app-level-controls',
  imports: [IonContent, LevelControlRow, ListPagesBar, TranslatePipe],
  template: `
    <app-list-pages [of]="list" />
    <ion-content>
      @if (list.isEmpty()) {
        <p class="nothing">{{ 'LEVEL_CONTROLS.NONE_INSTALLED' | translate }}</p>
      } @else {
        <div class="page">
          <div class="group">
            @for (control of list.records(); track control.resourceIndex) {
              <app-level-control-row chevron [control]="control" (details)="list.open(control)" />
            }
            @for (place of list.awaited(); track place.resourceIndex) {
              <div class="place"></div>
            }
          </div>
        </div>
      }
    </ion-content>
  `,
  styles: `
    :host {
      display: contents;
    }
    app-level-control-row {
      padding-inline: var(--app-pad);
    }
    .place {
      min-height: 101px;
    }
  `,
})
export class LevelControls {
  protected readonly list = new RecordList(levelControlsOf(inject(DEVICE)), {
    details: LevelControlsSettingsPage,
    pageSize: 6,
  });
}
