/*
 * Checks calendar days on a touch device whose clock is twelve hours ahead of the agency's time
 * zone. One whole-day task is created and found again by tapping its day, and then the day view is
 * left by a swipe and by the month picker.
 */
import { addDays, addMonths, firstOfMonth } from '#core/dates/day';
import { today } from '#core/dates/instant';
import { expect, test } from '#e2e/product';
import { add, button, entries, form, openCalendar, stored } from './steps.ts';

const ZONE = 'America/Sao_Paulo';

test.use({ timezoneId: 'Asia/Tokyo' });

test('far east of the agency, a whole day stays one day, and a tap opens the day that was tapped', async ({
  page,
  product,
}) => {
  product.services.documents.update('usersProfile', 'ana-martins', {
    regional_settings: { language: 'pt-BR', local: 'pt-BR', timezone: ZONE },
  });
  await openCalendar(page, product);
  await add(page, 'Tarefa');
  await form(page).getByLabel('Título').fill('Plantão');
  await form(page).getByRole('switch', { name: 'Dia inteiro' }).check();
  await form(page).getByRole('button', { name: 'Data inicial' }).tap();
  // Fourteen days after the first is the 15th, which the day view must show below.
  const day = addDays(firstOfMonth(today(ZONE)), 14);
  await page.locator(`[data-day="${day}"]`).tap();
  await button(page, 'Ok').tap();
  await button(page, 'Salvar').tap();
  await expect(form(page)).toHaveCount(0);
  // The day runs from 00:00 to 23:59 in São Paulo, three hours behind UTC. Midnight in Tokyo would
  // be 15:00 UTC on the day before.
  expect(stored(product, 'Plantão')).toMatchObject([
    { initial_date: `${day}T03:00:00.000Z`, final_date: `${addDays(day, 1)}T02:59:00.000Z` },
  ]);

  await page.locator(`calendar-grid [data-date="${day}"]`).tap();
  await expect(page.locator('calendar-grid.day .grid-header')).toContainText('15');
  await expect(entries(page, 'Plantão')).toBeVisible();
  // A swipe of 200 pixels to the left leads to the next day, the 16th.
  for (const [type, x] of [
    ['touchstart', 300],
    ['touchend', 100],
  ] as const)
    await page
      .locator('calendar .grid')
      .dispatchEvent(type, { changedTouches: [{ identifier: 1, pageX: x, pageY: 400 }] });
  await expect(page.locator('calendar-grid.day .grid-header')).toContainText('16');
  await expect(entries(page, 'Plantão')).toHaveCount(0);

  await page.locator('.month-name').tap();
  await button(page, 'Próximo mês').tap();
  // The first of the next month plus 19 days is the 20th.
  await page.locator(`[data-day="${addDays(addMonths(firstOfMonth(day), 1), 19)}"]`).tap();
  await expect(page.locator('navigation-calendar')).toHaveCount(0);
  await expect(page.locator('calendar-grid.day .grid-header')).toContainText('20');
});
