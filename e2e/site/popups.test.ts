/*
 * Takes a pop-up from a template through its whole life: dates, a failed save, activation, a
 * change made elsewhere, deactivation and deletion. The pop-up's title identifies its card in the
 * list throughout. A different pop-up is active at the start, which is what brings up the question
 * on activation.
 */
import { addButton } from '#e2e/add-button';
import { expect, test } from '#e2e/product';
import { AGENCY, button, loseNextWrite, useRowMenu } from '#e2e/users/steps';
import { sitePopups } from '#local/site/site-popups';
import { openSection } from './menus-steps.ts';

test('a pop-up is made from a template for whole days, activated and deleted', async ({ page, product }) => {
  await openSection(page, product, 'Pop-ups');
  const form = page.locator('edit-site-popup');
  const card = page.getByRole('article', { name: 'Feirão' });
  // The double click must open the templates just once, as the next line fails if it finds two
  // matching buttons.
  await addButton(page.locator('site-popups')).dblclick();
  await page.locator('site-popup-templates').getByRole('button', { name: 'Lançamento' }).click();
  await expect(form.getByRole('heading', { name: 'Chegou um novo empreendimento' })).toBeVisible();
  await form.getByRole('textbox', { name: 'Título' }).fill('Feirão');
  await form.getByRole('textbox', { name: 'Data inicial' }).fill('10/03/2040');
  await button(form, 'Salvar').click();
  await expect(form.getByText('Escolha um dia a partir da data inicial').first()).toBeVisible();
  await form.getByRole('textbox', { name: 'Data final' }).fill('11/03/2040');
  await loseNextWrite(page, 'sites-popup-templates');
  await button(form, 'Salvar').click();
  await expect(form.getByText('O pop-up não foi salvo')).toBeVisible();
  await button(form, 'Salvar').click();

  // Another pop-up would leave the site long before this one appears.
  await button(card, 'Ativar').click();
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText('“Plantão de vendas”');
  // Cancelling must leave the new pop-up inactive. After confirming, a single active mark on the
  // page shows that the other pop-up was switched off.
  await button(question, 'Cancelar').click();
  await expect(card.locator('.active-popup')).toHaveCount(0);
  await button(card, 'Ativar').click();
  await button(question, 'Ativar').click();
  await expect(card.locator('.active-popup')).toBeVisible();
  await expect(page.locator('.active-popup')).toHaveCount(1);
  // Days are stored as moments in UTC for a clock three hours behind it. 10 March begins at 03:00
  // UTC, and 11 March, which counts in full, ends at 02:59:59.999 UTC on 12 March.
  expect(sitePopups(product.services).all(AGENCY).at(-1)?.popup).toMatchObject({
    start_date: '2040-03-10T03:00:00.000Z',
    end_date: '2040-03-12T02:59:59.999Z',
  });

  // A colleague's changes are kept while this list is open.
  const popups = sitePopups(product.services);
  const stored = popups.all(AGENCY).at(-1)!;
  // The stored fields are spread first, so that just the content differs. The open list does not
  // have this text yet, and deactivating from it must not bring the old one back.
  popups.update(AGENCY, stored.db_id, { popup: { ...stored.popup, content: '<p>Até sábado</p>' } });
  await button(card, 'Inativar').click();
  await expect(card).toContainText('Até sábado');
  await expect(page.locator('.active-popup')).toHaveCount(0);

  await useRowMenu(page, 'Feirão', 'Excluir');
  await button(page.getByRole('alertdialog'), 'Excluir').click();
  await expect(card).toHaveCount(0);
});
