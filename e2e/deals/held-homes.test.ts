/*
 * Checks what a user is told when somebody else finishes first, once for the property and once for
 * the deal itself. The page is brought to its last step, then the records are changed directly,
 * and the save that follows must be refused with the reason. home picks the property from the
 * rental deal's first reserve, and winElsewhere creates the competing deal with its won reserve.
 */
import { expect, type Product, test } from '#e2e/product';
import { dealRecords } from '#local/deals/deal-records';
import { reserveRecords } from '#local/deals/reserves/reserve-records';
import { propertyRecords } from '#local/properties/property-records';
import { AGENCY, button, openDeal, stored, STUDIO } from './deal-page-steps.ts';

const home = (product: Product): number =>
  reserveRecords(product.services).all(AGENCY, { deal: stored(product, STUDIO).db_id })[0]!.property_id;

/** Another user wins a deal for the same property. */
function winElsewhere({ services }: Product, property_id: number): void {
  // Copies a won rental without its keys, so that insert creates a separate deal.
  const {
    db_id: _id,
    code: _code,
    ...other
  } = dealRecords(services).all(AGENCY, { status: 'win', interest: 'rent' })[0]!;
  const { db_id: deal_id, contact_id } = dealRecords(services).insert(AGENCY, other);
  // The copied reserve is bound to the wanted property, the new deal and that deal's contact, so
  // the new records agree with one another.
  const { db_id: _own, code: _number, ...reserve } = reserveRecords(services).all(AGENCY, { status: 'deal_win' })[0]!;
  reserveRecords(services).insert(AGENCY, { ...reserve, property_id, deal_id, contact_id, finality: 'rent' });
}

test('the second user is told who has the property, and that another user has closed the deal', async ({
  page,
  product,
}) => {
  const property = home(product);
  const { address } = propertyRecords(product.services).get(AGENCY, property)!;
  await openDeal(page, product, STUDIO);
  const form = page.locator('property-reserve-form');
  await button(page, 'Reservas & Propostas: Adicionar').click();
  await button(page, 'Adicionar imóvel').click();
  await page.locator('search-properties').getByRole('searchbox').fill(address);
  await page.locator('search-properties').getByRole('row').filter({ hasText: address }).first().click();
  await button(page, 'Confirmar').click();
  await button(page.locator('property-reserve-card'), 'Continuar').click();
  // Has to come after the form is filled: the property could still be chosen then, and the save
  // has to find the conflict.
  winElsewhere(product, property);
  await button(form, 'Salvar').click();
  await expect(form).toContainText('Este imóvel já foi alugado em outro negócio. Cliente: ');

  await page.reload();
  await button(page, 'Perder').click();
  await page.locator('lost-reason-form').getByLabel('Por que').click();
  await page.getByRole('option').first().click();
  // The deal is won while the reason form is open. The late answer must not overwrite that status.
  dealRecords(product.services).update(AGENCY, stored(product, STUDIO).db_id, { status: 'win' });
  await button(page.locator('lost-reason-form'), 'Salvar').click();
  await expect(page.getByText('O negócio não foi salvo. Ele já foi encerrado.')).toBeVisible();
  await expect(button(page, 'Perder')).toHaveCount(0);
  expect(stored(product, STUDIO).status).toBe('win');
});
