/*
 * Runs the wizard page as a plain object, with no template, against a provider in which everything
 * works unless a test replaces single methods. Each test moves the slides to a step, lets fake
 * time pass and then reads the name of the step where the wizard has come to rest. The page, the
 * slides, the forms and the way to the device are the real ones, so their timing counts in the
 * expected numbers. Besides the slide that is reached, the tests check what was saved, how often
 * the device was asked and that no timer outlives the page.
 */
import { ElementRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { of, throwError } from 'rxjs';
import { NO_DEVICE_NEEDED } from '@app/forms';
import { OpenModal } from '@app/navigation/open-modal';
import { Alerts } from '@app/services/alerts';
import { DEVICE_MODELS } from '@core/model/device-models';
import { auth_mode } from '@core/model/wifi-module';
import { WifiOrLocationOff } from '@platform/phone-wifi';
import { PlatformError } from '@platform/platform-error';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DeviceEditor } from '../edit/device-editor';
import { QuarvManagedDevicesProvider } from '../managed-devices.provider';
import { ModuleRefusal, WifiModuleApi } from '../wifi-module-api';
import { AddDeviceWizardPage } from './add-device-wizard';
import { AddDeviceWizardStep as Step } from './add-device-wizard-step';
import { NetworkForms } from './network-forms';
import { WayToDevice } from './way-to-device';
import { AddDeviceWizardFailure, AddDeviceWizardProvider } from './add-device-wizard.provider';

// The wizard waits and retries for minutes, so its clock must be replaced before a page is made;
// timers started on the real clock would not follow `wait`.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** A phone and a device with which everything works. */
const working = () => ({
  modelName: 'Medrix 4.1',
  hasFirmware: true,
  begin: vi.fn(),
  downloadLatestWiFiModuleFirmware: vi.fn(async () => undefined),
  accessPointScan: vi.fn(async () => undefined),
  connectToAccessPoint: vi.fn(async () => undefined),
  leave: vi.fn(async () => undefined),
  checkDeviceWiFiModuleVersionUpToDate: vi.fn(() => of(true)),
  uploadWiFiModuleFirmware: vi.fn(async () => undefined),
  wiFiScan: vi.fn(async () => undefined),
  testConfiguration: vi.fn(async () => undefined),
  applyConfiguration: vi.fn(() => of(true)),
  saveNewConnections: vi.fn(),
});
type Working = ReturnType<typeof working>;
/** What doesn't. */
type Faults = Partial<Record<keyof AddDeviceWizardProvider, unknown>>;

/**
 * Puts the faults over the working provider, builds the page within the injector and chooses the
 * first model. The order matters: choosing a model fills the forms, and the later steps rely on a
 * model being there.
 */
function open(faults: Faults = {}) {
  const provider = { ...working(), ...faults } as Working;
  const tell = vi.fn(async () => undefined);
  const modal = new OpenModal();
  TestBed.configureTestingModule({
    providers: [
      DeviceEditor,
      NetworkForms,
      WayToDevice,
      NO_DEVICE_NEEDED,
      { provide: AddDeviceWizardProvider, useValue: provider },
      { provide: Alerts, useValue: { tell, open: () => ({ answer: tell() }) } },
      { provide: ElementRef, useValue: new ElementRef(document.createElement('div')) },
      { provide: OpenModal, useValue: modal },
      { provide: QuarvManagedDevicesProvider, useValue: {} },
      { provide: TranslateService, useValue: { instant: () => ({ TITLE: '', MESSAGE: '' }) } },
      { provide: WifiModuleApi, useValue: {} },
    ],
  });
  // Made by hand and not by a fixture, so the template is never rendered and focusing an input
  // finds nothing in the empty host element.
  const wizard = TestBed.runInInjectionContext(() => new AddDeviceWizardPage());
  const slides = wizard['slides'];
  wizard['selectDeviceModel'](DEVICE_MODELS[0]!);
  // `at` looks up the name of the current step at each call, so a failed expectation shows a name
  // and not a number.
  return { wizard, slides, provider, tell, modal, at: () => Step[slides.currentStep().ID] };
}

/**
 * Takes seconds. The async variant also lets promises settle between timers, which the chains of
 * promise and timer in the wizard need to get from one to the next.
 */
const wait = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const failing = async () => {
  throw new Error('failed');
};
/**
 * A boolean is an answer about the firmware, while a failure is thrown as the bare enum value, in
 * the way the real provider throws it. The enum has string values, so `typeof` tells the two
 * apart.
 */
const check = (result: boolean | AddDeviceWizardFailure) => ({
  checkDeviceWiFiModuleVersionUpToDate: vi.fn(() =>
    typeof result === 'boolean' ? of(result) : throwError(() => result),
  ),
});
/**
 * The rejected promise is made at the call, not up front, so no rejection is left unhandled before
 * the wizard asks for it.
 */
const scan = (error: unknown) => ({ accessPointScan: vi.fn(() => Promise.reject(error)) });
const { CONNECTION_FAILED, WRONG_DEVICE, MANUAL_FIRMWARE_UPDATE_REQUIRED } = AddDeviceWizardFailure;
const silent = check(CONNECTION_FAILED);
const noScan = new PlatformError('unsupported', '');

// Each row names the fault, the methods that are replaced, the slide to start from, the network
// that is tapped, if one is, and the slide to end on. Where two faults stand together, the second
// decides what happens after the first: a phone that can't scan falls back to the manual slide,
// and the silent device keeps it there.
it.each<[what: string, fault: Faults, from: Step, tapped: string | undefined, end: string]>([
  [
    'a phone that cannot scan',
    { ...scan(noScan), ...silent },
    Step.CONNECT_TO_HOTSPOT,
    undefined,
    'CONNECT_TO_HOTSPOT_MANUALLY',
  ],
  [
    'Wi-Fi off',
    { ...scan(new WifiOrLocationOff()), ...silent },
    Step.CONNECT_TO_HOTSPOT,
    undefined,
    'CONNECT_TO_HOTSPOT_MANUALLY',
  ],
  ['a scan that fails', scan(new Error()), Step.CONNECT_TO_HOTSPOT, undefined, 'CONNECT_TO_HOTSPOT'],
  [
    'no way in',
    { connectToAccessPoint: failing, ...silent },
    Step.CONNECT_TO_HOTSPOT,
    'A',
    'CONNECT_TO_HOTSPOT_MANUALLY',
  ],
  ['a silent device', silent, Step.CONNECT_TO_HOTSPOT, 'A', 'CONNECT_TO_HOTSPOT_MANUALLY'],
  ['another model', check(WRONG_DEVICE), Step.CONNECT_TO_HOTSPOT, 'A', 'SELECT_MODEL'],
  [
    'very old firmware',
    check(MANUAL_FIRMWARE_UPDATE_REQUIRED),
    ...([Step.CONNECT_TO_HOTSPOT, 'A', 'ERROR_MANUAL_FIRMWARE_UPDATE'] as const),
  ],
  ['old firmware', check(false), Step.CONNECT_TO_HOTSPOT_MANUALLY, undefined, 'FIRMWARE_UPDATE_REQUIRED'],
  [
    'old firmware and no new one',
    { ...check(false), hasFirmware: false },
    ...([Step.CONNECT_TO_HOTSPOT_MANUALLY, undefined, 'ERROR_MANUAL_FIRMWARE_UPDATE'] as const),
  ],
  [
    'a refused firmware',
    { uploadWiFiModuleFirmware: () => Promise.reject(new ModuleRefusal('update', 500)) },
    ...([Step.UPDATE_WIFI_FIRMWARE, undefined, 'ERROR_MANUAL_FIRMWARE_UPDATE'] as const),
  ],
  [
    'an update whose answer is lost',
    { uploadWiFiModuleFirmware: failing },
    ...([Step.UPDATE_WIFI_FIRMWARE, undefined, 'SELECT_NETWORK'] as const),
  ],
  [
    'an update that is lost on its way',
    { uploadWiFiModuleFirmware: failing, ...check(false) },
    ...([Step.UPDATE_WIFI_FIRMWARE, undefined, 'FIRMWARE_UPDATE_REQUIRED'] as const),
  ],
  [
    'a network that is not found again',
    { connectToAccessPoint: failing, ...silent },
    ...([Step.UPDATE_WIFI_FIRMWARE, undefined, 'CONNECT_TO_HOTSPOT_MANUALLY'] as const),
  ],
  ['an update that shows an old number', check(false), Step.UPDATE_WIFI_FIRMWARE, undefined, 'SELECT_NETWORK'],
  ['no networks', { wiFiScan: failing }, Step.SELECT_NETWORK, undefined, 'SELECT_NETWORK'],
  ['a wrong key', { testConfiguration: failing }, Step.TEST_CONFIGURATION, undefined, 'ERROR_CONFIGURATION_FAILED'],
  [
    'settings that are not taken',
    { applyConfiguration: () => throwError(() => new Error()) },
    ...([Step.APPLYING_NETWORK_SETTINGS, undefined, 'ERROR_CONFIGURATION_FAILED'] as const),
  ],
])('tells people of %s on the right slide, and leaves nothing behind', async (_, fault, from, tapped, end) => {
  const { wizard, slides, provider, at } = open(fault);
  slides.slideTo(from);
  // The slide has to begin its work before the tap, because a tap sent into the subject earlier
  // would reach no subscriber.
  await wait(1);
  if (tapped) wizard['way'].picked.next(tapped);
  await wait(100);
  expect(at()).toBe(end);
  // Every row ends before the device has taken its settings, so an entry in the list would point
  // to a device that isn't there.
  expect(provider.saveNewConnections).not.toHaveBeenCalled();
  // Destroys the page's providers first. The count of timers after that shows whether a retry or a
  // pause is still running.
  TestBed.resetTestingModule();
  expect(vi.getTimerCount()).toBe(0);
});

it('asks once to switch Wi-Fi on, and goes on then', async () => {
  // Only the first scan is refused; each later one succeeds, as if Wi-Fi had been switched on in
  // the meantime.
  const accessPointScan = vi.fn(async () => undefined).mockRejectedValueOnce(new WifiOrLocationOff());
  const { wizard, slides, tell, at } = open({ accessPointScan });
  slides.slideTo(Step.CONNECT_TO_HOTSPOT);
  await wait(1);
  for (let taps = 0; taps < 3; taps++) wizard['way'].taps.next();
  await wait(60);
  // Three taps in a row still give a single message. The five scans include the refused one, and
  // the wizard stays on the scanning slide instead of sending the user to the manual one.
  expect([tell.mock.calls.length, accessPointScan.mock.calls.length, at()]).toEqual([1, 5, 'CONNECT_TO_HOTSPOT']);
});

it('rests between two scans of the device, also when they fail at once', async () => {
  const wiFiScan = vi.fn(failing);
  const { slides } = open({ wiFiScan });
  slides.slideTo(Step.SELECT_NETWORK);
  // With a pause of 5 seconds the scans start at 0, 5, 10 and so on up to 55, which makes 12
  // within 59 seconds. Without the pause after a failure they would follow each other endlessly.
  await wait(59);
  expect(wiFiScan).toHaveBeenCalledTimes(12);
});

it('forgets the key of a network when an open one is chosen, and tries again after a failed test', async () => {
  const testConfiguration = vi.fn(async () => undefined).mockRejectedValueOnce(new Error());
  const { wizard, slides, at } = open({ testConfiguration });
  slides.slideTo(Step.SELECT_NETWORK);
  wizard['selectNetwork']({ ssid: 'Reefhouse', encryptionType: auth_mode.ENC_TYPE_CCMP });
  // The characters would change their meaning in a URL or a form body; the key has to reach the
  // provider exactly as typed.
  wizard['networks'].home.passphrase().controlValue.set('a=b&c d+%9');
  slides.nextStep();
  slides.nextStep();
  await wait(1);
  expect(at()).toBe('ERROR_CONFIGURATION_FAILED');
  // Going back is possible here since it was the test that failed, and it leads to the list of
  // networks, not to the test.
  slides.previousStep();
  wizard['selectNetwork']({ ssid: 'Guests', encryptionType: auth_mode.ENC_TYPE_NONE });
  slides.nextStep();
  await wait(1);
  // Each call has a single argument, so flattening the calls gives one network per attempt, in
  // their order.
  const networks: unknown[] = testConfiguration.mock.calls.flat();
  expect(networks).toMatchObject([
    { ssid: 'Reefhouse', passphrase: 'a=b&c d+%9', encryption: 4, dhcp: true },
    { ssid: 'Guests', passphrase: '', encryption: 0, dhcp: true },
  ]);
  expect(at()).toBe('CONFIGURE_CONNECTION_NAME');
  // Going back from the name passes over the test slide, as entering that would start another
  // test.
  slides.previousStep();
  expect(at()).toBe('SELECT_NETWORK_CONFIG_MODE');
});

it('keeps the address that was typed, but for another model', () => {
  const { wizard, slides } = open();
  const typed = () => wizard['editor'].copy().Host;
  wizard['choose'](wizard['Kind'].HOME_NETWORK);
  wizard['editor'].settings.Host().controlValue.set('10.0.0.7');
  // The same model comes first and must keep the address; only then does another model clear it.
  // In the reverse order the address would be gone before it could be checked.
  for (const [model, host] of [
    [DEVICE_MODELS[0]!, '10.0.0.7'],
    [DEVICE_MODELS[1]!, ''],
  ] as const) {
    slides.slideTo(Step.SELECT_MODEL);
    wizard['selectDeviceModel'](model);
    wizard['choose'](wizard['Kind'].HOME_NETWORK);
    expect(typed()).toBe(host);
  }
});

it('has the device in the list as soon as it has its settings, once, and lets nobody cancel then', async () => {
  const { slides, provider, modal, at } = open();
  slides.slideTo(Step.APPLYING_NETWORK_SETTINGS);
  // No time has passed yet: the entry is made as soon as the settings are taken, not at the last
  // slide. The second name is undefined because the device's own Wi-Fi isn't kept.
  expect([provider.saveNewConnections.mock.calls, modal.isShut]).toEqual([[['Medrix 4.1', undefined]], true]);
  // The device gets 9 seconds to leave its own network and 16 to arrive at home, 25 together.
  // After 24 the wizard still waits, and one more second brings the last slide, which saves again
  // without adding a second entry.
  await wait(24);
  expect(at()).toBe('APPLYING_NETWORK_SETTINGS');
  await wait(1);
  expect([at(), provider.saveNewConnections.mock.calls.length]).toEqual(['DONE', 1]);
});

it('keeps trying while people join the network by hand, and stops when they go back', async () => {
  const attempts = check(CONNECTION_FAILED);
  const { slides, at } = open(attempts);
  slides.slideTo(Step.CONNECT_TO_HOTSPOT_MANUALLY);
  await wait(501);
  expect(attempts.checkDeviceWiFiModuleVersionUpToDate).toHaveBeenCalledTimes(100);
  // Leaving the slide has to end its retries. The count must stay at 100 for another 100 seconds,
  // or a late success would pull the user away from the slide they went back to.
  slides.previousStep();
  await wait(100);
  expect(attempts.checkDeviceWiFiModuleVersionUpToDate).toHaveBeenCalledTimes(100);
  expect(at()).toBe('ACTIVATE_HOTSPOT');
});
