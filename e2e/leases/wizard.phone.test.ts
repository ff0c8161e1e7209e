/*
 * Writes a holiday lease on a phone, where days are picked in a calendar instead of typed. The
 * test picks the days, adds a property and a tenant, splits the total into three installments, and
 * compares the sums on the page with the stored lease and its invoices.
 */
import type { Locator, Page } from '@playwright/test';
import { addDays } from '#core/dates/day';
import { expect, test } from '#e2e/product';
import { agencyDay } from '#local/settings/agency-day';
import {
  addProperty,
  addTenant,
  button,
  choose,
  contact,
  field,
  newest,
  next,
  openWizard,
  save,
  typed,
  wizard,
} from './wizard-steps.ts';

const dayField = (page: Page, label: string): Locator =>
  wizard(page)
    .locator('date-time-picker .date')
    .and(page.getByRole('button', { name: label }));

async function pickDay(page: Page, label: string, day: string): Promise<void> {
  await dayField(page, label).click();
  const calendar = page.locator('date-picker-popover');
  const cell = calendar.locator(`[data-day="${day}"]`);
  const first = calendar.locator('[data-day]').first();
  // Turns the calendar one month at a time until it has a cell for the day. Days are written year
  // first, so comparing them as text tells the direction.
  while (!(await cell.count())) {
    const shown = (await first.getAttribute('data-day'))!;
    await button(calendar, shown < day ? 'Próximo mês' : 'Mês anterior').click();
    // Without this wait the next round could still read the old month and turn once too often.
    await expect(first).not.toHaveAttribute('data-day', shown);
  }
  await cell.click();
  await button(calendar, 'Ok').click();
}

test('a holiday stay is paid in installments', async ({ page, product }) => {
  const start = addDays(agencyDay(), 500);
  await openWizard(page, product);
  await choose(page, 'Tipo de aluguel', 'Temporada');
  await pickDay(page, 'Início', start);
  // A new start proposes an end seven days later; the test then shortens the stay to five nights.
  await expect(dayField(page, 'Fim')).toHaveText(typed(addDays(start, 7)));
  await pickDay(page, 'Fim', addDays(start, 5));
  await addProperty(page);
  await addTenant(page, contact(product, (one) => one.type === 'person' && one.values['cpf']).name);
  await field(page, 'Valor da diária').fill('600');
  await field(page, 'Número de parcelas').fill('3');
  // Five nights at 600 make 3000, or 1000 for each of three installments.
  await expect(field(page, 'Parcela 3 *')).toHaveValue('1.000,00');
  await next(page);
  await expect(page.locator('next-invoice-box')).toContainText(/3\s+faturas de\s+R\$\s1\.000,00/);
  await save(page);
  await button(page, 'Gerar agora').click();
  await expect(wizard(page)).toHaveCount(0);
  await expect(page.getByText('Aluguel criado')).toBeVisible();

  const { vacation_rental_receipt_option: option, ...stay } = newest(product);
  expect(stay).toMatchObject({ value: 3000, duration: 5, end_at: `${addDays(start, 5)}T12:00:00.000Z` });
  expect(option.installments.map(({ invoice_id }) => !!invoice_id)).toEqual([true, true, true]);
  expect(option.installments[2]!.description).toMatch(/^Parcela 3\/3, ref\. Locação temporada .* 14:00h à .* 12:00h$/);
});
