import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { expect, shown, test } from './app';

const {
  CODE_MEDRIX4_SENSORPARA1_ACTVALUE: TEMPERATURE,
  CODE_MEDRIX4_DOSERWARNINGMASK: PUMP_WARNINGS,
  CODE_MEDRIX4_FEEDER1_FILLINGLEVEL: FILLING_LEVEL,
  CODE_MEDRIX4_MEM1_NEXTMEM: REMINDER,
} = CODES;
const INACTIVE = 65535;

test('an alarm of the device shows at the bell and in the list, leads to its sensor, and goes', async ({
  page,
  connect,
}) => {
  test.slow();
  const device = await connect();
  const set = (values: object) => device.tell({ set: values });
  const bell = (name: string) => shown(page).getByRole('button', { name, exact: true });
  // All else is well.
  const levels = [0, 1000, 2000, 3000].map((bank) => [FILLING_LEVEL + bank, 200]);
  await set({ ...Object.fromEntries(levels), [REMINDER]: INACTIVE, [REMINDER + 4]: INACTIVE });
  await page.evaluate(() => remote.show('app/shell', 'AppHelpPage'));
  // But there is newer firmware.
  await expect(bell('Notifications 1')).toBeVisible();

  await set({ [TEMPERATURE]: 400, [PUMP_WARNINGS]: 4 });
  await bell('Notifications 3').click();
  const list = page.locator('ion-modal');
  await expect(list.locator('ion-card')).toHaveText([/Temperature 1.*Alarm/, /Dosing pump 3.*Warning/, /Firmware/]);
  await set({ [PUMP_WARNINGS]: 0 });
  await expect(list.locator('ion-card')).toHaveCount(2);

  await list.getByRole('button', { name: 'Temperature 1' }).click();
  await expect(shown(page).getByText('Temperature 1')).toBeVisible();
  await expect(shown(page).getByText('Too high', { exact: true })).toBeVisible();
  await expect(list).toHaveCount(0);
  await set({ [TEMPERATURE]: 260 });
  await shown(page).locator('ion-back-button').click();
  await bell('Notifications 1').click();
  await list.getByRole('button', { name: 'Firmware update available' }).click();
  await expect(list).toContainText('7.54');
  await list.getByRole('button', { name: 'Close' }).click();
  await bell('Notifications').click();
  await expect(list).toContainText('No notifications at the moment');
});
