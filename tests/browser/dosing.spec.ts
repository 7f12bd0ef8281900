import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { expect, shown, test } from './app';
import { alert } from './devices';

test('a dose is only told of once the pump has it, and a flow counts when it is typed to its end', async ({
  page,
  connect,
}) => {
  const pumps = await connect();
  const { CODE_MEDRIX4_DOSINGPUMP1_DOSESPECIFICAMOUNT: AMOUNT, CODE_MEDRIX4_DOSINGPUMP1_FLOWRATE: FLOW } = CODES;
  await page.evaluate(() => remote.show('features/dosing', 'DosingPage'));
  await shown(page).getByRole('button', { name: 'Dosing pump 1 Calcium' }).click();
  const button = (name: string) => shown(page).getByRole('button', { name, exact: true });
  await shown(page).getByRole('radio', { name: 'Dose specific amount' }).click({ force: true });
  await button('Dose').click();
  const prompt = alert(page, 'Dose specific amount');
  await prompt.getByRole('button', { name: 'Dose' }).click();
  await prompt.getByRole('textbox').fill('2.5');
  await pumps.tell({ faults: { refuse: [AMOUNT] } });
  await prompt.getByRole('button', { name: 'Dose' }).click();
  await alert(page, 'The device has refused this.').getByRole('button', { name: 'OK' }).click();
  await pumps.tell({ faults: { refuse: [] } });
  await button('Dose').click();
  await alert(page, 'Dose specific amount').getByRole('textbox').fill('2.5');
  await alert(page, 'Dose specific amount').getByRole('button', { name: 'Dose' }).click();
  await alert(page, 'Dose 2.5mL').getByRole('button', { name: 'OK' }).click();
  expect(await pumps.writes()).toContainEqual({ code: AMOUNT, value: 25 });

  // Each digit is a flow of its own: only the last one counts.
  await shown(page).getByLabel('Max. flow').fill('');
  await shown(page).getByLabel('Max. flow').pressSequentially('200');
  await shown(page).getByLabel('Max. flow').press('Enter');
  await expect(page.getByText('Changes saved')).toBeVisible();
  await expect(shown(page).getByLabel('Desired flow (64.6 ... 200)')).toHaveValue('64.6');
  expect(await pumps.value(FLOW)).toBe(2000);
});
