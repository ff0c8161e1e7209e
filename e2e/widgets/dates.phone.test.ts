/*
 * Tests the date and time pickers by touch. Changes to a day or a time take effect with the OK
 * button, and the stored value is read from an output as UTC, three hours ahead of the time shown.
 */
import { expect, openShowcase, test } from '#e2e/showcase';

test('an appointment is moved to another day and time', async ({ page }) => {
  await openShowcase(page, 'dates');
  const visit = page.locator('output[data-name=visit]');
  const field = page.locator('date-time-picker').first();
  await field.getByRole('button', { name: 'Visit: dom., 01 03 2026' }).tap();
  const popover = page.getByRole('dialog');
  await popover.getByRole('button', { name: 'março 2026' }).tap();
  await expect(popover.getByRole('option', { name: '2026' })).toBeInViewport();
  // Choosing a year keeps the month, so March 2026 becomes March 2027, and one step forward
  // reaches April.
  await popover.getByRole('option', { name: '2027' }).tap();
  await popover.getByRole('button', { name: 'Próximo mês' }).tap();
  await popover.getByRole('button', { name: 'quinta-feira, 15 de abril de 2027' }).tap();
  await popover.getByRole('button', { name: 'OK' }).tap();
  // The day moves but the time stays: 15:30 on the screen is 18:30 in UTC.
  await expect(visit).toHaveText('2027-04-15T18:30:00.000Z');

  await field.getByRole('button', { name: 'Hora: 15:30' }).tap();
  await popover.getByRole('radio', { name: '9', exact: true }).tap();
  await popover.getByRole('radio', { name: '45' }).tap();
  await popover.getByRole('button', { name: 'OK' }).tap();
  // Now the time moves and the day stays: 09:45 becomes 12:45 in UTC.
  await expect(visit).toHaveText('2027-04-15T12:45:00.000Z');

  await field.getByRole('button', { name: 'Hora: 09:45' }).tap();
  await popover.getByRole('button', { name: 'Cancelar' }).tap();
  // Cancelling leaves the stored value as it was.
  await expect(visit).toHaveText('2027-04-15T12:45:00.000Z');
});

test('a date is cleared, and the form reports that it is required', async ({ page }) => {
  await openShowcase(page, 'dates');
  await page.getByRole('button', { name: 'Limpar' }).tap();
  await expect(page.locator('output[data-name=day]')).toBeEmpty();
  const missing = page.getByRole('button', { name: 'In a form' });
  await missing.focus();
  // The message appears when the field is left, even though nothing was typed.
  await missing.blur();
  await expect(page.getByText('Preencha este campo')).toBeVisible();
});
