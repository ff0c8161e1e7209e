/*
 * Checks that a form isn't saved while a date or time in it can't be read. A table gives the form,
 * the field, a text that fails, its correction and a function that opens the form, and a loop
 * turns each row into a test. The final test applies the same rule to options that are folded
 * away.
 */
import type { Locator, Page } from '@playwright/test';
import { add, openCalendar } from '#e2e/calendar/steps';
import { choose, openDeal } from '#e2e/deals/deal-page-steps';
import { button, openAt } from '#e2e/financial/steps';
import { act } from '#e2e/invoices/steps';
import { openWizard } from '#e2e/leases/wizard-steps';
import { expect, type Product, test } from '#e2e/product';

const LOST = 'Apartamento de 3 dormitórios em Paraíso';

type Open = (page: Page, product: Product) => Promise<unknown>;

/**
 * Returns an opener instead of running it, because the table is built before a test has its page.
 */
const editDeal =
  (title: string): Open =>
  async (page, product) => {
    await openDeal(page, product, title);
    await choose(page, 'Editar');
  };

async function newTask(page: Page, product: Product): Promise<void> {
  await openCalendar(page, product);
  await add(page, 'Tarefa');
  // With a title filled in, an empty title can't be what stops the save.
  await page.getByLabel('Título').fill('Chaves');
}

/** Forms that could be saved without the date, because they keep the old value until a new one is complete. */
const forms: [form: string, field: string, typed: string, corrected: string, open: Open][] = [
  ['calendar-item-form', 'Data inicial', '15/12', '15/12/2090', newTask],
  ['calendar-item-form', 'Hora inicial', '25:00', '15:00', newTask],
  ['deal-form', 'Negócio perdido', '31/11/2026', '', editDeal(LOST)],
  ['deal-form', 'Saída', '15/12', '15/12/2090', editDeal('Uma semana em Paraíso')],
  ['deal-form', 'Vencimento', '15/12', '15/12/2090', editDeal(LOST)],
  [
    'invoice-form',
    'Até',
    '15/12',
    '15/12/2090',
    async (page, product) => {
      await openAt(page, product, 'invoices', 'ana');
      await page.locator('data-table .row').first().click();
      await act(page, 'Editar', false);
    },
  ],
  [
    'lease-form',
    'Só em faturas a partir de',
    '15/12',
    '15/12/2090',
    async (page, product) => {
      await openWizard(page, product, '10');
      await page.locator('#next-btn').click();
      await page.getByRole('button', { name: 'Mais opções' }).first().click();
    },
  ],
];

// The texts fail for different reasons: 15/12 has no year, 25:00 is no time of day, and November
// has no day 31. An empty correction means that the field may be cleared.
for (const [name, label, typed, corrected, open] of forms)
  test(`${name} isn't saved with "${typed}" in "${label}"`, async ({ page, product }) => {
    await open(page, product);
    const form = page.locator(name);
    const field: Locator = form.getByLabel(label).first();
    await field.fill(typed);
    await button(form, 'Salvar').click();
    // The refused save has to lead the user to the field, not just do nothing.
    await expect(field).toBeFocused();
    await expect(field).toHaveAttribute('aria-invalid', 'true');
    await field.fill(corrected);
    await button(form, 'Salvar').click();
    // The form goes away once it is saved, which shows that the date was what held it back.
    await expect(form).toHaveCount(0);
  });

test("a lease item's options stay open while their date can't be read", async ({ page, product }) => {
  await openWizard(page, product, '10');
  await page.locator('#next-btn').click();
  await page.getByRole('button', { name: 'Mais opções' }).first().click();
  const start = page.getByLabel('Só em faturas a partir de').first();
  const fold = page.getByRole('button', { name: 'Menos opções' }).first();
  await start.fill('15/12');
  // Folding removes the input, as the last check shows. Doing so now would hide a text that hasn't
  // become a date, so the options stay open and the field is marked.
  await fold.click();
  await expect(start).toHaveAttribute('aria-invalid', 'true');
  await start.fill('15/12/2090');
  await fold.click();
  await expect(start).toHaveCount(0);
});
