import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { ListPagesBar } from '@app/feature/list-pages-bar';
import { RecordList } from '@app/feature/record-list';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { VariableIlluminationDetailsPage } from '../pages';
import { variableIlluminationsOf } from '../variable-illumination';

/** The variable illuminations of a controller. */
@Component({
  selector: 'app-variable-illumination',
  imports: [IonContent, IonIcon, IonItem, IonLabel, ListPagesBar, PageHeader, TranslatePipe],
  template: `
    <ion-header [heading]="'VARIABLE_ILLUMINATION.TITLE' | translate">
      <app-list-pages [of]="list" />
    </ion-header>
    <ion-content>
      @if (list.isEmpty()) {
        <div class="nothing">
          <ion-icon name="calendar-outline" aria-hidden="true" />
          {{ 'VARIABLE_ILLUMINATION.NONE_INSTALLED' | translate }}
        </div>
      } @else {
        <div class="page">
          <div class="group">
            @for (illumination of list.records(); track illumination.resourceIndex) {
              <div>
                <ion-item button detail (click)="list.open(illumination)">
                  <ion-label>
                    <h2>
                      {{ 'VARIABLE_ILLUMINATION.VARIABLE_ILLUMINATION' | translate }}
                      {{ illumination.resourceIndex + 1 }}
                    </h2>
                  </ion-label>
                </ion-item>
              </div>
            }
          </div>
        </div>
      }
    </ion-content>
  `,
})
export class VariableIlluminationPage {
  protected readonly list = new RecordList(variableIlluminationsOf(inject(DEVICE)), {
    details: VariableIlluminationDetailsPage,
    pageSize: 8,
  });
}
