import type { Locator, Page } from '@playwright/test';
import { addButton } from '#e2e/add-button';
import { expect, signIn, test } from '#e2e/product';
import { contactRecords } from '#local/contacts/contact-records';
import { dealRecords } from '#local/deals/deal-records';
import { dealRotations } from '#local/deals/rotations/rotation-records';
import { cards, openBoard, refuseOnce, setUp, storedStages } from './board-steps.ts';
import { AGENCY, button, HOUSE, stored } from './deal-page-steps.ts';

const editor = (page: Page, name: string): Locator =>
  page.getByRole('listitem').filter({ hasText: new RegExp(`^\\s*\\w*\\s*${name}`) });
const titles = (page: Page): Locator => page.locator('board-column h2');
const option = (page: Page, name: string): Promise<void> => page.getByRole('option', { name }).first().click();

test('a pipeline is saved after its first save has failed halfway; another one is deleted and its deals move', async ({
  page,
  product,
}) => {
  await openBoard(page, product);
  await button(page, 'Vendas').click();
  await page.getByRole('menuitem', { name: 'Novo funil' }).click();
  await page.getByLabel('Nome do funil').fill('Parcerias');
  await page.getByLabel('Sigla').fill('par');
  await page.getByLabel('Tipo').click();
  await option(page, 'Cartões');
  await button(page, 'Nova etapa: Adicionar etapa').click();
  await expect(page.getByLabel('Nome da etapa').nth(2)).toBeFocused();
  for (const [i, name] of ['Reunião', 'Acordo', 'Convite'].entries())
    await page.getByLabel('Nome da etapa').nth(i).fill(name);
  await page.getByLabel('Posição').nth(2).fill('1');
  await page.keyboard.press('Enter');
  let inserts = 0;
  await page.route('**/v1/pipelines', (route) =>
    ++inserts === 2 ? route.fulfill({ status: 500, json: {} }) : route.fallback(),
  );
  await button(page, 'Salvar').click();
  await expect(page.getByText('Nem todas as etapas foram salvas').first()).toBeVisible();
  await button(page, 'Salvar').click();
  await expect(titles(page)).toHaveText(['Convite', 'Reunião', 'Acordo']);

  await button(page, 'Parcerias').click();
  await page.getByRole('menuitem', { name: 'Captação' }).click();
  await expect(titles(page).first()).toHaveText('Indicado');
  const count = dealRecords(product.services).count(AGENCY);
  await setUp(page, 'Editar funil');
  await refuseOnce(page, 'DELETE', /pipeline-groups/);
  await button(page, 'Excluir funil').click();
  await page.getByRole('radio', { name: 'Excluir também' }).check();
  await button(page, 'Excluir').click();
  await expect(page.getByText('O funil não foi excluído')).toBeVisible();
  await button(page, 'Excluir funil').click();
  await button(page, 'Excluir').click();
  await expect(button(page, 'Vendas')).toBeVisible();
  expect([storedStages(product, 'CAP'), dealRecords(product.services).count(AGENCY)]).toEqual([[], count]);
});

test('stages are reordered and deleted with their deals moved; reasons for a loss are edited', async ({
  page,
  product,
}) => {
  await openBoard(page, product);
  await setUp(page, 'Editar funil');
  await editor(page, 'Visita').getByRole('button').first().press('Home');
  for (const [gone, target] of [
    ['Proposta', 'Documentação'],
    ['Documentação', 'Escritura'],
  ] as const) {
    await button(editor(page, gone), 'Excluir etapa').click();
    await page.locator('pipeline-group-delete picker-field').click();
    await expect(page.getByRole('option', { name: 'Proposta Vendas' })).toHaveCount(0);
    await option(page, target);
    await button(page, 'Excluir').click();
  }
  await button(page, 'Salvar').click();
  await expect(titles(page)).toHaveText(['Visita', 'Novo contato', 'Atendimento', 'Escritura']);
  await expect(cards(page, 'Escritura').filter({ hasText: HOUSE })).toBeVisible();

  await setUp(page, 'Etapas de todos os funis');
  await page.getByRole('button', { name: 'Vendas: Nova etapa' }).click();
  await page.getByLabel('Nome da etapa').fill('Pós-venda');
  await page.keyboard.press('Enter');
  await page.getByRole('listitem').filter({ hasText: '5 - Pós-venda' }).getByRole('button').first().press('ArrowUp');
  await expect.poll(() => storedStages(product, 'VND')[3]?.name).toBe('Pós-venda');
  await button(page, 'Voltar').click();
  await expect(titles(page).nth(3)).toHaveText('Pós-venda');

  await setUp(page, 'Motivos de perda');
  await addButton(page).click();
  await page.getByLabel('Nome').fill('Mudou de cidade');
  await page.getByRole('switch').uncheck();
  await button(page, 'Salvar').dblclick();
  await expect(page.getByRole('row').filter({ hasText: 'Mudou de cidade' })).toContainText('Inativo');
});

test('a rotation is created, cloned, disabled and deleted', async ({ page, product }) => {
  const rules = () =>
    dealRotations(product.services)
      .all(AGENCY)
      .filter(({ description }) => description.startsWith('Plantão'));
  const act = async (rule: string, action: string): Promise<void> => {
    await button(page, `Ações: ${rule}`).click();
    await option(page, action);
  };
  await signIn(page, product);
  await page.locator('#menu-adverts_and_rotations').press('Enter');
  await page.locator('#menu-deals_rotations').click();
  await addButton(page).click();
  await page.getByRole('menuitem', { name: 'Rodízio' }).click();
  const form = page.locator('deal-rotation-form');
  await form.getByLabel('Nome').fill('Plantão');
  await button(page, 'Salvar').click();
  await expect(form.getByLabel('Usuários')).toBeFocused();
  await page.keyboard.press('Enter');
  for (const name of ['Sofia', 'Bruno']) await option(page, name);
  await page.locator('users-select .button.main').click();
  await form.getByLabel('Funil').click();
  await option(page, 'Locação');
  // Several neighborhoods begin with the first text, only one with the second.
  await form.getByLabel('Bairros').fill('Vila');
  await form.getByLabel('Códigos de imóveis').fill('12, 15');
  await button(page, 'Salvar').click();
  await expect(form).toContainText('Mais de um nome tem esse texto.');
  await form.getByLabel('Bairros').fill('Pinh');
  await button(page, 'Salvar').click();

  await act('Plantão', 'Duplicar');
  await form.getByRole('radio', { name: 'Redistribuição' }).check();
  await form.getByLabel('Hora final').fill('19:30');
  await button(page, 'Salvar').click();
  // Keep the changes that another user makes while the list is open.
  await expect(button(page, 'Ações: Plantão (cópia)')).toBeVisible();
  dealRotations(product.services).update(AGENCY, rules().at(-1)!.db_id, { end_time: '20:00' });
  await act('Plantão (cópia)', 'Inativar');
  const both = { codes: ['12', '15'], neighborhoods: ['Pinheiros, São Paulo'], users: [{}, {}] };
  await expect.poll(rules).toMatchObject([
    { ...both, active: true },
    { ...both, active: false, end_time: '20:00' },
  ]);

  await button(page, 'Filtrar').click();
  await page.locator('deals-rotation-filter').getByText('Inativo', { exact: true }).click();
  await button(page, 'Aplicar').click();
  await expect(button(page, 'Ações: Plantão')).toHaveCount(0);
  await act('Plantão (cópia)', 'Excluir');
  await button(page, 'Excluir').click();
  await expect(page.locator('deal-rotation-item', { hasText: 'Plantão' })).toHaveCount(0);
  expect(rules()).toHaveLength(1);
});

test("a contact's tab shows deals, reserves and properties, and a share is ended", async ({ page, product }) => {
  const contacts = contactRecords(product.services);
  const helena = () => contacts.all(AGENCY).find(({ name }) => name === 'Helena Prado')!;
  const tab = page.locator('contact-deals');
  const open = async (code: string): Promise<void> => {
    await page.goto(`${product.address}/#/contacts/person-${code}`);
    await page.getByRole('tab', { name: 'Desempenho' }).click();
  };
  await signIn(page, product);
  await page.locator('home-page').waitFor();
  await open(helena().code);
  await expect(tab.getByRole('button', { name: /Rua Aspicuelta.*Vila Madalena/ })).toContainText('R$');
  await button(tab, 'Compartilhado').click();
  await option(page, 'Encerrar compartilhamento');
  await expect(tab.locator('contact-manager')).toHaveCount(0);
  expect(helena().shared).toEqual([]);

  await open(contacts.get(AGENCY, stored(product, HOUSE).contact_id!)!.code);
  await expect(tab.getByRole('progressbar', { name: HOUSE })).toHaveText('57%');
  await expect(tab.locator('reserve')).toContainText('Reserva');
  await tab.getByText(HOUSE).first().click();
  await expect(page.locator('deal-info h2')).toContainText(HOUSE);
});
