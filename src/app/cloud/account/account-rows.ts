import { Component, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { RowGroup, TextRow } from '@app/forms';
import { MarkupText } from '@app/widgets/markup-text';
import type { AccountEntry } from './account-entry';

/** A new passphrase, typed twice, and what it has to hold. Rows inside stand above it. */
@Component({
  selector: 'app-new-passphrase-rows',
  imports: [MarkupText, RowGroup, TextRow],
  template: `
    <app-row-group>
      <ng-content />
      <app-text-row label="APP.MODAL_MYQUARV_LOGIN.PASSWORD_NEW" type="password" [field]="form().passphraseNew" />
      <app-text-row label="APP.MODAL_MYQUARV_LOGIN.PASSWORD_REPEAT" type="password" [field]="form().passphraseRepeat" />
    </app-row-group>
    <div class="notes" markup="APP.MODAL_MYQUARV_LOGIN.PASSWORD_POLICY"></div>
  `,
  styles: `
    :host {
      display: block;
    }
    .notes {
      margin: var(--app-pad) 0;
      color: var(--app-soft);
      font-size: var(--app-text-m);
      line-height: 1.4;
    }
  `,
})
export class NewPassphraseRows {
  readonly form = input.required<FieldTree<AccountEntry>>();
}

/** What people tell of themselves, if they like. */
@Component({
  selector: 'app-profile-rows',
  imports: [RowGroup, TextRow],
  template: `
    <app-row-group>
      <app-text-row label="APP_SETTINGS.MYQUARV_USER_DATA.FIRSTNAME" [field]="form().FirstName" />
      <app-text-row label="APP_SETTINGS.MYQUARV_USER_DATA.LASTNAME" [field]="form().LastName" />
      <app-text-row label="APP_SETTINGS.MYQUARV_USER_DATA.CITY" [field]="form().City" />
      <app-text-row label="APP_SETTINGS.MYQUARV_USER_DATA.COUNTRY" [field]="form().Country" />
    </app-row-group>
  `,
})
export class ProfileRows {
  readonly form = input.required<FieldTree<AccountEntry>>();
}
