import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
import { knowsFeeders } from '@core/model/device-abilities';
import { FeedpauseEditor } from '../feedpause-editor';
import { FeederEditor } from '../feeder-editor';
import { FeederPage } from './feeder';
import { FeedpausePage } from './feedpause';

/** The feed pauses of a controller and, where it knows them, its feeders. */
@Component({
  selector: 'app-feeding-tabs',
  imports: [FeederPage, FeedpausePage, PageHeader, Tab, TabBar, TabViews, TranslatePipe],
  providers: [FeedpauseEditor, FeederEditor],
  template: `
    <ion-header [heading]="(hasFeeders ? 'FEEDING.TITLE' : 'FEEDING.FEEDPAUSE.TITLE') | translate">
      <app-tab-bar [of]="views" />
    </ion-header>
    <app-tab-views #views [(chosen)]="chosen">
      <ng-template tab="FEEDING.FEEDPAUSE.TITLE" name="feedpause" [form]="pauseForms()">
        <app-feedpause />
      </ng-template>
      @if (hasFeeders) {
        <ng-template tab="FEEDING.FEEDER.TITLE" name="feeder" [form]="feederForms()">
          <app-feeder />
        </ng-template>
      }
    </app-tab-views>
  `,
})
export class FeedingTabsPage {
  /** The one to begin with. */
  readonly tab = input<'feedpause' | 'feeder'>('feedpause');
  protected readonly chosen = linkedSignal<string>(this.tab);
  protected readonly hasFeeders = knowsFeeders(inject(DEVICE));
  private readonly pauses = inject(FeedpauseEditor);
  private readonly feeders = inject(FeederEditor);
  protected readonly pauseForms = computed(() => this.pauses.rows().map(({ form }) => form));
  protected readonly feederForms = computed(() => this.feeders.rows().map(({ form }) => form));

  constructor() {
    this.pauses.saveAlong(this.feeders.asPart());
  }
}
