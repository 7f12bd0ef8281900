import { Component, Injectable, inject, input, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonInput } from '@ionic/angular/ion-input';
import { Navigation, askBeforeLeaving } from '@app/navigation/navigation';
import { PageHeader } from '@app/widgets/page-header';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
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
  imports: [GroupTab, PageHeader, Tab, TabBar, TabViews],
  providers: [GroupProvider],
  template: `
    <ion-header [heading]="'Group ' + index()"><app-tab-bar [of]="views" /></ion-header>
    <app-tab-views #views>
      @for (name of ['settings', 'plan']; track name) {
        <ng-template [tab]="name" [state]="{ changed: group.changed()[name] }">
          <app-test-group-tab [name]="name" />
        </ng-template>
      }
    </app-tab-views>
  `,
})
export class Group {
  readonly index = input(0);
  protected readonly group = inject(GroupProvider);
}
