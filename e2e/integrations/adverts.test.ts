/*
 * Tests the screen for adverts on property portals: adding and editing portals, switching their
 * leads, filling their plans and arranging the highlights. The helpers open menus and forms in the
 * page, while `stored` reads the resulting record directly from the local services. Some writes
 * are made to fail on purpose, to see that the screen then still shows what is really stored.
 */
import type { Page } from '@playwright/test';
import { adverts, type StoredAdvert } from '#local/integrations/advert-records';
import { expect, type Product, test } from '#e2e/product';
import { AGENCY, button, loseNextWrite, saveAndClose, start } from './steps.ts';

/**
 * Finds the agency's advert by the name of its portal. The advert must already exist, as the `!`
 * only silences the compiler.
 */
const stored = ({ services }: Product, name: string): StoredAdvert => adverts(services).all(AGENCY, { name })[0]!;

async function choose(page: Page, portal: string, option: string): Promise<void> {
  await button(page, `Ações: ${portal}`).click();
  await page.getByRole('menuitem', { name: option }).click();
}

/**
 * Leaves the form open and unsaved with the portal chosen, so that the caller can fill in the rest
 * and save.
 */
async function addPortal(page: Page, name: string): Promise<void> {
  await button(page, 'Adicionar portal').click();
  await page.locator('advert-form').getByRole('textbox', { name: 'Portal' }).click();
  await page.getByRole('option', { name }).click();
}

test('a portal is added, its leads are switched on and off, and a property is placed', async ({ page, product }) => {
  await start(page, product, 'adverts');
  await page.getByRole('tab', { name: 'Portais e redes' }).click();
  const form = page.locator('advert-form');
  const portal = 'Casa Mineira - OpenNavent';
  await addPortal(page, portal);
  await button(form, 'Salvar').click();
  await expect(page.getByText('Informe o código do cliente no portal').first()).toBeVisible();
  // The form can be saved with this code. Only switching on the leads has the code checked, and it
  // is refused there.
  await form.getByLabel('Código do cliente').fill('abc');
  await form.getByLabel('Simples').fill('2');
  await button(form, 'Salvar').click();

  await button(form, 'Ativar integração de leads').click();
  await expect(page.getByRole('alertdialog')).toContainText('não aceitou o código');
  await page.getByRole('alertdialog').getByRole('button').click();
  await form.getByLabel('Código do cliente').fill('50001');
  await button(form, 'Ativar integração de leads').click();
  await expect(page.getByText('A integração de leads foi alterada')).toBeVisible();
  // This write fails, so the leads must stay on. The card below still says so, and the record
  // keeps `lead_integration_active: true` although the form is saved once more with a new
  // description.
  await loseNextWrite(page, 'advert/*');
  await button(form, 'Desativar integração de leads').click();
  await expect(form.getByText('O anúncio não foi salvo').first()).toBeVisible();
  await form.getByLabel('Descrição').fill('Plano de teste');
  await saveAndClose(form);

  const card = page.getByRole('article', { name: portal });
  await expect(card).toContainText('Recebe leads');
  await button(card, 'Adicionar imóvel').click();
  await page.locator('search-properties property-item').first().click();
  await button(page, 'Confirmar').click();
  await expect(card).toContainText('1 de 2');
  // The card may show the property before the record has it, so the record is polled.
  await expect.poll(() => stored(product, portal).advert_plans[0]!.places).toHaveLength(1);
  expect(stored(product, portal)).toMatchObject({
    description: 'Plano de teste',
    settings: { lead_integration_active: true },
  });

  await choose(page, portal, 'Editar');
  // Switching the leads off takes effect at once: the form is closed without saving, and the card
  // still loses its note.
  await button(form, 'Desativar integração de leads').click();
  await expect(button(form, 'Ativar integração de leads')).toBeVisible();
  await button(form, 'Fechar').click();
  await expect(card).not.toContainText('Recebe leads');
});

test('a link opens an advert once, adverts are deleted and activated again, and the log loads further pages', async ({
  page,
  product,
}) => {
  await start(page, product, 'adverts?open=ZAP');
  const form = page.locator('advert-form');
  // The plan already holds 24 properties, so a limit of 3 is refused, while 40 is accepted and
  // shown as `24 de 40`.
  await form.getByLabel('Padrão').fill('3');
  await button(form, 'Salvar').click();
  await expect(form.getByText('Este plano já tem mais imóveis').first()).toBeVisible();
  await form.getByLabel('Padrão').fill('40');
  await saveAndClose(form);
  const plan = page.getByRole('group', { name: 'Padrão' });
  await expect(plan).toContainText('24 de 40');
  await loseNextWrite(page, 'advert/*');
  await plan.getByRole('button', { name: 'Remover' }).first().click();
  await expect(page.getByText('O anúncio não foi salvo').first()).toBeVisible();
  // The removal failed, so the count must not stay at 23.
  await expect(plan).toContainText('24 de 40');

  await choose(page, 'Imovelweb', 'Excluir');
  await button(page, 'Excluir').click();
  await expect(page.getByRole('article', { name: 'Imovelweb' })).toBeHidden();
  // No plan is typed in here. The 6 properties and the limit of 15 come back from the advert that
  // was just deleted.
  await addPortal(page, 'Imovelweb');
  await saveAndClose(form);
  await expect(page.getByRole('article', { name: 'Imovelweb' })).toContainText('6 de 15');

  await addPortal(page, 'Chaves na Mão');
  await form.getByRole('switch', { name: 'sem limite' }).check();
  await form.getByText('Venda').click();
  await button(form, 'Salvar').click();
  // The form stays open after this save and has to bring the address of the property feed into
  // view.
  await expect(form.getByText('imoveis.xml')).toBeInViewport();
  await button(form, 'Fechar').click();
  await page.getByRole('article', { name: 'Chaves na Mão' }).getByRole('switch').check();
  await expect
    .poll(() => stored(product, 'Chaves na Mão'))
    .toMatchObject({ all_properties: true, settings: { filters: { status: 'sale' } } });

  await choose(page, 'Imovelweb', 'Histórico do portal');
  await expect(page.locator('advert-logs-report .summary')).toHaveText(/77,40\s+・\s+30 Registros/);
});

test('the highlights are reordered by dragging, emptied and filled, and are read-only without the right', async ({
  page,
  product,
  elsewhere,
}) => {
  await start(page, product, 'adverts');
  const section = page.getByRole('list', { name: 'Para morar já' });
  // Gives the property of each place in the order shown, and null for an empty place, so gaps can
  // be compared as well. When passed straight to `expect.poll`, it reads the default `section`.
  const order = (within = section): Promise<(string | null)[]> =>
    within.getByRole('listitem').evaluateAll((places) => places.map((place) => place.getAttribute('data-property')));
  await section.getByRole('listitem').last().scrollIntoViewIfNeeded();
  const [a, b, c, d, e] = await order();
  await section.locator('[cdkDragHandle]').first().hover();
  await page.mouse.down();
  const third = (await section.getByRole('listitem').nth(2).boundingBox())!;
  // Angular's drag and drop starts only after the pointer has moved a few pixels, and sorts while
  // it passes over the items. A single jump might be missed, so the way is divided into 12 moves.
  await page.mouse.move(third.x + 60, third.y + 40, { steps: 12 });
  await page.mouse.up();
  // The first property lands on the third place: `a, b, c` becomes `b, c, a`, and the empty sixth
  // place stays last.
  await expect.poll(order).toEqual([b, c, a, d, e, null]);
  // Removing `b` leaves a gap at the first place instead of moving the others up. The last button
  // for adding then belongs to the sixth place, which gets filled.
  await section.getByRole('button', { name: 'Remover' }).first().click();
  await section.getByRole('button', { name: 'Adicionar imóvel' }).last().click();
  const added = page.waitForResponse(
    (reply) => reply.request().method() === 'POST' && reply.url().includes('/site-highlight/'),
  );
  await page.locator('search-properties property-item').first().click();
  // The second user reads the stored highlights, so the new one has to be saved before that page
  // opens.
  await added;
  const arranged = await order();
  expect([arranged[0], !!arranged[5]]).toEqual([null, true]);

  const other = await elsewhere();
  await start(other, product, 'adverts', 'bruno');
  const shown = other.getByRole('list', { name: 'Para morar já' });
  await expect.poll(() => order(shown)).toEqual(arranged);
  await expect(shown.getByRole('button', { name: 'Remover' })).toHaveCount(0);
  // This check fails if several buttons match, so it also confirms that just one place is empty.
  await expect(shown.getByRole('button', { name: 'Adicionar imóvel' })).toBeDisabled();
});
