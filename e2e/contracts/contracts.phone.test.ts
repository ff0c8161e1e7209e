/*
 * Walks through list, details and form on a phone, where the details have a button back to the
 * list, and checks that an edit doesn't undo what was saved on the server in the meantime.
 */
import { newContractItem } from '#contracts/inputs/item-rules';
import { expect, test } from '#e2e/product';
import { contractRecords } from '#local/contracts/contract-records';
import { agencyDay } from '#local/settings/agency-day';
import { AGENCY, button } from '../leases/wizard-steps.ts';
import { contracts, details, field, openContracts, rowOf, save, stored, useMenu } from './contract-steps.ts';

test('a phone opens a contract, edits it, and comes back to the list', async ({ page, product }) => {
  const { code, db_id } = contracts(product).find((one) => one.has_invoice && one.indeterminate)!;
  // Only the next step shows this item, so it doesn't stop a change in the first one.
  contractRecords(product.services).update(AGENCY, db_id, {
    items: [{ ...newContractItem(agencyDay()), db_id: 'nameless', value: 10 }],
  });
  await openContracts(page, product);
  await rowOf(page, code).click();
  await useMenu(page, 'Editar');
  await field(page, 'Descrição').fill('Gestão completa');
  // A colleague saves the contract meanwhile.
  contractRecords(product.services).update(AGENCY, db_id, { value: 24_000, monthly_value: 2000 });
  await save(page);
  await button(details(page), 'Voltar').click();
  await expect(rowOf(page, code)).toContainText('Gestão completa');
  // The form was opened before the colleague's change and may still hold the older amounts. Saving
  // a new description must not write them back.
  expect(stored(product, code)).toMatchObject({ value: 24_000, monthly_value: 2000 });
});
