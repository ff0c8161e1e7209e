import { expect, test } from '#e2e/product';
import { openRoom } from './steps.ts';

test('colleagues chat live with a PDF, see the seen mark and search the room', async ({ page, product, elsewhere }) => {
  const other = await elsewhere();
  await Promise.all([
    openRoom(page, product, 'ana', 'Bruno Nakamura'),
    openRoom(other, product, 'bruno', 'Ana Martins'),
  ]);
  const [sent, received] = [page.locator('view-message').last(), other.locator('view-message').last()];
  const field = page.getByRole('textbox', { name: 'Escreva uma mensagem' });
  await field.fill('a<b e c>d');
  await field.press('Enter');
  await expect(received).toContainText('a<b e c>d');
  await expect(sent.locator('.message-seen')).toBeVisible();
  await expect(field).toHaveValue('');

  await page
    .locator('#upload-document')
    .setInputFiles({ name: 'Ficha.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') });
  await expect(received.getByRole('button', { name: 'Ficha.pdf' })).toBeEnabled();

  await page.getByRole('button', { name: 'Opções da conversa' }).click();
  await page.getByRole('menuitem').last().click();
  await page.locator('chat search-box input').fill('perdizes');
  await expect(page.locator('.highlight-text')).toHaveCount(2);
  await page.getByRole('button', { name: 'Resultado anterior' }).click();
  await expect(page.locator('.highlight-text').first()).toHaveClass(/highlight-select/);
});
