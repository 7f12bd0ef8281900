import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { expect, it, vi } from 'vitest';
import { Modals } from '@app/navigation/modals';
import { Navigation } from '@app/navigation/navigation';
import { Alerts } from '@app/services/alerts';
import { LoggingProvider } from '@app/services/logging';
import { OverlaysProvider } from '@app/services/overlays';
import { SettingsProvider } from '@app/services/settings';
import { Restart } from '@app/shell/restart';
import { KeyValueStore } from '@platform/key-value-store';
import { AppSettingsEditor } from './app-settings-editor';

/** The editor as a screen opens it, over settings that are stored in `stored`. */
async function open(changes: object = {}) {
  const stored = new Map<string, unknown>([['_settings', { Language: 'en', ExpertMode: true, ...changes }]]);
  const store = {
    get: async (key: string) => stored.get(key),
    set: async (key: string, value: unknown) => void stored.set(key, value),
    remove: async (key: string) => void stored.delete(key),
  };
  const done = {
    ask: vi.fn(async () => true),
    restartApp: vi.fn(),
    changesSavedToast: vi.fn(),
    openModal: vi.fn(),
  };
  const loadingMessage = { present: () => () => undefined };
  TestBed.configureTestingModule({
    providers: [
      AppSettingsEditor,
      provideTranslateService({ lang: 'en' }),
      { provide: KeyValueStore, useValue: store },
      { provide: Alerts, useValue: { ask: done.ask, tell: vi.fn() } },
      { provide: Modals, useValue: { open: done.openModal } },
      { provide: Navigation, useValue: {} },
      { provide: Restart, useValue: { restartApp: done.restartApp } },
      { provide: OverlaysProvider, useValue: { changesSavedToast: done.changesSavedToast, loadingMessage } },
      { provide: LoggingProvider, useValue: { log: vi.fn() } },
    ],
  });
  const settings = TestBed.inject(SettingsProvider);
  await settings.loaded();
  return {
    ...done,
    settings,
    editor: TestBed.inject(AppSettingsEditor),
    stored: () => stored.get('_settings'),
    secret: () => stored.get('myQuarvPassphrase'),
  };
}

it('saves what was changed, and leaves alone what others have saved meanwhile', async () => {
  const { editor, settings, stored, restartApp, changesSavedToast } = await open();
  editor.form.Insomnia().controlValue.set(true);
  await settings.saveAll({ ExpertMode: false, QuarvFirmwareCollectionDownloadTimestamp: 7 });
  await editor.save();
  expect(stored()).toMatchObject({ Insomnia: true, ExpertMode: false, QuarvFirmwareCollectionDownloadTimestamp: 7 });
  expect([editor.changed(), editor.copy().ExpertMode, restartApp.mock.calls.length]).toEqual([false, false, 0]);
  expect(changesSavedToast).toHaveBeenCalledOnce();
});

it('restarts the app for a new language, or saves nothing if that is declined', async () => {
  const { editor, stored, ask, restartApp } = await open();
  restartApp.mockImplementation(() => expect(stored()).toMatchObject({ Language: 'de' }));
  editor.form.Language().controlValue.set('de');
  ask.mockResolvedValueOnce(false);
  await editor.save();
  expect(stored()).toMatchObject({ Language: 'en' });
  expect([editor.changed(), restartApp.mock.calls.length]).toEqual([true, 0]);
  await editor.save();
  expect(restartApp).toHaveBeenCalledOnce();
});

it('signs in with the save, which may be declined and tried again', async () => {
  const { editor, stored, secret, ask, openModal, restartApp } = await open();
  openModal.mockResolvedValue({ login: { authUserName: 'anna', authPassphrase: 'x' }, confirmed: true });
  await editor.login();
  ask.mockResolvedValueOnce(false);
  await editor.save();
  expect(stored()).not.toHaveProperty('MyQuarvUser');
  await editor.save();
  expect(stored()).toMatchObject({ MyQuarvActive: true, MyQuarvUser: 'anna' });
  expect([stored(), secret()]).toEqual([expect.not.objectContaining({ MyQuarvPassphrase: 'x' }), 'x']);
  expect(restartApp).toHaveBeenCalledOnce();
});

it('signs out with the save, also who signed in when the passphrase lay with the other settings', async () => {
  const former = { MyQuarvActive: true, MyQuarvUser: 'anna', MyQuarvPassphrase: 'x' };
  const { editor, stored, secret } = await open(former);
  await vi.waitFor(() => expect(stored()).not.toHaveProperty('MyQuarvPassphrase'));
  expect([editor.copy().MyQuarvPassphrase, secret()]).toEqual(['x', 'x']);
  await editor.logout();
  await editor.save();
  expect(stored()).toMatchObject({ MyQuarvActive: false, MyQuarvUser: '' });
  expect(secret()).toBeUndefined();
});
