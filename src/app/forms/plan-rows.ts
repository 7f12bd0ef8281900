import { Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { WritePermissionRequired } from './write-permission-required';
import { AddRow } from './add-row';

/** The entries of a plan, each a button that opens it, in columns; and below them the one that adds an entry. */
@Component({
  selector: 'app-plan-rows',
  imports: [AddRow, IonIcon, TranslatePipe, WritePermissionRequired],
  template: `
    <div class="group">
      @if (rows().length) {
        <div class="entries" [style.--columns]="columns().length">
          <div class="names" aria-hidden="true">
            @for (column of columns(); track column) {
              <span>{{ column | translate }}</span>
            }
          </div>
          @for (row of rows(); track $index) {
            <button type="button" writePermissionRequired (click)="edit.emit($index)">
              @for (cell of row; track $index) {
                <span class="spoken">{{ columns()[$index]! | translate }}</span>
                <span class="figure">{{ cell }}</span>
              }
              <ion-icon name="chevron-forward" aria-hidden="true" />
            </button>
          }
        </div>
      } @else {
        <p>{{ emptyText() | translate }}</p>
      }
      <app-add-row [disabled]="full()" (add)="add.emit()" />
    </div>
  `,
  styles: `
    :host {
      display: block;
    }
    .entries {
      display: grid;
      grid-template-columns: repeat(var(--columns), 1fr) auto;
    }
    .names,
    button {
      display: grid;
      grid-column: 1 / -1;
      grid-template-columns: subgrid;
      align-items: center;
      gap: var(--app-gap);
      min-height: var(--app-row-height);
      padding: 4px var(--app-pad);
    }
    .names {
      min-height: 0;
      padding-block: var(--app-gap);
      color: var(--app-soft);
      font-size: var(--app-text-s);
    }
    button {
      border-top: 1px solid var(--app-line);
      background: none;
      color: inherit;
      font-size: var(--app-text-l);
      text-align: start;
    }
    button:active {
      background: var(--app-inset);
    }
    button ion-icon {
      color: var(--app-soft);
    }
    /* Large letters leave three columns no room for whole words. */
    @container (width < 18rem) {
      .entries {
        grid-template-columns: repeat(var(--columns), minmax(0, 1fr)) auto;
      }
      .names {
        font-size: min(var(--app-text-s), 5cqi);
      }
      span {
        hyphens: auto;
        overflow-wrap: anywhere;
      }
    }
  `,
})
export class PlanRows {
  /** The keys of the columns' names, and the cells below them. */
  readonly columns = input.required<readonly string[]>();
  readonly rows = input.required<readonly (readonly string[])[]>();
  /** The key of what is said of a plan without entries. */
  readonly emptyText = input.required<string>();
  readonly full = input(false);
  readonly add = output();
  readonly edit = output<number>();
}
