import { Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { WritePermissionRequired } from './write-permission-required';

/** Names an entry, and opens it to be edited. A button in it stands beside the name and does something with the entry at once. */
@Component({
  selector: 'app-entry-row',
  imports: [IonIcon, WritePermissionRequired],
  template: `
    <button type="button" class="row" writePermissionRequired (click)="edit.emit()">
      <span class="name">
        <strong>{{ name() }}</strong>
        <span>{{ details() }}</span>
      </span>
    </button>
    <span class="beside"><ng-content /></span>
    <ion-icon name="chevron-forward" aria-hidden="true" />
  `,
  styles: `
    :host {
      display: flex;
      /* Large letters leave no room for the button beside the name. */
      flex-wrap: wrap;
      align-items: center;
      justify-content: end;
      min-height: 4.375rem;
      padding-inline-end: var(--app-pad);
    }
    /* The whole row opens the entry, except what stands beside the name, which lies above. */
    .row {
      flex: 1 1 8rem;
      width: auto;
      min-width: 0;
      height: auto;
      padding-inline-end: 0;
    }
    .row::after {
      position: absolute;
      inset: 0;
      content: '';
    }
    .beside {
      z-index: 1;
      flex: none;
    }
    .name {
      display: grid;
    }
    .name span {
      color: var(--app-soft);
      font-size: var(--app-text-m);
      font-variant-numeric: tabular-nums;
    }
    ion-icon {
      pointer-events: none;
      color: var(--app-soft);
    }
  `,
})
export class EntryRow {
  readonly name = input.required<string>();
  readonly details = input('');
  readonly edit = output();
}
