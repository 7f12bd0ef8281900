import { inject, Injectable, signal } from '@angular/core';
import { cbc } from '@noble/ciphers/aes.js';
import { utf8ToBytes } from '@noble/ciphers/utils.js';
import { TranslateService } from '@ngx-translate/core';
import { SettingsProvider } from '@app/services/settings';
import { CONSTANTS } from '@core/model/constants';
import type { Action, ParametersOf, PassphrasePair, User } from '../cloud-actions';
import { ApiResult, type AuthParams, CloudClient, CloudError } from '../cloud-client';

/** What the cloud refuses to do with an account, by its numbers. Other kinds of action have other reasons for some of them. */
const REFUSALS: Record<number, string> = {
  [ApiResult.authenticationFailure]: 'AUTHENTICATION_FAILURE',
  902: 'ACCESS_NOT_ALLOWED',
  991: 'ACCOUNT_ALREADY_CONFIRMED',
  992: 'ACTION_COOLDOWN',
  [ApiResult.accountNotConfirmed]: 'ACCOUNT_NOT_CONFIRMED',
  994: 'CODE_INVALID',
  995: 'PASSPHRASE_INCORRECT',
  996: 'PASSPHRASE_INSECURE',
  997: 'USER_EXISTS',
  999: 'USER_NOT_EXISTENT',
};

/** The app itself has refused what was entered; the message is the key of the text that says why. */
class EntryError extends Error {
  constructor(override readonly message: 'USERNAME_REQUIRED' | 'PASSPHRASE_INSECURE') {
    super(message);
  }
}

/** The cloud takes no passphrase that is easier to guess. */
export const isSecure = (passphrase: string): boolean => /^(?=.*\d)(?=.*[a-z])(?=.*[A-Z]).{6,}$/.test(passphrase);

/** The user's account at the cloud. Every call fails with what `getErrorText` puts into words. */
@Injectable({ providedIn: 'root' })
export class AccountManagementProvider {
  private readonly client = inject(CloudClient);
  private readonly settings = inject(SettingsProvider);
  private readonly translate = inject(TranslateService);

  /** Whether the user has entered the code from the first e-mail, as far as the cloud has told. */
  readonly isConfirmed = signal(true);

  /** Creates an account, to whose address the cloud then sends a code. Returns the profile so far. */
  async register(UserName: string, PasswordHash: string): Promise<User> {
    checkName(UserName);
    checkPassphrase(PasswordHash);
    await this.ask('register', { applicationUser: { UserName, PasswordHash, Email: UserName } });
    return { UserName, Email: UserName };
  }

  async registerCodeSend(UserName: string): Promise<void> {
    checkName(UserName);
    await this.ask('registerCodeSend', { applicationUser: { UserName }, i18n: this.language() });
  }

  async registerCodeVerify(UserName: string, code: string): Promise<void> {
    checkName(UserName);
    await this.ask('registerCodeVerify', { applicationUser: { UserName }, code });
  }

  async passphraseChangeCodeSend(UserName: string): Promise<void> {
    checkName(UserName);
    await this.ask('passphraseChangeCodeSend', { applicationUser: { UserName }, i18n: this.language() });
  }

  async passphraseChangeCodeVerify(UserName: string, passphraseNew: string, code: string): Promise<void> {
    checkName(UserName);
    await this.ask('passphraseChangeCodeVerify', {
      applicationUser: { UserName },
      passphrasePair: { passphraseNew },
      code,
    });
  }

  async passphraseChange(passphrasePair: PassphrasePair): Promise<void> {
    checkPassphrase(passphrasePair.passphraseNew);
    await this.ask('passphraseChange', { applicationUser: this.user(), passphrasePair });
  }

  /** Whoever has just registered hands over the login, which the settings don't know yet. */
  async setApplicationUser(user: User, login?: AuthParams): Promise<void> {
    checkName(user.UserName);
    await this.ask('setApplicationUser', { applicationUser: { ...user, PasswordHash: undefined } }, login);
  }

  getApplicationUser(): Promise<User> {
    return this.ask('getApplicationUser', { applicationUser: this.user() });
  }

  /** Deletes the account with all that the cloud keeps of it. */
  async delete(): Promise<void> {
    const answer = await this.ask('delete', { applicationUser: this.user() });
    if (answer !== 'OK') throw new CloudError('delete', ApiResult.ERROR);
  }

  /** Checks a login, and tells whether its account is confirmed. */
  async getAuthentication(login: AuthParams): Promise<boolean> {
    return (await this.client.send('getAuthentication', {}, login)).isConfirmed;
  }

  /** A passphrase as it is stored and sent. The same one always gives the same text. */
  encryptPassphrase(passphrase: string): string {
    const key = utf8ToBytes(CONSTANTS.MYQUARV_CIPHER_KEY);
    return btoa(String.fromCharCode(...cbc(key, key).encrypt(utf8ToBytes(passphrase))));
  }

  /** The last part of the key of the text for a failure. */
  getError(failure: unknown): string {
    if (failure instanceof EntryError) return failure.message;
    return (failure instanceof CloudError && REFUSALS[failure.status]) || 'UNKNOWN';
  }

  getErrorText(failure: unknown): string {
    return this.translate.instant(`APP.MYQUARV_API_ERRORS.${this.getError(failure)}`);
  }

  /** Everything but the check of a login is answered with data, were it only "OK". */
  private async ask<A extends Action>(action: A, parameters: ParametersOf<A>, login?: AuthParams) {
    const { data } = await this.client.send(action, parameters, login);
    if (data === undefined) throw new CloudError(action, ApiResult.ERROR);
    return data;
  }

  private user(): User {
    return { UserName: this.settings.allSettings().MyQuarvUser ?? '' };
  }

  /** That of the e-mails with the codes. */
  private language(): string | null {
    const { Language = null } = this.settings.allSettings();
    return Language === 'zh' ? 'zh-CN' : Language;
  }
}

function checkName(userName: string): void {
  if (!userName) throw new EntryError('USERNAME_REQUIRED');
}

function checkPassphrase(passphrase: string): void {
  if (!isSecure(passphrase)) throw new EntryError('PASSPHRASE_INSECURE');
}
