/*
 * Tests date, time and period fields with keyboard and mouse. Each test opens the same showcase
 * page and compares what a field shows with the value in an output, so a correct display over a
 * wrong value is noticed. The last tests repeat the choice of a day in several time zones, where a
 * careless conversion could shift it.
 */
import type { Page } from '@playwright/test';
import { expect, openShowcase, test } from '#e2e/showcase';

const output = (page: Page, name: string) => page.locator(`output[data-name=${name}]`);

test('a date is typed, pasted and corrected', async ({ page }) => {
  await openShowcase(page, 'dates');
  const field = page.getByRole('textbox', { name: 'Due date' });
  await field.fill('');
  // Types key by key, so the field gets the chance to add the slashes itself: 15082027 becomes
  // 15/08/2027.
  await field.pressSequentially('15082027');
  await expect(field).toHaveValue('15/08/2027');
  await expect(output(page, 'day')).toHaveText('2027-08-15');

  // A two-digit year is completed when the user leaves the field.
  await field.fill('1/3/26');
  await field.press('Tab');
  await expect(field).toHaveValue('01/03/2026');
  await expect(output(page, 'day')).toHaveText('2026-03-01');

  // Selects the old date, so that the typed digits replace it instead of being added to it.
  await field.selectText();
  await field.pressSequentially('31022026');
  await field.press('Tab');
  await expect(page.getByRole('alert')).toBeVisible();
  // 31 February doesn't exist, so the value is emptied; keeping the previous day would hide the
  // mistake.
  await expect(output(page, 'day')).toBeEmpty();
  // A date in ISO form is accepted as well, and 29 February is valid because 2028 is a leap year.
  await field.fill('2028-02-29');
  await field.press('Tab');
  await expect(page.getByRole('alert')).toBeHidden();
  await expect(output(page, 'day')).toHaveText('2028-02-29');

  const limited = page.getByRole('textbox', { name: 'The next ten days' });
  await limited.fill('01/01/2001');
  await limited.press('Tab');
  // The date exists but lies outside the allowed days, so it gets a message of its own.
  await expect(page.getByText('Este dia não pode ser escolhido')).toBeVisible();

  // The screen doesn't accept an empty date here.
  const kept = page.getByRole('textbox', { name: 'Kept by the screen' });
  await kept.fill('');
  await kept.press('Tab');
  // The field returns to the value that the screen kept, instead of staying empty.
  await expect(kept).toHaveValue('29/02/2028');
});

test('the calendar works by keyboard and gives the focus back', async ({ page }) => {
  await openShowcase(page, 'dates');
  const field = page.getByRole('textbox', { name: 'In a form' });
  await expect(field).toHaveValue('31/01/2026');
  // The arrow opens the calendar with the focus on the field's current day.
  await field.press('ArrowDown');
  const day = (name: string) => page.getByRole('dialog').getByRole('button', { name });
  await expect(day('sábado, 31 de janeiro de 2026')).toBeFocused();
  // Each step starts from the day that the one before it reached, so the order matters. A month
  // after 31 January is shortened to 28 February, `End` and `Home` go to the Saturday and the
  // Sunday of the week, and `Shift+PageUp` goes back a year.
  for (const [key, name] of [
    ['PageDown', 'sábado, 28 de fevereiro de 2026'],
    ['ArrowRight', 'domingo, 1 de março de 2026'],
    ['End', 'sábado, 7 de março de 2026'],
    ['ArrowUp', 'sábado, 28 de fevereiro de 2026'],
    ['Home', 'domingo, 22 de fevereiro de 2026'],
    ['Shift+PageUp', 'sábado, 22 de fevereiro de 2025'],
  ] as const) {
    await page.keyboard.press(key);
    await expect(day(name)).toBeFocused();
  }
  await page.keyboard.press('Enter');
  await expect(field).toHaveValue('22/02/2025');
  await expect(field).toBeFocused();
  await expect(output(page, 'starts')).toHaveText('2025-02-22');

  await field.press('ArrowDown');
  await expect(day('sábado, 22 de fevereiro de 2025')).toBeFocused();
  // Closes the calendar without a choice; the focus must return to the field here too, not just
  // after `Enter`.
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(field).toBeFocused();
});

test("unavailable days can't be chosen", async ({ page }) => {
  await openShowcase(page, 'dates');
  await page.clock.setFixedTime('2026-03-10T15:00:00Z');
  // The page was opened under the real date, so it is loaded again to work out the available days
  // from the fixed one.
  await page.reload();
  const taken = page.locator('calendar-day-picker').getByRole('button', { name: 'sexta-feira, 13 de março de 2026' });
  await expect(taken).toHaveAttribute('aria-disabled', 'true');
  // Sends the event directly, without Playwright's checks that the button can be clicked. The
  // picker itself must ignore it, and the value stays 2028-02-29.
  await taken.dispatchEvent('click');
  await expect(output(page, 'kept')).toHaveText('2028-02-29');
  await page.locator('calendar-day-picker').getByRole('button', { name: 'segunda-feira, 16 de março de 2026' }).click();
  await expect(output(page, 'kept')).toHaveText('2026-03-16');
});

test('a time is typed or chosen from the clock, and the day stays', async ({ page }) => {
  await openShowcase(page, 'dates');
  const time = page.getByRole('textbox', { name: 'Its time' });
  await expect(time).toHaveValue('15:30');
  await time.selectText();
  await time.pressSequentially('930');
  // Three digits are enough: 930 is read as 09:30, which is 12:30 in UTC, on the same day as
  // before.
  await expect(output(page, 'visit')).toHaveText('2026-03-01T12:30:00.000Z');
  await time.fill('');
  await time.press('Tab');
  // An emptied time is put back when the field is left, so the appointment never lacks one.
  await expect(time).toHaveValue('09:30');
  await time.press('ArrowDown');
  await page.getByRole('radio', { name: '10', exact: true }).click();
  await page.getByRole('radio', { name: '15', exact: true }).click();
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(time).toHaveValue('10:15');
  await expect(time).toBeFocused();
  await expect(output(page, 'visit')).toHaveText('2026-03-01T13:15:00.000Z');
});

test('a period never ends before it starts', async ({ page }) => {
  await openShowcase(page, 'dates');
  await page.getByRole('button', { name: 'Choose a period' }).click();
  const start = page.getByRole('dialog').getByRole('textbox', { name: 'Data inicial' });
  const end = page.getByRole('dialog').getByRole('textbox', { name: 'Data final' });
  await start.fill('01/01/2026');
  await end.fill('31/01/2026');
  await end.press('Tab');
  await start.fill('15/02/2026');
  await start.press('Tab');
  // A start after the end is pulled back to the end: 15 February becomes 31 January, and the
  // period is a single day.
  await expect(start).toHaveValue('31/01/2026');
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(output(page, 'period')).toHaveText('2026-01-31 2026-01-31');
});

// The zones lie on both sides of UTC, and one is off by a half hour. Midnight on 1 February in
// Tokyo is still 31 January in UTC, so a conversion through UTC could store the wrong day.
for (const timezoneId of ['America/Sao_Paulo', 'Asia/Tokyo', 'Asia/Kolkata']) {
  test.describe(`in ${timezoneId}`, () => {
    // Applies to the surrounding group only, which is why each zone has one of its own.
    test.use({ timezoneId });

    test('the chosen day is stored', async ({ page }) => {
      await openShowcase(page, 'dates');
      const field = page.getByRole('textbox', { name: 'Kept by the screen' });
      await expect(field).toHaveValue('29/02/2028');
      await field.press('ArrowDown');
      // The name also matches 11 and 21 February, because it may appear anywhere in the label;
      // `first()` takes the 1st.
      await page.getByRole('dialog').getByRole('button', { name: '1 de fevereiro de 2028' }).first().click();
      await expect(output(page, 'kept')).toHaveText('2028-02-01');
      // In São Paulo this day had no midnight, because daylight saving time began.
      await field.fill('04/11/2018');
      await expect(output(page, 'kept')).toHaveText('2018-11-04');
      await expect(field).toHaveValue('04/11/2018');
    });
  });
}
