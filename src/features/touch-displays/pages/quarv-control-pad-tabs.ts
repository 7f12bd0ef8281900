import { Component, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PageHeader } from '@app/widgets/page-header';
import { SegmentBar } from '@app/widgets/segment-bar';
import { Tab, TabViews } from '@app/widgets/tab-views';
import { ControlPadTabsProvider } from '../control-pad-tabs.provider';
import { QuarvControlPadDesign } from './quarv-control-pad-design';
import { QuarvControlPadGeneral } from './quarv-control-pad-general';

/** The display with keys that belongs to a controller: how it behaves, and how it looks. */
@Component({
  selector: 'app-quarv-control-pad-tabs',
  imports: [PageHeader, QuarvControlPadDesign, QuarvControlPadGeneral, SegmentBar, Tab, TabViews, TranslatePipe],
  providers: [ControlPadTabsProvider],
  template: `
    <ion-header [heading]="'QUARV_CONTROL_PAD.TITLE' | translate">
      <app-segment-bar [segments]="editor.segments()" [(chosen)]="tab" />
    </ion-header>
    <app-tab-views [chosen]="tab()">
      <ng-template tab="general"><app-quarv-control-pad-general /></ng-template>
      <ng-template tab="design"><app-quarv-control-pad-design /></ng-template>
    </app-tab-views>
  `,
})
export class QuarvControlPadTabsPage {
  protected readonly editor = inject(ControlPadTabsProvider);
  protected readonly tab = signal('general');

  constructor() {
    this.editor.readPage();
  }
}
