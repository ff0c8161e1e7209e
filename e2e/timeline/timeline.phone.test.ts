/*
 * Drives the phone layout by taps: a note and then a task are added to a contact's timeline, and
 * the task is removed again.
 */
import { expect, test } from '#e2e/product';
import { button, entry, openTimeline } from './steps.ts';

test('on a phone, a note and a task are added with the floating button', async ({ page, product }) => {
  await openTimeline(page, product, 'Alice Lima');
  const add = async (what: string): Promise<void> => {
    // Looks inside the contact's frame, since other parts of the page may have a button of the
    // same name.
    await button(page.locator('contact-frame'), 'Adicionar').tap();
    await page.getByRole('menuitem', { name: what }).tap();
  };
  await add('Adicionar nota');
  await page.locator('note-form-modal [contenteditable=true]').fill('Prefere andar alto');
  await button(page, 'Salvar').tap();
  await expect(entry(page, 'Prefere andar alto')).toBeVisible();

  await add('Adicionar tarefa');
  await page.getByLabel('Título').fill('Mandar as plantas');
  await button(page, 'Salvar').tap();
  await button(entry(page, 'Mandar as plantas'), 'Cancelar').tap();
  // Cancelling takes the task out of the timeline instead of leaving it there marked as cancelled.
  await expect(entry(page, 'Mandar as plantas')).toHaveCount(0);
});
