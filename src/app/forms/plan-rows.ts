import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { WritePermissionRequired } from './write-permission-required';

/** The entries of a plan as a table, each with a button to edit it, and below them the one that adds an entry. */
@Component({
  selector: 'app-plan-rows',
  imports: [IonButton, IonIcon, TranslatePipe, WritePermissionRequired],
  template: `
    <div class="group">
      <div>
        @if (rows().length) {
          <table>
            <thead>
              <tr>
                @for (column of columns(); track column) {
                  <th scope="col">{{ column | translate }}</th>
                }
                <td></td>
              </tr>
            </thead>
            <tbody>
              @for (row of rows(); track $index) {
                <tr>
                  @for (cell of row; track $index) {
                    <td class="figure">{{ cell }}</td>
                  }
                  <td>
                    <ion-button
                      fill="clear"
                      writePermissionRequired
                      [attr.aria-label]="(editText() | translate) + ' ' + row[0]"
                      (click)="edit.emit($index)"
                    >
                      <ion-icon slot="icon-only" name="settings-outline" aria-hidden="true" />
                    </ion-button>
                  </td>
                </tr>
              }
            </tbody>
          </table>
        } @else {
          <p>{{ emptyText() | translate }}</p>
        }
        <ion-button expand="full" fill="clear" writePermissionRequired [disabled]="full()" (click)="add.emit()">
          <ion-icon slot="start" name="add" aria-hidden="true" />
          {{ 'SHARED.BUTTONS.ADD' | translate }}
        </ion-button>
      </div>
    </div>
  `,
  styles: `
    :host {
      display: block;
    }
    table {
      width: 100%;
      border-collapse: collapse;
    }
    th,
    td {
      padding: 0 0 0 var(--app-pad);
      text-align: start;
    }
    th {
      padding-block: var(--app-gap);
      color: var(--app-soft);
      font-size: var(--app-text-s);
      font-weight: 400;
    }
    td {
      font-size: var(--app-text-l);
    }
    td:last-child {
      width: 0;
    }
    tbody tr {
      border-top: 1px solid var(--app-line);
    }
    p {
      margin: 0;
      padding: var(--app-pad);
      color: var(--app-soft);
    }
    td ion-button {
      min-width: 3.25rem;
      min-height: 3.25rem;
      margin: 0;
    }
    div > ion-button {
      margin: 0;
      border-top: 1px solid var(--app-line);
    }
  `,
})
export class PlanRows {
  /** The keys of the columns' names, and the cells below them. */
  readonly columns = input.required<readonly string[]>();
  readonly rows = input.required<readonly (readonly string[])[]>();
  /** The keys of what is said of a plan without entries, and of the name of the edit buttons. */
  readonly emptyText = input.required<string>();
  readonly editText = input.required<string>();
  readonly full = input(false);
  readonly add = output();
  readonly edit = output<number>();
}
