import type { Page } from '@playwright/test';
import type { FleetEntry } from '@simulator/fleet';
import { shown } from './app';

/** Devices of the fleet, by their cloud ids. */
const FLEET = { medrix4: 123456, medrix3: 123457, mini: 123458, kq8: 123460, doser: 123462 };

export interface OwnDevice extends FleetEntry {
  tell(data: object): Promise<unknown>;
}

/** Puts a device that no other test uses into the list of devices. */
export async function addDevice(
  page: Page,
  model: keyof typeof FLEET,
  changes: Partial<FleetEntry> = {},
): Promise<OwnDevice> {
  const twin: FleetEntry = await (await page.request.post(`/control/${FLEET[model]}/twin`)).json();
  const device = { ...twin, name: `My ${model}`, ...changes };
  await page.evaluate((device) => void remote.addDevice(device), device);
  return { ...device, tell: (data) => page.request.post(`/control/${twin.cloudId}`, { data }) };
}

export const choose = (page: Page, { name }: OwnDevice) => shown(page).getByRole('button', { name }).first().click();
export const alert = (page: Page, text: string) => page.locator('ion-alert', { hasText: text });
export const screen = (page: Page, name: string) => page.locator(`ion-nav > ${name}:not(.ion-page-hidden)`);
export const board = (page: Page) => screen(page, 'app-dashboard');
export const list = (page: Page) => screen(page, 'app-devices');
