import { expect, test } from '#e2e/product';
import { openMailbox, row, TABLE } from './mailbox.ts';
import { button } from './writing.ts';

test('an e-mail is answered to all, and archived', async ({ page, product }) => {
  await openMailbox(page, product);
  await row(page, TABLE).click();
  await button(page.locator('mail-view .answers'), 'Responder a todos').click();
  await expect(page.locator('send-email')).toContainText('plantao@horizonte.exemplo');
  await button(page.locator('send-email'), 'Enviar').click();
  await expect(page.locator('send-email')).toBeHidden();
  await button(page.locator('mail-view'), 'Mais opções').click();
  await page.getByRole('menuitem', { name: 'Arquivar' }).click();
  await expect(page.locator('mail-item').first()).toBeVisible();
  await expect(row(page, TABLE)).toBeHidden();
});
