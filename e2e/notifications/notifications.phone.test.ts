import { notify } from '#local/notifications/notifications';
import { expect, signIn, test } from '#e2e/product';

test('on a phone the list fills the screen and says so when there is nothing to open yet', async ({
  page,
  product,
}) => {
  await signIn(page, product, 'bruno');
  notify(product.services, 'serra-azul', 'bruno-nakamura', {
    type: 'system',
    action: 'open_analysis',
    title: 'Análise aprovada',
    link: { db_id: 1 },
  });
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('button', { name: 'Notificações' }).tap();
  const list = page.locator('notification');
  await expect(list).toBeVisible();
  await expect.poll(async () => (await list.boundingBox())?.width).toBe(390);
  const news = page.locator('notification-item', { hasText: 'Análise aprovada' });
  await news.tap();
  await expect(page.getByText('ainda não pode ser aberto aqui')).toBeVisible();
  await expect(news.getByRole('switch')).not.toBeChecked();
  await page.goBack();
  await expect(list).toHaveCount(0);
});
