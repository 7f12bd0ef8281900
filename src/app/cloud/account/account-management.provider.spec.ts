import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { beforeEach, expect, it } from 'vitest';
import { SettingsProvider } from '@app/services/settings';
import en from '@app/texts/en.json';
import { Cloud, encipher } from '@simulator/cloud';
import { cloudBeside } from '../../../../tests/cloud-beside';
import { AccountManagementProvider, isSecure } from './account-management.provider';

let cloud: Cloud;
let settings: Record<string, string>;
let account: AccountManagementProvider;

beforeEach(() => {
  cloud = new Cloud();
  settings = { Language: 'zh', MyQuarvUser: 'anna@example.com', MyQuarvPassphrase: encipher('Reef2025') };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService({ lang: 'en' }),
      cloudBeside(cloud),
      { provide: SettingsProvider, useValue: { allSettings: () => settings, accept: () => undefined } },
    ],
  });
  TestBed.inject(TranslateService).setTranslation('en', en);
  account = TestBed.inject(AccountManagementProvider);
});

/** What people read when it fails. */
const failure = (call: Promise<unknown>) =>
  call.then(
    () => 'done',
    (error) => account.getErrorText(error),
  );
const login = (authUserName: string, passphrase: string) => ({
  authUserName,
  authPassphrase: account.encryptPassphrase(passphrase),
});

it.each([
  ['Reef25', true],
  ['reef25', false],
  ['REEF25', false],
  ['Reefff', false],
  ['Ree25', false],
  ['Reef25\n', false],
  ['Größe 25 €', true],
  ['', false],
])('takes the passphrase %j: %s', (passphrase, isTaken) => {
  expect(isSecure(passphrase)).toBe(isTaken);
  if (isTaken) expect(account.encryptPassphrase(passphrase)).toBe(encipher(passphrase));
});

it('leads from a registration over a forgotten passphrase to a profile and its end', async () => {
  const UserName = 'eva@example.com';
  const code = () => cloud.sentCodes.at(-1)!.code;
  const profile = await account.register(UserName, 'Nano2026');
  expect(await account.getAuthentication(login(UserName, 'Nano2026'))).toBe(false);
  await account.setApplicationUser({ ...profile, PasswordHash: 'x', City: 'Kiel' }, login(UserName, 'Nano2026'));
  await account.registerCodeVerify(UserName, code());
  await account.passphraseChangeCodeSend(UserName);
  await account.passphraseChangeCodeVerify(UserName, 'Nano2027', code());
  expect(await account.getAuthentication(login(UserName, 'Nano2027'))).toBe(true);

  settings = { MyQuarvUser: UserName, MyQuarvPassphrase: account.encryptPassphrase('Nano2027') };
  expect(await account.getApplicationUser()).toEqual({ UserName, Email: UserName, City: 'Kiel' });
  await account.passphraseChange({ passphraseCurrent: 'Nano2027', passphraseNew: 'Nano2028' });
  settings = { ...settings, MyQuarvPassphrase: account.encryptPassphrase('Nano2028') };
  await account.delete();
  expect(await failure(account.getApplicationUser())).toContain('login details');
});

it('says why something was refused, without asking the cloud for what can be seen before', async () => {
  const UserName = 'anna@example.com';
  expect(await failure(account.register('', 'x'))).toBe('Please enter a username.');
  expect(await failure(account.passphraseChange({ passphraseNew: 'reef25' }))).toContain('password policy');
  expect(cloud.requests).toEqual([]);

  expect(await failure(account.register(UserName, 'Reef2025'))).toContain('already been created');
  expect(await failure(account.registerCodeSend(UserName))).toContain('already been verified');
  expect(cloud.requests.at(-1)!['X-ActionParams']).toMatchObject({ i18n: 'zh-CN' });
  await account.passphraseChangeCodeSend(UserName);
  expect(await failure(account.passphraseChangeCodeSend(UserName))).toContain('You must wait');
  const pair = { passphraseCurrent: 'wrong', passphraseNew: 'Reef2026' };
  expect(await failure(account.passphraseChange(pair))).toBe('The entered password is incorrect.');

  cloud.faults['delete'] = [{ noData: true }, { fails: true }];
  for (let i = 0; i < 2; i++) expect(await failure(account.delete())).toContain('unexpected error');
});
