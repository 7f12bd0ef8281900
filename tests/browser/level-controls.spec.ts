import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { expect, shown, test } from './app';

const STATE = CODES.CODE_MEDRIX4_LEVELSENSORCONTROL1_ACTSTATE;

test('a water change is started and stopped in the list, and an alarm reset on its page', async ({ page, connect }) => {
  const device = await connect();
  await page.evaluate(() => remote.show('features/level-control', 'LevelControlsTabsPage'));
  const second = shown(page).locator('app-level-control-row').nth(1);
  const commands = second.getByRole('group', { name: 'Level control 2' });
  await commands.getByRole('button', { name: 'Start water change' }).click();
  // The overlay stays until the list shows it.
  await expect(second).toContainText('Draining');
  await second.getByRole('button', { name: 'Stop water change' }).click();
  await expect(second).toContainText('Idle');

  await device.tell({ set: { [STATE + 1]: 128 } });
  await expect(second).toContainText('Alarm');
  await second.getByRole('button', { name: 'Level control 2' }).click();
  // The list has such buttons too.
  const settings = page.locator('app-level-controls-settings');
  const reset = settings.getByRole('button', { name: 'Reset alarm' });
  await expect(reset).toBeEnabled();
  await device.tell({ faults: { refuse: [STATE + 1] } });
  await reset.click();
  await page
    .getByRole('alertdialog')
    .filter({ hasText: 'could not be reset' })
    .getByRole('button', { name: 'OK' })
    .click();
  await device.tell({ faults: { refuse: [] } });
  await reset.click();
  await expect(settings.getByText('No alarm')).toBeVisible();

  // It would begin with the old sensors.
  const start = settings.getByRole('button', { name: 'Start water change' });
  await expect(start).toBeEnabled();
  await settings.locator('ion-select', { hasText: 'Level sensor' }).first().click();
  await page.getByRole('radio', { name: '7', exact: true }).click();
  await expect(start).toBeDisabled();
  await settings.getByRole('button', { name: 'Save' }).click();
  await expect(start).toBeEnabled();
});

test('typed reaction times are not lost by a tap on the next page of sensors', async ({ page, connect }) => {
  await connect();
  await page.evaluate(() => remote.show('features/level-control', 'LevelControlsTabsPage'));
  const bar = (name: string) => shown(page).locator('ion-segment-button', { hasText: name });
  await bar('Sensors').click();
  const time = shown(page).getByLabel('Reaction time').first();
  await time.fill('7');
  await bar('9-16').click();
  await page.getByRole('button', { name: 'No', exact: true }).click();
  await expect(bar('1-8')).toHaveClass(/segment-button-checked/);
  await expect(time).toHaveValue('7');
  await bar('9-16').click();
  await page.getByRole('button', { name: 'Yes', exact: true }).click();
  await expect(shown(page).getByText('Level sensor 9')).toBeVisible();
  await expect(time).toHaveValue('1');
});
