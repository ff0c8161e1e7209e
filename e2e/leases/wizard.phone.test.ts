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

test('a holiday stay is paid in installments', async ({ page, product }) => {
  const start = addDays(agencyDay(), 500);
  await openWizard(page, product);
  await choose(page, 'Tipo de aluguel', 'Temporada');
  await field(page, 'Início *').fill(typed(start));
  await expect(field(page, 'Fim *')).toHaveValue(typed(addDays(start, 7)));
  await field(page, 'Fim *').fill(typed(addDays(start, 5)));
  await addProperty(page);
  await addTenant(page, contact(product, (one) => one.type === 'person' && one.values['cpf']).name);
  await field(page, 'Valor da diária').fill('600');
  await field(page, 'Número de parcelas').fill('3');
  await expect(field(page, 'Parcela 3 *')).toHaveValue('1.000,00');
  await next(page);
  await expect(page.locator('next-invoice-box')).toContainText(/3\s+faturas de\s+R\$\s1\.000,00/);
  await save(page);
  await button(page, 'Gerar agora').click();
  await expect(wizard(page)).toHaveCount(0);
  // The list behind the wizard doesn't show vacation rentals, so the details open.
  await expect(page.locator('lease-details')).toContainText('5 noites');

  const { vacation_rental_receipt_option: option, ...stay } = newest(product);
  expect(stay).toMatchObject({ value: 3000, duration: 5, end_at: `${addDays(start, 5)}T12:00:00.000Z` });
  expect(option.installments.map(({ invoice_id }) => !!invoice_id)).toEqual([true, true, true]);
  expect(option.installments[2]!.description).toMatch(/^Parcela 3\/3, ref\. Locação temporada .* 14:00h à .* 12:00h$/);
});
