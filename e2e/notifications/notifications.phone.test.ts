/*
 * Checks on a phone that a notification leads to the analysis it is about, and that going back
 * retraces the way one screen at a time.
 */
import { analysisRecords } from '#local/leases/analyses/analysis-records';
import { notify } from '#local/notifications/notifications';
import { expect, signIn, test } from '#e2e/product';

test('on a phone the list fills the screen and opens what a notification is about', async ({ page, product }) => {
  await signIn(page, product, 'bruno');
  // The link needs a real record, so the id comes from the stored analyses. The `!` relies on the
  // demo data having at least one finished analysis of Bruno's.
  notify(product.services, 'serra-azul', 'bruno-nakamura', {
    type: 'system',
    action: 'open_analysis',
    title: 'Análise aprovada',
    link: {
      db_id: analysisRecords(product.services).all('serra-azul', {
        user: 'bruno-nakamura',
        status: 'analysis_done',
      })[0]!.db_id,
    },
  });
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('button', { name: 'Notificações' }).tap();
  const list = page.locator('notification');
  await expect(list).toBeVisible();
  // The box is null until the list is laid out, and its width may still change, so it is polled.
  // 390 is the width of the phone's viewport in the Playwright config.
  await expect.poll(async () => (await list.boundingBox())?.width).toBe(390);
  const news = page.locator('notification-item', { hasText: 'Análise aprovada' });
  await news.tap();
  await expect(page.locator('analysis-report')).toContainText('Serasa');
  await page.goBack();
  await expect(page.locator('analysis-financing-form')).toHaveCount(0);
  // Opening the analysis has marked the notification as read.
  await expect(news.getByRole('switch')).not.toBeChecked();
  await page.goBack();
  await expect(list).toHaveCount(0);
});
