import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import type { RecordEditor } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { SegmentBar } from '@app/widgets/segment-bar';
import { Tab, TabViews } from '@app/widgets/tab-views';
import { supportsFeeders } from '../feedpause-codes';
import { FeedpauseEditor } from '../feedpause-editor';
import { FeederEditor } from '../feeder-editor';
import { FeederPage } from './feeder';
import { FeedpausePage } from './feedpause';

/** The feed pauses of a controller and, where it knows them, its feeders. */
@Component({
  selector: 'app-feeding-tabs',
  imports: [FeederPage, FeedpausePage, PageHeader, SegmentBar, Tab, TabViews, TranslatePipe],
  providers: [FeedpauseEditor, FeederEditor],
  template: `
    <ion-header [heading]="(hasFeeders ? 'FEEDING.TITLE' : 'FEEDING.FEEDPAUSE.TITLE') | translate">
      <app-segment-bar [segments]="segments()" [(chosen)]="chosen" />
    </ion-header>
    <app-tab-views [chosen]="chosen()">
      <ng-template tab="feedpause"><app-feedpause /></ng-template>
      <ng-template tab="feeder"><app-feeder /></ng-template>
    </app-tab-views>
  `,
})
export class FeedingTabsPage {
  /** The one to begin with. */
  readonly tab = input<'feedpause' | 'feeder'>('feedpause');
  protected readonly chosen = linkedSignal<string>(this.tab);
  protected readonly hasFeeders = supportsFeeders(inject(DEVICE));
  private readonly pauses = inject(FeedpauseEditor);
  private readonly feeders = inject(FeederEditor);

  protected readonly segments = computed(() =>
    this.hasFeeders
      ? [
          { value: 'feedpause', text: 'FEEDING.FEEDPAUSE.TITLE', ...stateOf(this.pauses.rows()) },
          { value: 'feeder', text: 'FEEDING.FEEDER.TITLE', ...stateOf(this.feeders.rows()) },
        ]
      : [],
  );

  constructor() {
    this.pauses.saveAlong(this.feeders.asPart());
  }
}

const stateOf = <T extends object>(rows: readonly (RecordEditor<T> & { readonly form: FieldTree<T> })[]) => ({
  changed: rows.some((row) => row.changed()),
  blocked: rows.some((row) => row.isBlocked(row.form)),
});
