import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { filter, take } from 'rxjs';
import { DetailsPage } from '@app/feature/details-page';
import { PageHeader } from '@app/widgets/page-header';
import { SegmentBar } from '@app/widgets/segment-bar';
import { Tab, TabViews } from '@app/widgets/tab-views';
import { AnalyserTabsProvider } from '../analyser-tabs.provider';
import { IonWardenControlPage } from './ion-warden-control';
import type { IonWardenPara } from './ion-warden-model';
import { IonWardenSettingsPage } from './ion-warden-settings';
import { IonWardenTabsProvider } from './ion-warden-tabs.provider';
import { IonWardenTour } from './ion-warden-tour';

/** The analyser of ions: what it measures and how, and what is right for the tank. */
@Component({
  selector: 'app-ion-warden-tabs',
  imports: [
    IonButton,
    IonButtons,
    IonIcon,
    IonWardenControlPage,
    IonWardenSettingsPage,
    PageHeader,
    SegmentBar,
    Tab,
    TabViews,
    TranslatePipe,
  ],
  providers: [IonWardenTabsProvider, { provide: AnalyserTabsProvider, useExisting: IonWardenTabsProvider }],
  template: `
    <ion-header
      [heading]="'WARDEN.ION_WARDEN.TITLE' | translate"
      [knowledgeBase]="'URLS.KNOWLEDGEBASE.PAGE_IONW' | translate"
    >
      <ion-buttons slot="end">
        <ion-button
          [attr.aria-label]="'WARDEN.ION_WARDEN.TOUR.HELP' | translate"
          (click)="tour.explain(tab() === 'control' ? 'control' : 'settings')"
        >
          <ion-icon slot="icon-only" name="help-circle-outline" aria-hidden="true" />
        </ion-button>
      </ion-buttons>
      <app-segment-bar [segments]="editor.segments()" [(chosen)]="tab" />
    </ion-header>
    <app-tab-views [chosen]="tab()">
      <ng-template tab="settings"><app-ion-warden-settings /></ng-template>
      <ng-template tab="control"><app-ion-warden-control /></ng-template>
    </app-tab-views>
  `,
})
export class IonWardenTabsPage extends DetailsPage<IonWardenPara> {
  protected readonly editor = inject(IonWardenTabsProvider);
  protected readonly tab = signal('settings');
  protected readonly tour = new IonWardenTour(this.editor, (tab) => this.tab.set(tab));

  constructor() {
    super();
    // Before the page shows its settings there is nothing to explain.
    toObservable(this.editor.known)
      .pipe(filter(Boolean), take(1), takeUntilDestroyed())
      .subscribe(() => this.tour.begin());
  }
}
