import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { EMPTY_INTERFACE, interfaceRules, type NetworkInterfaceParas } from '@app/feature/network-interface';
import { RecordEditor } from '@app/forms';
import { Navigation, Visit } from '@app/navigation/navigation';
import { page } from '@app/navigation/page';
import { CURRENT_DEVICE, DEVICE } from '@app/services/current-device';
import { OverlaysProvider } from '@app/services/overlays';
import { QUARVDEVICE_CONNECTIONTYPE_WS_MYQUARVRELAY as RELAY } from '@core/link/connection-types';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import type { Parameter } from '@core/model/codes/parameter';
import { RODER2_CODES } from '@core/model/codes/roder2-codes';
import type { Faults } from '@simulator/device-types';
import { network } from '@simulator/features/network';
import { expect, it, vi } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { NetworkEditor } from './network-editor';
import { changesOf, type InterfaceKind, interfaceOf, type NetworkPagePara } from './network-model';
import { networkOf } from './network.provider';

type Model = Parameters<typeof connect>[0];
const NEWER_MODULE = { values: { [RODER2_CODES.CODE_VARAREZUVO2_WIFIMODULETYPE]: 1 } };

async function open(model: Model, options: Parameters<typeof connect>[1] = {}) {
  const connected = await connect(model, { features: [network], ...options });
  const { device, simulated, wait } = connected;
  const overlay = { present: () => () => undefined, showAlert: vi.fn() };
  const overlays = {
    loadingMessage: overlay,
    saveChangesMessage: overlay,
    changesSavedToast: vi.fn(),
    networkSaveWarning: vi.fn(async () => true),
  };
  const navigation = { root: vi.fn() };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      NetworkEditor,
      { provide: DEVICE, useValue: device },
      { provide: Visit, useValue: new Visit(page('network-test', async () => NetworkEditor)) },
      { provide: Navigation, useValue: navigation },
      { provide: OverlaysProvider, useValue: overlays },
    ],
  });
  TestBed.inject(CURRENT_DEVICE).set(device);
  const code = (parameter: string) => codeOfParameter(device.family, parameter as Parameter);
  const editor = TestBed.inject(NetworkEditor);
  editor.open();
  await wait(3000);

  /** Chooses these in the modal of an interface, as far as it has rows for them. */
  const configure = (kind: InterfaceKind, values: Partial<NetworkInterfaceParas>) => {
    const modal = TestBed.runInInjectionContext(() => new RecordEditor(EMPTY_INTERFACE));
    const form = modal.formOfTold(interfaceRules);
    modal.load(interfaceOf(editor.copy(), kind));
    const shown = Object.entries(values).filter(([field]) => !form[field as 'ssid']().hidden());
    modal.editFields(Object.fromEntries(shown));
    if (modal.savable()) editor.editFields(changesOf(editor.copy(), kind, modal.changes()));
    return modal.savable();
  };
  const save = async (milliseconds = 10_000) => {
    editor.writePage();
    await wait(milliseconds);
  };
  const isSaved = () => navigation.root.mock.calls.length === 1;
  const written = () => simulated.writes.map(({ code, value }) => [code, value]);
  return { ...connected, editor, overlays, overlay, code, configure, save, isSaved, written };
}

const IP = { ipa_addr: '10.0.0.9', ipa_subnet: '255.0.0.0', ipa_gw: '10.0.0.3', ipa_dns: '10.0.0.2' };
const OTHERS: Record<InterfaceKind, Partial<NetworkInterfaceParas>> = {
  client: { ssid: 'Küche', encryption: 0, encryptiontype: 0, passphrase: '', dhcp: false, ...IP, ipa_dns2: '1.1.1.1' },
  accessPoint: {
    ...{ ssid: '海', ssid_hidden: true, encryption: 0, encryptiontype: 0, passphrase: 'another one' },
    ...{ phy_mode: 4, phy_channel: 11, ipa_addr: '10.1.1.1', ipa_subnet: '255.255.0.0' },
  },
  lan: { isActive: true, dhcp: false, ...IP, ipa_dns2: '1.1.1.1' },
};
const ON_PAGE: Partial<NetworkPagePara> = {
  ...{ WebinterfaceAdminPW: 'sponge', WebinterfaceGuestPW: 'crab', WebinterfacePort: 40_000 },
  ...{ WebinterfaceWebcamAddress: 'cam', external_web_address: 'web', ntpHost: 'ntp', ntp_interval: 50_000 },
  ...{ ntp_timezone: -13, phy_mode: 1 },
};
const FIXED: Partial<NetworkPagePara> = {
  ...{ sta_dhcp: false, sta_ipa_addr: IP.ipa_addr, sta_ipa_subnet: IP.ipa_subnet, sta_ipa_gw: IP.ipa_gw },
  sta_ipa_dns: IP.ipa_dns,
};

const WIFI = `WIFI_WEBINTERFACEADMIN WIFI_STA_PASSPHRASE WIFI_AP_PASSPHRASE WIFI_DHCP WIFI_STA_AUTH_MODE WIFI_STA_IPA_ADDR
  WIFI_STA_IPA_SUBNET WIFI_STA_IPA_GW WIFI_STA_IPA_DNS WIFI_STA_SSID WIFI_AP_AUTH_MODE WIFI_AP_SSID_HIDDEN WIFI_AP_SSID
  WIFI_AP_IPA_ADDR WIFI_AP_IPA_SUBNET WIFI_WIFIMODE_BGN WIFI_WIFICHANNEL`;
const CABLE = `WIFI_STA_IPA_DNS2 WIFI_ETH_MODE WIFI_ETH_DHCP WIFI_ETH_IPA_ADDR WIFI_ETH_IPA_SUBNET WIFI_ETH_IPA_GW
  WIFI_ETH_IPA_DNS1 WIFI_ETH_IPA_DNS2`;
const APPLY = 'UPDATECOMMUNICATIONSETTINGS';
const OLDER = `HF_ADMINPASSWORD HF_STASECKEY1 HF_STASECKEY2 HF_APSECKEY1 HF_APSECKEY2 HF_STADHCP HF_APHIDDENSSID HF_STAIP
  HF_STAGATEWAYIP HF_STAMASK HF_STASSID HF_STAAUTH HF_STAENCRYPTION HF_APAUTH HF_APENCRYPTION HF_WIFIMODE HF_WIFICHANNEL`;
const MEDRIX3 = `WEBSERVERADMINPW WEBSERVERGUESTPW LOCALIP DEFGW NETMASK DNS_SERVERIP NTP_SERVERIP NTP_SERVERDOMAIN NTP_INTERVAL
  TIMEZONE WEBSERVERPORT EXTERNALWEBADDRESS WEBCAM_ADDRESS1 WEBCAM_ADDRESS2`;

it.each<[Model, Parameters<typeof connect>[1], string]>([
  ['Medrix4', {}, `${WIFI} ${CABLE} ${APPLY}`],
  ['Medrix3', {}, `${MEDRIX3} ${APPLY}`],
  ['MedrixMini', {}, `${WIFI} ${APPLY}`],
  ['KQ7', {}, `${WIFI} ${APPLY}`],
  ['KQ8', {}, `${WIFI} ${CABLE} ${APPLY}`],
  ['Zuzud3', {}, `${WIFI} ${CABLE} ${APPLY}`],
  ['Roder2', NEWER_MODULE, `${WIFI} ${APPLY}`],
  ['Roder2', { firmwareVersion: 134 }, `${OLDER} HF_CONFIG`],
])('shows and saves what a %s has, and restarts its network once (%j)', async (model, options, parameters) => {
  const { editor, simulated, code, configure, save, isSaved, written } = await open(model, options);
  const shown = editor.hasOneAddress ? { ...ON_PAGE, ...FIXED } : ON_PAGE;
  const isShown = (field: string) => !editor.form[field as 'ntpHost']().hidden();
  editor.editFields(Object.fromEntries(Object.entries(shown).filter(([field]) => isShown(field))));
  if (model !== 'Medrix3') {
    // Each is set up while it is on.
    for (const kind of ['client', 'accessPoint'] as const) {
      editor.editFields({ [kind === 'client' ? 'sta_active' : 'ap_active']: true });
      expect(configure(kind, OTHERS[kind])).toBe(true);
    }
    editor.editFields({ sta_active: true });
  }
  if (isShown('eth_mode')) expect(configure('lan', OTHERS.lan)).toBe(true);
  await save();
  expect(isSaved()).toBe(true);
  const codes = written().map(([code]) => code);
  const expected = parameters.split(/\s+/).map(code);
  expect(codes.toSorted()).toEqual(expected.toSorted());
  expect(codes.at(-1)).toBe(expected.at(-1));
  expect(simulated.reports.networkRestarts).toBe(1);
});

it.each<
  [
    string,
    Parameters<typeof connect>[1],
    faults: (apply: number) => Partial<Faults>,
    restarts: number,
    isSaved: boolean,
  ]
>([
  ['acknowledges it', {}, () => ({ acknowledgesRestart: true }), 1, true],
  ['refuses it', {}, (apply) => ({ refuse: new Set([apply]) }), 0, false],
  ['never gets it', {}, (apply) => ({ mute: new Set([apply]) }), 0, false],
  ['is behind the cloud', { connectionType: RELAY }, () => ({}), 1, true],
  ['is slow', {}, () => ({ delay: 1000 }), 1, true],
])('knows what became of a save when the device %s', async (_, options, faults, restarts, isDone) => {
  const { editor, simulated, code, save, isSaved, overlay } = await open('Medrix4', options);
  Object.assign(simulated.faults, faults(code(APPLY)));
  editor.editFields({ ap_active: false });
  await save(20_000);
  expect([simulated.reports.networkRestarts, isSaved()]).toEqual([restarts, isDone]);
  expect(overlay.showAlert).toHaveBeenCalledTimes(isDone ? 0 : 1);
});

it('sends the command again that the device has not got', async () => {
  const { editor, simulated, code, save, isSaved, wait } = await open('Medrix4');
  simulated.faults.mute.add(code(APPLY));
  editor.editFields({ ap_active: false });
  await save(4000);
  simulated.faults.mute.clear();
  await wait(6000);
  expect([simulated.reports.networkRestarts, isSaved()]).toEqual([1, true]);
});

it('asks when another phone has switched off the other way to the device: nobody would reach it any more', async () => {
  const { editor, overlay, simulated, code, save, written } = await open('Medrix4');
  simulated.set(code('WIFI_MODE'), 1);
  editor.editFields({ sta_active: false });
  await save();
  expect(written()).toEqual([]);
  expect(overlay.showAlert).toHaveBeenCalledOnce();
});

it('warns everybody before no way to the device is left', async () => {
  const { editor, overlays, save } = await open('Medrix4');
  editor.editFields({ sta_active: false, ap_active: false });
  await save();
  expect(overlays.networkSaveWarning).toHaveBeenCalledWith(true);
});

it('knows the names of networks by their bytes', async () => {
  const { editor, simulated, code, configure, save, written } = await open('Medrix4', {
    values: { 10637: 'K\u00c3\u00bcche', 10641: 'K\u00fcche' },
  });
  expect(editor.stored).toMatchObject({ sta_ssid: 'Küche', ap_ssid: 'Küche' });
  configure('client', { ssid: '海' });
  await save();
  expect(written()[0]).toEqual([code('WIFI_STA_SSID'), '\u00e6\u00b5\u00b7']);
  expect(simulated.get(code('WIFI_AP_SSID'))).toBe('K\u00fcche');
});

it('takes an address that was given up for DHCP as not typed', async () => {
  const { editor, overlays, code, save, isSaved, written } = await open('Medrix3');
  for (const edit of [
    { sta_dhcp: false },
    { sta_ipa_addr: '192.168.1' },
    { sta_ipa_addr: '192.168.1.9' },
    { sta_dhcp: true },
  ])
    editor.editFields(edit);
  await save();
  expect([isSaved(), overlays.networkSaveWarning.mock.calls.length, editor.changed()]).toEqual([false, 0, false]);

  // The time server has both an address and a name, which stay.
  editor.editFields({ sta_dhcp: false, sta_ipa_addr: '192.168.1.9', ntp_interval: 30 });
  editor.editFields({ sta_dhcp: true });
  await save();
  expect(written()).toEqual([
    [code('NTP_INTERVAL'), 30],
    [code(APPLY), 0],
  ]);
});

it.each([
  ['reef.example', 0, 'reef.example'],
  ['10.0.0.7', 0x0a000007, ''],
  ['256.1.1.1', undefined, undefined],
  ['', 0, ''],
])('gives a Medrix3 one time server: %s', async (ntpHost, address, name) => {
  const { editor, code, save, written } = await open('Medrix3');
  editor.editFields({ ntpHost });
  await save();
  const of = (parameter: string) => written().find(([written]) => written === code(parameter))?.[1];
  expect([of('NTP_SERVERIP'), of('NTP_SERVERDOMAIN')]).toEqual([address, name]);
});

it('keeps how an older module encrypts, and switches between client and access point', async () => {
  const { editor, configure, save, written } = await open('Roder2', { firmwareVersion: 134 });
  expect(editor.stored).toMatchObject({
    sta_passphrase: 'a-kelp-forest-of-the-cold-oceans-is-deep',
    ap_ssid: 'QUARV-RODER2',
  });
  expect(configure('client', { isActive: false, ssid: ' Reef' })).toBe(true);
  expect(editor.copy()).toMatchObject({ sta_active: false, ap_active: true });
  editor.editFields({ ap_active: false });
  expect(configure('client', { passphrase: 'kelp-forest' })).toBe(true);
  await save();
  const { CODE_VARAREZUVO2_HF_STASECKEY1: key, CODE_VARAREZUVO2_HF_CONFIG: config } = RODER2_CODES;
  expect(written()).toEqual([
    [RODER2_CODES.CODE_VARAREZUVO2_HF_STASSID, ' Reef'],
    [key, 'kelp-forest'],
    [key + 1, ''],
    [config, 1],
  ]);
});

it.each<[InterfaceKind, Partial<NetworkInterfaceParas>, boolean]>([
  ['client', { encryption: 0, passphrase: '' }, true],
  ['client', { passphrase: '' }, false],
  ['client', { passphrase: 'kelp' }, false],
  ['client', { ssid: '海'.repeat(10) }, true],
  ['client', { ssid: '海'.repeat(11) }, false],
  ['client', { dhcp: false, ...IP, ipa_dns2: '' }, true],
  ['client', { dhcp: false, ...IP, ipa_gw: '' }, false],
  ['client', { isActive: false, ssid: '' }, true],
  ['accessPoint', { ipa_addr: '10.0.0' }, false],
])('takes for the %s: %j %s', async (kind, values, isTaken) => {
  expect((await open('Medrix4')).configure(kind, values)).toBe(isTaken);
});

it('tells the password of the web server to those alone who may write', async () => {
  const { device, editor, outcome } = await open('Medrix4', { connectionType: RELAY, readWrite: false });
  const login = () => outcome(networkOf(device).getParasForDynamicNominalValueProvider());
  expect(editor.stored).toMatchObject({ sta_passphrase: '????????', sta_ssid: 'Reef' });
  expect(await login()).toMatchObject({ WebinterfaceAdminPW: null, sta_currentIP: '192.168.1.50' });
  device.readWrite = true;
  expect(await login()).toMatchObject({ WebinterfaceAdminUser: 'admin', WebinterfaceAdminPW: 'sea-urchin' });
});
