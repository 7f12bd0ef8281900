import { expect, it } from 'vitest';
import { Family } from '@core/model/family';
import { MXBDefs } from '@core/model/mxb-defs';
import type { QuarvDevice } from '@core/model/quarv-device';
import { menuFor } from './menu-for';
import type { MenuItem } from './menu-item';

const { MXB_DEVICETYPE_KHWARDEN, MXB_DEVICETYPE_IONWARDEN_ZE } = MXBDefs.DeviceTypes;

/** The names of the pages that a device's menu opens. */
function pages(family: Family, productId: number, firmwareVersion: number, ...busTypes: number[]): string[] {
  const busDevices = busTypes.map((Type) => ({ Type }));
  const device = { family, productId, firmwareVersion, busDevices } as QuarvDevice;
  const names = (items: readonly MenuItem[]): string[] =>
    items.flatMap(({ page, children = [] }) => (page ? [page] : names(children)));
  return names(menuFor(device));
}

const EVERY_DEVICE = ['dashboard', 'logbook-tabs', 'webcam', 'general', 'network', 'system', 'devices'];

it('offers each device the screens that it has', () => {
  expect(pages(Family.KQ7, 100, 200)).toEqual(EVERY_DEVICE);
  expect(pages(Family.Zuzud3, 59, 104)).toEqual([
    'dashboard',
    'sensor-tabs',
    'dosing',
    'timers',
    'level-controls-tabs',
    'stirrers',
    ...EVERY_DEVICE.slice(1),
  ]);
  expect(pages(Family.KQ8, 118, 205)).toEqual([
    'dashboard',
    'illumination',
    'multichannel-setup-tabs',
    'simulation',
    'thunderstorm-tabs',
    'lightscenes',
    'seasonal-lighting-tabs',
    'acclimation',
    'energy-options',
    'maintenances',
    ...EVERY_DEVICE.slice(1),
  ]);
});

it.each([
  // page, device, the first firmware that has it
  ['lightscenes', Family.Medrix4, 23, 731],
  ['feeding-tabs', Family.Medrix4, 23, 740],
  ['feeding-tabs', Family.MedrixMini, 26, 119],
  ['level-controls-tabs', Family.MedrixMini, 24, 115],
  ['stirrers', Family.Medrix3, 18, 638],
  ['sensor-tabs', Family.Roder2, 52, 135],
  ['maintenances', Family.KQ7, 104, 109],
])('offers "%s" from the firmware on that has it', (page, family, productId, firmware) => {
  expect(pages(family, productId, firmware - 1)).not.toContain(page);
  expect(pages(family, productId, firmware)).toContain(page);
});

it('offers the older page to older firmware, never both', () => {
  const feeding = (firmware: number) => pages(Family.Medrix4, 23, firmware).filter((page) => page.startsWith('feed'));
  expect([739, 740].map(feeding)).toEqual([['feedpause'], ['feeding-tabs']]);
  expect(pages(Family.Medrix3, 18, 650)).toContain('feedpause');
});

it('offers the analysers that are on the bus', () => {
  const analysers = (...busTypes: number[]) =>
    pages(Family.Medrix4, 23, 753, ...busTypes).filter((page) => page.includes('warden'));
  expect(analysers()).toEqual([]);
  expect(analysers(MXB_DEVICETYPE_KHWARDEN)).toEqual(['kh-warden-tabs']);
  expect(analysers(MXB_DEVICETYPE_IONWARDEN_ZE)).toEqual(['ion-warden-tabs']);
});

it('leaves out groups without pages, and without a device all but the list of devices', () => {
  const light = { family: Family.KQ8, productId: 118, firmwareVersion: 205 } as QuarvDevice;
  const groups = menuFor(light).filter(({ children }) => children);
  expect(groups.map(({ title }) => title)).toEqual(['APP.MENUITEM_ILLUMINATION']);
  expect(menuFor().map(({ page }) => page)).toEqual(['devices']);
});
