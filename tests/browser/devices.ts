import type { Page } from '@playwright/test';
import type { FleetEntry } from '@simulator/fleet';
import { shown } from './app';
import { type Model, type OwnDevice, ownDevice } from './own-device';

/** Puts a device that no other test uses into the list of devices. */
export async function addDevice(page: Page, model: Model, changes?: Partial<FleetEntry>): Promise<OwnDevice> {
  const device = await ownDevice(page, model, changes);
  await page.evaluate((entry) => void remote.addDevice(entry), device.entry);
  return device;
}

export const choose = (page: Page, { entry }: OwnDevice) =>
  shown(page).getByRole('button', { name: entry.name }).first().click();
export const alert = (page: Page, text: string) => page.locator('ion-alert', { hasText: text });
export const screen = (page: Page, name: string) => page.locator(`ion-nav > ${name}:not(.ion-page-hidden)`);
export const board = (page: Page) => screen(page, 'app-dashboard');
export const list = (page: Page) => screen(page, 'app-devices');
