/*
 * Drives the calendar in a browser as its users would, and compares the screen with the records
 * that the server keeps. New items go on DAY, two months ahead, and goTo or goToMonth brings the
 * view there. A test opens the calendar, acts in the form or the details, and waits for the screen
 * to settle before it reads the records, because a plain read through stored happens once and
 * doesn't wait. Failed saves are played by a route that answers a single request, so the next try
 * reaches the server.
 */
import type { Page } from '@playwright/test';
import { addButton } from '#e2e/add-button';
import { addDays, addMonths, type Day, firstOfMonth } from '#core/dates/day';
import { today } from '#core/dates/instant';
import { expect, signIn, test } from '#e2e/product';
import { calendarRecords } from '#local/calendar/calendar-records';
import { add, button, details, entries, filterBy, form, openCalendar, stored } from './steps.ts';

/** A month in which the demo has few items. */
const MONTH = addMonths(firstOfMonth(today('America/Sao_Paulo')), 2);
/**
 * MONTH is the first of its month, so nine days later is always the 10th.
 */
const DAY = addDays(MONTH, 9);
/**
 * The date fields take the day first: "2031-05-10" is split into its three parts, reversed and
 * joined as "10/05/2031".
 */
const typed = (day: Day): string => day.split('-').reverse().join('/');
const row = (page: Page, title: string) => page.locator('schedule').getByRole('row').filter({ hasText: title });

/** Picks a day of the month after next in the small month, which opens at today. */
async function goTo(page: Page, day: Day): Promise<void> {
  // The month name opens the small calendar. The double click then counts as two steps forward,
  // which is the same distance as between today's month and MONTH. A day of another month wouldn't
  // be reached this way.
  await page.locator('.month-name').click();
  await page.locator('navigation-calendar').getByRole('button', { name: 'Próximo mês' }).dblclick();
  await page.locator(`navigation-calendar [data-day="${day}"]`).click();
}

async function goToMonth(page: Page): Promise<void> {
  await button(page, 'Próximo').dblclick();
  // The 21st is too deep in the month to show up as a spare day at the edge of a neighboring
  // month. Seeing it proves that both clicks have counted, so later steps can't act on the wrong
  // grid.
  await expect(page.locator(`calendar-grid [data-date="${addDays(MONTH, 20)}"]`)).toBeVisible();
}

test('a visit is planned, found in every period, marked as done and edited', async ({ page, product }) => {
  const title = 'Visita com Helena Prado';
  await openCalendar(page, product);
  await goToMonth(page);
  await add(page, 'Visita');
  await form(page).getByLabel('Data inicial').fill(typed(DAY));
  await form(page).getByLabel('Hora inicial').fill('16:00');
  // The end was not typed. It follows the start by one hour: 16:00 gives 17:00.
  await expect(form(page).getByLabel('Hora final')).toHaveValue('17:00');
  await button(page, 'Adicionar imóveis à visita').click();
  await page.getByRole('dialog').last().getByRole('row').first().click();
  await page.getByRole('dialog').last().locator('.button.main').click();
  await form(page).getByLabel('Local').fill('Rua Girassol 40');
  await page.getByRole('option').first().click();
  // The note holds markup and a bare web address on purpose. The details must show the tags as the
  // typed characters, and turn the address into a link that opens in a new tab.
  await form(page).getByLabel('Adicionar observação').fill('Levar <b>a planta</b> de casa.com.br/12');
  await button(page, 'Vincular contato').click();
  await page.locator('search-contact input').fill('Helena Prado');
  await page.locator('found-contact', { hasText: 'Helena Prado' }).click();
  await expect(form(page).getByRole('checkbox', { name: 'Email' })).toBeChecked();
  await button(page, 'Salvar').click();

  await expect(details(page)).toContainText('Levar <b>a planta</b>');
  await expect(details(page).getByRole('link', { name: 'casa.com.br/12' })).toHaveAttribute('target', '_blank');
  await expect(details(page)).toContainText('Rua Girassol, 40');
  const liked = button(details(page), 'Gostou');
  // The route must be in place before the click. It answers one change with an error and is then
  // used up, so the second click on the same button is really saved.
  await page.route('**/v1/calendar-item/*', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await liked.click();
  await expect(page.getByText('O compromisso não foi alterado').first()).toBeVisible();
  // The button may show the new state at once, but after the error it must be back at "not
  // pressed".
  await expect(liked).toHaveAttribute('aria-pressed', 'false');
  // The second change is saved after the first.
  await liked.click();
  await button(page, 'Marcar como realizado').click();
  // The screen can change before the server has saved, so the records are read again and again
  // until both changes are there.
  await expect.poll(() => stored(product, title)[0]).toMatchObject({ done: true, properties: [{ visit_liked: true }] });
  // Waits until no status is shown any more before the details are closed.
  await expect(details(page).getByRole('status')).toHaveCount(0);
  await button(page, 'Fechar').click();
  await expect(entries(page, title)).toHaveClass(/entry-settled/);

  await page.locator(`calendar-grid [data-date="${DAY}"] .grid-day-number`).click();
  await expect(page.locator('calendar-grid.day .entry-column', { hasText: title })).toBeVisible();
  await filterBy(page, 'Semana');
  await goTo(page, DAY);
  await expect(page.locator('calendar-grid.week .entry-column', { hasText: title })).toBeVisible();
  await filterBy(page, 'Agenda');
  await goTo(page, DAY);
  await row(page, title).click();
  await button(page, 'Editar').click();
  await button(page, 'Editar observação').click();
  await page.locator('rich-editor [contenteditable]').fill('Levar as chaves');
  await button(page, 'OK').click();
  await form(page).getByLabel('Hora inicial').fill('18:00');
  await button(page, 'Salvar').click();
  // The start moved from 16:00 to 18:00, so saving brings up a question. "Não" leaves the visit
  // done, as the last check shows; in the next test "Sim" makes a canceled visit active again.
  await button(page.getByRole('alertdialog'), 'Não').click();
  await expect(page.locator('schedule .today').first()).toBeInViewport();
  // The list must match in length too, so this also proves that editing changed the one visit and
  // didn't add a second.
  expect(stored(product, title)).toMatchObject([{ done: true, description: expect.stringContaining('as chaves') }]);
});

test('a canceled visit is planned again with a new date', async ({ page, product }) => {
  const title = 'Visita com André Kawasaki';
  // Both sides are ISO texts in UTC, so comparing them as text compares them in time. If the demo
  // had no such visit ahead, the next line would throw before the browser does anything.
  const [visit] = stored(product, title).filter(({ initial_date }) => initial_date > new Date().toISOString());
  // The status is set in the records before the page is opened, so the browser gets the visit as
  // canceled from the start.
  calendarRecords(product.services).update('serra-azul', visit!.db_id, { status: 'canceled' });
  await openCalendar(page, product);
  await filterBy(page, 'Agenda');
  await row(page, title).first().click();
  await button(page, 'Editar').click();
  await form(page).getByLabel('Data inicial').fill(typed(DAY));
  await button(page, 'Salvar').click();
  await expect(page.getByRole('alertdialog')).toContainText('A data ou o horário mudou');
  await button(page, 'Sim').click();
  // The form closes after the save. Without this wait the single read below could come too early
  // and still find "canceled".
  await expect(form(page)).toHaveCount(0);
  expect(calendarRecords(product.services).get('serra-azul', visit!.db_id)).toMatchObject({ status: 'active' });
});

test('a task repeats; one item of it is changed, and the rest deleted', async ({ page, product }) => {
  await openCalendar(page, product);
  await goToMonth(page);
  // The position counts from the top left corner of the day's cell. A click there, away from the
  // day number, opens a form for that day, whereas a click on the number opens the day view.
  await page.locator(`calendar-grid [data-date="${DAY}"]`).click({ position: { x: 60, y: 110 } });
  await form(page).getByLabel('Título').fill('Regar as plantas');
  await button(page, 'Não se repete').click();
  await page.getByRole('option', { name: 'Personalizar...' }).click();
  await page.getByRole('radio', { name: 'Após' }).check();
  await page.getByLabel('Ocorrências').fill('3');
  await button(page, 'Concluir').click();
  await button(page, 'Salvar').click();
  // The task ends after three occurrences, and all three must be visible in this month for the
  // count to hold.
  await expect(entries(page, 'Regar as plantas')).toHaveCount(3);
  // Nobody typed a time. 12:00 in UTC is 09:00 in São Paulo, which is three hours behind.
  expect(stored(product, 'Regar as plantas')[0]!.initial_date).toBe(`${DAY}T12:00:00.000Z`);

  await entries(page, 'Regar as plantas').first().click();
  await button(page, 'Editar').click();
  await form(page).getByLabel('Título').fill('Podar as plantas');
  await button(page, 'Salvar').click();
  // The question is confirmed with its preset choice, which covers just this item: one of three
  // gets the new title and two keep the old one.
  await button(page.getByRole('alertdialog'), 'Salvar').click();
  await expect(entries(page, 'Regar as plantas')).toHaveCount(2);

  await entries(page, 'Regar as plantas').first().click();
  await button(page, 'Excluir').click();
  await button(page, 'Sim').click();
  // The first of the two remaining tasks is chosen, so "this and the following" removes both. The
  // renamed one comes before them and stays.
  await page.getByRole('radio', { name: 'Este e os seguintes' }).check();
  await button(page.getByRole('alertdialog'), 'Excluir').click();
  // "as plantas" is part of both titles, and a list with one pattern demands exactly one entry. So
  // the check fails if an old task is left as well as if the renamed one is gone.
  await expect(entries(page, 'as plantas')).toHaveText([/Podar/]);
});

test('a call that is planned in the agenda shows there', async ({ page, product }) => {
  await openCalendar(page, product);
  await filterBy(page, 'Agenda');
  await expect(page.locator('schedule .today').first()).toBeInViewport();
  await add(page, 'Ligação');
  await form(page).getByLabel('Data inicial').fill(typed(DAY));
  // The preset time is the present one. Late in the evening the call would end on the next day.
  await form(page).getByLabel('Hora inicial').fill('10:00');
  await button(page, 'Vincular contato').click();
  await page.locator('search-contact input').fill('Helena Prado');
  await page.locator('found-contact', { hasText: 'Helena Prado' }).click();
  // The first save is refused, and the form must stay open with its values, because the second
  // click on "Salvar" sends them again without any retyping.
  await page.route('**/v1/calendar-items', (route) => route.fulfill({ status: 403, json: {} }), { times: 1 });
  await button(page, 'Salvar').click();
  await expect(page.getByText('O Google Agenda não deixa mais')).toBeVisible();
  await button(page, 'Salvar').click();
  // The title was not typed; it is made from the kind and the linked contact. The agenda must also
  // have moved from today to the new call.
  await expect(row(page, 'Ligar para Helena Prado')).toBeInViewport();
  await button(page, 'Hoje').click();
  await expect(page.locator('schedule .today').first()).toBeInViewport();
});

test('a broker sees a colleague’s calendar, but changes nothing in it', async ({ page, product }) => {
  await openCalendar(page, product, 'bruno');
  await button(page, 'Filtrar').click();
  await page.locator('calendar-filter').getByLabel('Usuário').click();
  await page.getByRole('option', { name: 'Ana Martins' }).click();
  await button(page, 'Aplicar').click();
  await entries(page, 'Reunião da equipe').first().click();
  // This must come before the check for missing buttons. A count of zero would also be met while
  // the details are still empty.
  await expect(details(page)).toContainText('Ana Martins');
  await expect(details(page).getByRole('button', { name: /Editar|Excluir|Marcar|Reabrir/ })).toHaveCount(0);
});

test('the vacation calendar has an address and leads to leases; a Google account is linked and unlinked', async ({
  page,
  product,
}) => {
  await openCalendar(page, product);
  await filterBy(page, 'Temporada');
  await expect(addButton(page)).toHaveCount(0);
  await expect(page).toHaveURL(/calendar\/vacation/);
  // After a reload nothing but the address can tell the page which view to show, so finding a stay
  // afterwards proves that the address is enough.
  await page.reload();
  await page.locator('.entry-stay').first().click();
  await expect(page.locator('lease-details')).toContainText('Temporada');
  await page.goBack();

  await button(page, 'Ações').click();
  await page.getByRole('menuitem', { name: 'Vincular conta' }).click();
  await page.getByRole('button', { name: 'Permitir' }).click();
  await button(page, 'Ações').click();
  await page.getByRole('menuitem', { name: 'Desvincular conta' }).click();
  await expect(page.getByText('não está mais associada')).toBeVisible();
});

test('a reminder opens its visit, and that its contact, whose call is written down', async ({ page, product }) => {
  await signIn(page, product);
  await page.locator('#menu-notifications').click();
  await page
    .locator('notification')
    .getByRole('row')
    .filter({ hasText: /Visita.*André/ })
    .first()
    .click();
  await button(details(page), 'André Kawasaki').click();
  await expect(page.locator('contact-pane')).toContainText('André Kawasaki');
  // The visit's details have to close when its contact opens, or they would cover the pane that is
  // used next.
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await button(page.locator('contact-pane'), 'Ligar').first().click();
  // After a "tel:" link the browser may ignore real clicks.
  await button(form(page), 'Salvar').dispatchEvent('click');
  await expect(form(page)).toHaveCount(0);
  // The demo may hold other calls with this title. The highest id is taken as the newest.
  const newest = stored(product, 'Ligar para André Kawasaki').sort((a, b) => b.db_id - a.db_id)[0];
  // A call that is written down afterwards is already done and has no length: its start equals its
  // end.
  expect(newest).toMatchObject({ kind: 'call', done: true, initial_date: newest?.final_date });
});
