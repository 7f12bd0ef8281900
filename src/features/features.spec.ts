import { existsSync, globSync, readdirSync, readFileSync } from 'node:fs';
import { type Feature, tilesOf } from '@app/feature/feature';
import { pageNamed } from '@app/navigation/page';
import { TARGETS } from '@app/shell/alerts/alert-target';
import type { MenuItem } from '@app/shell/menu/menu-item';
import { MENU_ITEMS } from '@app/shell/menu/menu-items';
import '@app/devices/pages';
import { Family } from '@core/model/family';
import { MXBDefs } from '@core/model/mxb-defs';
import type { QuarvDevice } from '@core/model/quarv-device';
import { expect, it } from 'vitest';
import '@features/dashboard/pages';
import * as features from './index';
import { LINKS } from './system/system-links';

it('lists every feature', () => {
  const list = readFileSync('src/features/index.ts', 'utf8');
  const given = readdirSync('src/features').filter((folder) => existsSync(`src/features/${folder}/index.ts`));
  expect(given.filter((folder) => !list.includes(`'./${folder}'`))).toEqual([]);
});

it('knows the pages that menu, alerts, tiles and the system page lead to', () => {
  const ofMenu = (items: readonly MenuItem[]): (string | undefined)[] =>
    items.flatMap(({ page, children = [] }) => [page, ...ofMenu(children)]);
  const families = Object.values(Family).filter((family) => typeof family === 'number');
  const offers = families.flatMap((family) => {
    const device = { family, firmwareVersion: 9999, busDevices: [] } as unknown as QuarvDevice;
    return tilesOf(features).flatMap((tile) => tile.offer(device) ?? []);
  });
  const names = [
    ...ofMenu(MENU_ITEMS),
    ...Object.values(TARGETS).flatMap((target) => target?.pages ?? []),
    ...Object.values(LINKS).map(({ page }) => page),
    ...offers.flatMap(({ overview, details }) => [overview, details]),
  ];
  const missing = names.filter((name): name is string => name !== undefined && !pageNamed(name));
  expect(missing).toEqual([]);
});

it('leads to every page of a feature from somewhere', () => {
  const files = globSync('src/**/*.{ts,html}', { exclude: ['**/*.spec.ts', '**/samples.ts', '**/pages.ts'] });
  const sources = files.map((file) => readFileSync(file, 'utf8')).join('\n');
  const isNamed = ([className, { name }]: [string, { name: string }]) =>
    sources.includes(`'${name}'`) || new RegExp(`(?<!class )\\b${className}\\b`).test(sources);
  const pages = Object.values(features).flatMap((feature: Feature) => Object.entries(feature.pages ?? {}));
  expect(pages.filter((page) => !isNamed(page)).map(([className]) => className)).toEqual([]);
});

it.each([
  // tile, device, the first firmware that has it
  ['ionWarden', Family.Medrix3, 18, 644],
  ['ionWarden', Family.Roder2, 52, 137],
  ['stirrers', Family.Medrix3, 18, 638],
  ['levelControls', Family.MedrixMini, 24, 115],
  ['feeders', Family.MedrixMini, 26, 119],
  ['lightscenes', Family.KQ7, 104, 109],
])('offers the tile "%s" from the firmware on that has it', (name, family, productId, firmware) => {
  // Which the app assumes where the bus can't be read.
  const busDevices = [{ Type: MXBDefs.DeviceTypes.MXB_DEVICETYPE_IONWARDEN }];
  const tile = tilesOf(features).find((one) => one.name === name)!;
  const isOffered = (firmwareVersion: number) =>
    !!tile.offer({ family, productId, firmwareVersion, busDevices } as unknown as QuarvDevice);
  expect([firmware - 1, firmware].map(isOffered)).toEqual([false, true]);
});
