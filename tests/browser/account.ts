import type { Page } from '@playwright/test';
import type { OwnDevice } from './own-device';

/** Who has an account of the simulated cloud, and its passphrase. */
export const ANNA = ['anna@example.com', 'Reef2025'] as const;

/** Signs in to an account of the simulated cloud, to which the device belongs from now on. */
export async function useAccount(page: Page, { entry }: OwnDevice): Promise<void> {
  await page.request.post('/control/cloud', { data: { devices: { [entry.cloudId]: { owner: ANNA[0] } } } });
  await page.evaluate((login) => remote.signIn(...login), ANNA);
}
