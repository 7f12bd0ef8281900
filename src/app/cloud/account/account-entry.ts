import { required, schema, type SchemaPath, type SchemaPathTree, validate } from '@angular/forms/signals';
import { emailAddress } from '@app/forms';
import type { User } from '../cloud-actions';
import { isSecure } from './account-management.provider';

/** What people tell of themselves, if they like. */
export const PROFILE = ['FirstName', 'LastName', 'City', 'Country'] as const;
export type Profile = Required<Pick<User, (typeof PROFILE)[number]>>;

/** What people enter about their account. Each step asks for a part of it. */
export interface AccountEntry extends Profile {
  UserName: string;
  /** The one that holds. */
  passphrase: string;
  passphraseNew: string;
  passphraseRepeat: string;
  agreement: boolean;
  /** From the e-mail. */
  code: string;
}

export const NO_ENTRY: AccountEntry = {
  UserName: '',
  passphrase: '',
  passphraseNew: '',
  passphraseRepeat: '',
  agreement: false,
  code: '',
  FirstName: '',
  LastName: '',
  City: '',
  Country: '',
};

export const signInRules = schema<AccountEntry>((row) => {
  userName(row.UserName);
  required(row.passphrase);
});
export const addressRules = schema<AccountEntry>((row) => userName(row.UserName));
export const registrationRules = schema<AccountEntry>((row) => {
  userName(row.UserName);
  newPassphrase(row);
  validate(row.agreement, ({ value }) => (value() ? undefined : { kind: 'required' }));
});
export const confirmationRules = schema<AccountEntry>((row) => required(row.code));
export const resetRules = schema<AccountEntry>((row) => {
  required(row.code);
  newPassphrase(row);
});
export const changeRules = schema<AccountEntry>((row) => {
  required(row.passphrase);
  newPassphrase(row);
});

function userName(row: SchemaPath<string>): void {
  required(row);
  emailAddress(row);
}

function newPassphrase(row: SchemaPathTree<AccountEntry>): void {
  required(row.passphraseNew);
  validate(row.passphraseNew, ({ value }) => (isSecure(value()) ? undefined : { kind: 'passphrase' }));
  required(row.passphraseRepeat);
  validate(row.passphraseRepeat, ({ value, valueOf }) =>
    value() === valueOf(row.passphraseNew) ? undefined : { kind: 'notTheSame' },
  );
}
