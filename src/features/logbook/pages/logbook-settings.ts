/*
 * Lists the user's categories with their colour, type and comment, and opens one modal both for
 * adding a category and for editing the chosen one. The result goes to the shared
 * LogbookTabsProvider, from whose categories the list is drawn again. The page keeps no copy of
 * them and leaves saving to the footer of the surrounding page.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { AddRow, WritePermissionRequired } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { type LogbookCategory, typeOf } from '../logbook-model';
import { LogbookTabsProvider } from '../logbook-tabs.provider';
import { AddEditLogbookSourceModal } from '../pages';

/** The categories that the user has made. */
@Component({
  selector: 'app-logbook-settings',
  imports: [AddRow, IonContent, IonIcon, TranslatePipe, WritePermissionRequired],
  template: `
    <ion-content>
      <div class="page">
        @if (!tabs.categories().length) {
          <p>{{ 'LOGBOOK.VIEW_SETTINGS.NONE' | translate }}</p>
        }
        <div class="group" data-tour="category-list">
          @for (category of tabs.categories(); track category.SourceID) {
            <button type="button" data-tour="category-row" writePermissionRequired (click)="editSource(category)">
              <span class="swatch" [style.background-color]="category.extendedPara.Color"></span>
              <span class="text">
                <span class="name">{{ category.SourceName }}</span>
                <span class="type">{{ 'LOGBOOK.CATEGORY_TYPES.' + typeOf(category).key | translate }}</span>
                <span class="type">{{ category.extendedPara.Comment }}</span>
              </span>
              <ion-icon name="chevron-forward" aria-hidden="true" />
            </button>
          }
          <app-add-row data-tour="category-add" (add)="addSource()" />
        </div>
      </div>
    </ion-content>
  `,
  styleUrl: '../logbook-row.css',
  styles: `
    :host {
      display: contents;
    }
    .swatch {
      flex: none;
      width: 28px;
      height: 28px;
      border: 1px solid var(--app-soft);
      border-radius: 50%;
    }
    .name {
      display: block;
      font-weight: 600;
    }
    .type {
      display: block;
      color: var(--app-soft);
      font-size: var(--app-text-m);
    }
  `,
})
export class LogbookSettingsPage {
  /**
   * Comes from LogbookTabsPage, which provides it for its views, so a category that is changed
   * here changes for the events and the chart as well.
   */
  protected readonly tabs = inject(LogbookTabsProvider);
  private readonly modals = inject(Modals);
  /**
   * A template reaches only members of its class, so the imported function is made one.
   */
  protected readonly typeOf = typeOf;

  /**
   * Without a category to start from, the modal is opened for a new one. Nothing is added when it
   * gives nothing back or 'deleted'.
   */
  protected async addSource(): Promise<void> {
    const added = await this.modals.open(AddEditLogbookSourceModal);
    if (added && added !== 'deleted') this.tabs.addCategory(added);
  }

  /**
   * 'deleted' has to be tested first: as a non-empty string it would also pass the second test and
   * reach changeCategory in place of a category. It removes the category that was handed in.
   */
  protected async editSource(category: LogbookCategory): Promise<void> {
    const edited = await this.modals.open(AddEditLogbookSourceModal, { category });
    if (edited === 'deleted') this.tabs.removeCategory(category);
    else if (edited) this.tabs.changeCategory(edited);
  }
}
