import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { filter, take } from 'rxjs';
import { DetailsPage } from '@app/feature/details-page';
import { DeviceChart } from '@app/feature/device-chart';
import { PageHeader } from '@app/widgets/page-header';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
import { AnalyserTabsProvider } from '../analyser-tabs.provider';
import { IonWardenControlPage } from './ion-warden-control';
import type { IonWardenPara } from './ion-warden-model';
import { IonWardenSettingsPage } from './ion-warden-settings';
import { IonWardenTabsProvider } from './ion-warden-tabs.provider';
import { IonWardenTour } from './ion-warden-tour';

const TOURED = ['settings', 'control'] as const;

/** The analyser of ions: what it measures and how, what is right for the tank, and what it has measured. */
@Component({
  selector: 'app-ion-warden-tabs',
  imports: [
    DeviceChart,
    IonButton,
    IonButtons,
    IonIcon,
    IonWardenControlPage,
    IonWardenSettingsPage,
    PageHeader,
    Tab,
    TabBar,
    TabViews,
    TranslatePipe,
  ],
  providers: [IonWardenTabsProvider, { provide: AnalyserTabsProvider, useExisting: IonWardenTabsProvider }],
  template: `
    <ion-header
      [heading]="'WARDEN.ION_WARDEN.TITLE' | translate"
      [knowledgeBase]="'URLS.KNOWLEDGEBASE.PAGE_IONW' | translate"
    >
      @if (explained(); as tab) {
        <ion-buttons slot="end">
          <ion-button [attr.aria-label]="'WARDEN.ION_WARDEN.TOUR.HELP' | translate" (click)="tour.explain(tab)">
            <ion-icon slot="icon-only" name="help-circle-outline" aria-hidden="true" />
          </ion-button>
        </ion-buttons>
      }
      <app-tab-bar [of]="views" />
    </ion-header>
    <app-tab-views #views [(chosen)]="tab">
      <ng-template tab="WARDEN.GENERAL.VIEW_SETTINGS" name="settings" icon="settings-outline" [form]="editor.settings">
        <app-ion-warden-settings />
      </ng-template>
      <ng-template
        tab="WARDEN.GENERAL.VIEW_CONTROL_ALARMS"
        name="control"
        icon="calendar-outline"
        [form]="editor.control"
        [state]="{ disabled: !editor.copy().enabled }"
      >
        <app-ion-warden-control />
      </ng-template>
      @if (editor.hasChart) {
        <ng-template tab="GRAPH.TITLE" [state]="editor.chart()">
          <app-device-chart kind="ionWarden" [editor]="editor" />
        </ng-template>
      }
    </app-tab-views>
  `,
})
export class IonWardenTabsPage extends DetailsPage<IonWardenPara> {
  protected readonly editor = inject(IonWardenTabsProvider);
  protected readonly tab = signal('settings');
  /** The chart tells its story itself. */
  protected readonly explained = computed(() => TOURED.find((tab) => tab === this.tab()));
  protected readonly tour = new IonWardenTour(this.editor, (tab) => this.tab.set(tab));

  constructor() {
    super();
    // Before the page shows its settings there is nothing to explain.
    toObservable(this.editor.known)
      .pipe(filter(Boolean), take(1), takeUntilDestroyed())
      .subscribe(() => this.tour.begin());
  }
}
