import { Component, Injectable, inject, input, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { BackButton } from '@app/widgets/toolkit';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonInput } from '@ionic/angular/ion-input';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonTabBar } from '@ionic/angular/ion-tab-bar';
import { IonTabButton } from '@ionic/angular/ion-tab-button';
import { IonTab } from '@ionic/angular/ion-tab';
import { IonTabs } from '@ionic/angular/ion-tabs';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Navigation, askBeforeLeaving } from '@app/navigation/navigation';
import { GroupPage } from './pages';

/** What the tabs of one visit share. */
@Injectable()
export class GroupProvider {
  readonly changed = signal<Record<string, boolean>>({});

  constructor() {
    askBeforeLeaving(() => Object.values(this.changed()).some(Boolean));
  }

  mark(tab: string, changed: boolean): void {
    this.changed.update((all) => ({ ...all, [tab]: changed }));
  }
}

@Component({
  selector: 'app-test-group-tab',
  imports: [FormsModule, IonButton, IonContent, IonInput],
  template: `
    <ion-content>
      <ion-input [label]="'Edit ' + name()" [(ngModel)]="text" (ngModelChange)="group.mark(name(), text !== '')" />
      <ion-button (click)="again()">Again</ion-button>
    </ion-content>
  `,
  styles: ':host { display: contents }',
})
export class GroupTab {
  readonly name = input.required<string>();
  protected readonly group = inject(GroupProvider);
  private readonly navigation = inject(Navigation);
  protected text = '';

  protected again(): void {
    void this.navigation.push(GroupPage, { index: 8 });
  }
}

@Component({
  selector: 'app-test-group',
  imports: [
    GroupTab,
    BackButton,
    IonBadge,
    IonButtons,
    IonHeader,
    IonLabel,
    IonTab,
    IonTabBar,
    IonTabButton,
    IonTabs,
    IonTitle,
    IonToolbar,
  ],
  providers: [GroupProvider],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start"><ion-back-button /></ion-buttons>
        <ion-title>Group {{ index() }}</ion-title>
      </ion-toolbar>
    </ion-header>
    <div class="tabs">
      <ion-tabs (ionTabsDidChange)="select($event.tab)">
        <ion-tab-bar slot="top">
          @for (tab of tabs; track tab) {
            <ion-tab-button [tab]="tab">
              <ion-label>{{ tab }}</ion-label>
              @if (group.changed()[tab]) {
                <ion-badge>*</ion-badge>
              }
            </ion-tab-button>
          }
        </ion-tab-bar>
        @for (tab of tabs; track tab) {
          <ion-tab [tab]="tab">
            @if (opened()[tab]) {
              <app-test-group-tab [name]="tab" />
            }
          </ion-tab>
        }
      </ion-tabs>
    </div>
  `,
  styles: '.tabs { position: relative; flex: 1 }',
})
export class Group {
  readonly index = input(0);
  protected readonly group = inject(GroupProvider);
  protected readonly tabs = ['settings', 'plan'];
  protected readonly opened = signal<Record<string, boolean>>({});

  protected select(tab: string): void {
    this.opened.update((opened) => ({ ...opened, [tab]: true }));
  }
}
