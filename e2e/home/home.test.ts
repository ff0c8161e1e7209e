/*
 * Checks how the home page keeps a user's choices, copes with failing and late answers, moves on
 * at midnight and passes on an authorization code. The tests act in the browser and compare the
 * result with the records in `product.services`, or replace single answers with routes. Where a
 * request or a new page is awaited, the waiting starts before the action that causes it, because
 * the event could otherwise be missed.
 */
import { addDays, addMonths } from '#core/dates/day';
import { instantOf } from '#core/dates/instant';
import type { CurrentUser } from '#core/user/user-profile';
import { expect, type Product, signIn, test } from '#e2e/product';
import { adverts as advertRecords } from '#local/integrations/advert-records';
import { AGENCY_ZONE, agencyDay } from '#local/settings/agency-day';
import { button, card, firstCards, place } from './steps.ts';

test.use({ homeCards: true });

/**
 * Reads a card's entry from the stored user, past the browser. It gives undefined while the user
 * has no dashboard or the card no entry, so a poll can wait for the entry to appear.
 */
const stored = ({ services }: Product, name: string) =>
  services.documents.get<CurrentUser>('users', 'ana-martins')?.dashboard?.find((item) => item.name === name);

test('order, hidden cards, switches and the ranking are kept after a reload', async ({ page, product }) => {
  await signIn(page, product);
  await expect.poll(() => firstCards(page)).toEqual(['billing', 'schedule', 'sales_pipeline']);
  const settings = page.getByRole('dialog');

  // Without saving, nothing changes.
  await button(page, 'Organizar cartões').click();
  await settings.getByRole('switch', { name: 'Faturamento' }).uncheck();
  await button(settings, 'Voltar').click();
  await expect(settings).toBeHidden();
  await button(page, 'Organizar cartões').click();
  await expect(settings.getByRole('switch', { name: 'Faturamento' })).toBeChecked();

  await settings.getByRole('switch', { name: 'Agenda' }).uncheck();
  await settings.getByRole('button', { name: /Ranking/ }).press('Home');
  await expect(settings.locator('sortable-item').first()).toContainText('Ranking');
  await button(settings, 'Salvar').click();
  await expect(settings).toBeHidden();
  // Ranking moves in front of billing, and the schedule, which was second, is hidden. So billing
  // becomes second and the sales pipeline remains third.
  await expect.poll(() => firstCards(page)).toEqual(['ranking', 'billing', 'sales_pipeline']);

  await button(await card(page, 'ranking'), 'Aluguéis').click();
  // A locator searches again at each use, so this one still finds the card after the reload below.
  const pipeline = await card(page, 'sales_pipeline');
  const everybodys = await pipeline.locator('header small').innerText();
  await pipeline.getByRole('switch').uncheck();
  await expect(pipeline.locator('header small')).not.toHaveText(everybodys);
  // The switch on a card is saved without a further button, some time after the click. Reloading
  // before that could lose the choice.
  await expect.poll(() => stored(product, 'sales_pipeline')?.config).toEqual({ show_all: false });

  await page.locator('.updates').getByText('Novos recursos e melhorias').click();
  await expect(page.frameLocator('iframe').getByRole('heading', { name: /^Versão/ })).toBeVisible();
  // The reload has to wait for this entry, or the notice about new features could still be there
  // afterwards.
  await expect.poll(() => product.services.documents.get('usersProfile', 'ana-martins')).toHaveProperty('last_version');

  await page.reload();
  await expect.poll(() => firstCards(page)).toEqual(['ranking', 'billing', 'sales_pipeline']);
  await expect(button(place(page, 'ranking'), 'Aluguéis')).toHaveAttribute('aria-pressed', 'true');
  await expect(pipeline.getByRole('switch')).not.toBeChecked();
  await expect(place(page, 'billing').getByRole('switch')).toBeChecked();
  await expect(page.locator('.updates')).toHaveCount(0);

  // An agency without properties has no cards about them.
  await button(page, 'Menu').click();
  await page.getByRole('button', { name: /^Imobiliária:/ }).click();
  await page.getByRole('button', { name: 'Porto Serviços Condominiais' }).click();
  await expect(page.locator('home-page')).toContainText('porto-servicos');
  await expect(await card(page, 'billing')).toContainText('Total ganho');
  await expect(place(page, 'radar')).toHaveCount(0);
});

test('a card that fails keeps its switch and leaves the others alone, and the last choice wins', async ({
  page,
  product,
}) => {
  // Only the first request fails, so that the retry further down gets a real answer.
  await page.route(/property_by_status/, (route) => route.fulfill({ status: 503, json: {} }), { times: 1 });
  // Holds back the answer for rentals until the one for sales is on the screen, which makes the
  // older request finish last.
  const slow = Promise.withResolvers<void>();
  await page.route(/ranking\?deal_interest=rent/, async (route) => {
    await slow.promise;
    await route.fulfill({ json: [{ db_id: 'x', name: 'Resposta Atrasada', total: 9, value: 9 }] });
  });
  await signIn(page, product);

  const ranking = await card(page, 'ranking');
  await button(ranking, 'Geral').click();
  const asked = page.waitForRequest(/deal_interest=rent/);
  await button(ranking, 'Aluguéis').click();
  // The request for rentals must have left before sales is chosen. Otherwise there might be no
  // late answer to ignore.
  await asked;
  await button(ranking, 'Vendas').click();
  await expect(ranking.locator('home-card')).toHaveAttribute('aria-busy', 'false');
  slow.resolve();

  const properties = await card(page, 'properties');
  await expect(properties.getByRole('alert')).toContainText('não pôde ser carregado');
  await expect(await card(page, 'team')).toContainText('Bruno Nakamura');
  // Exactly one alert: the failure stays within its own card.
  await expect(page.locator('home-page').getByRole('alert')).toHaveCount(1);
  await expect(properties.getByRole('switch')).toBeChecked();
  await button(properties, 'Tentar de novo').click();
  await expect(properties).toContainText('Venda');
  // A failed load must not change the stored choice either.
  expect(stored(product, 'properties')?.config).toEqual({ show_all: true });
  await expect(ranking).toContainText('Bruno Nakamura');
  // Checked at the end, after the steps with the other cards, so that the late answer has had time
  // to arrive.
  await expect(ranking).not.toContainText('Resposta Atrasada');
});

test('a home page that stays open moves on to the next day', async ({ page, product }) => {
  // The clock has to be replaced before the page loads, so that the page's timers run on it from
  // the start.
  await page.clock.install();
  // The route reads this at each request. The first answer covers March to May, and after the
  // change below an answer covers April to June.
  let oldest = '2026-03-01';
  const sums = { total_sale: 1, total_rent: 0, month_prevision: 0, total_commission: 0, new_deals: 0 };
  await page.route('**/user-billing*', (route) =>
    route.fulfill({ json: [0, 1, 2].map((later) => ({ ...sums, month: addMonths(oldest, later) })) }),
  );
  await signIn(page, product);
  const billing = (await card(page, 'billing')).locator('.selected-chart');
  await expect(billing).toHaveText('mai. 2026');
  await page.getByRole('button', { name: 'Mês anterior' }).click();
  // From here on, April is selected and the next answer will bring a new month, June.
  oldest = '2026-04-01';
  const [date, birthdays] = [page.locator('.welcome .where span').first(), await card(page, 'birthdays')];
  const today = await date.innerText();
  const tomorrow = addDays(agencyDay(), 1);
  await expect(birthdays).toBeVisible();

  const asked = page.waitForRequest(new RegExp(`day=${tomorrow}`));
  // The session's token has expired by then. Requests that wait for the new one would time out after a minute.
  const renewed = page.waitForResponse('**/identity/renew');
  // Setting the time fires no timers; `runFor` does that. The 59 seconds stay below the minute
  // after which waiting requests time out. Once the new token is there, 2 more seconds take the
  // clock past the full minute, to 00:01:01.
  await page.clock.setSystemTime(instantOf(tomorrow, '00:00', AGENCY_ZONE));
  await page.clock.runFor(59_000);
  await renewed;
  await page.clock.runFor(2000);
  await asked;
  await expect(date).not.toHaveText(today);
  await expect(place(page, 'billing').getByRole('rowheader', { name: 'jun' })).toBeAttached();
  await page.getByRole('button', { name: 'Próximo mês' }).click();
  // One step forward from April leads to May, so the selection has survived the new data. The
  // button stays enabled because June now follows.
  await expect(billing).toHaveText('mai. 2026');
  await expect(page.getByRole('button', { name: 'Próximo mês' })).toBeEnabled();
  await expect(page.getByRole('heading', { name: 'Boa noite, Ana!' })).toBeVisible();
});

test("a marketplace's authorization code is sent whole, and only once", async ({ page, product, context }) => {
  const adverts = advertRecords(product.services);
  const { db_id } = adverts.all('serra-azul')[0]!;
  // Unencoded, `&` and `#` would cut the code short in an address. `encodeURIComponent` turns it
  // into `a%26b%3Dc%20%231`, and the page has to restore the exact text.
  adverts.update('serra-azul', db_id, { auth_code: 'a&b=c #1' });
  await signIn(page, product);
  await expect(page.locator('home-page')).toBeVisible();

  const opened = context.waitForEvent('page');
  await page.goto(`${product.address}/?code=${encodeURIComponent('a&b=c #1')}`);
  await expect((await opened).getByText('Autorizado')).toBeVisible();
  expect(adverts.get('serra-azul', db_id)!.settings).toMatchObject({ lead_integration_active: true });
  // The code has to disappear from the address, or a reload would send it again.
  await expect(page).toHaveURL(`${product.address}/#/home`);
});
