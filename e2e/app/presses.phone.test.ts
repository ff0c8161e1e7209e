/*
 * Checks on a touch screen that a quick double tap opens a confirmation without also answering it.
 * A first round only measures where "yes" appears and then declines. After that the page is
 * shifted so that both taps land on one point.
 */
import type { Locator } from '@playwright/test';
import { expect, test } from '#e2e/product';
import { AGENCY, button, leases, openLeases } from '#e2e/leases/wizard-steps';
import { invoiceRecords } from '#local/invoices/invoice-records';

const centre = async (control: Locator): Promise<[number, number]> => {
  const { x, y, width, height } = (await control.boundingBox())!;
  return [x + width / 2, y + height / 2];
};

test('the second tap of a double tap doesn’t answer the question that the first one opened', async ({
  page,
  product,
}) => {
  const { code } = leases(product).find((one) => one.status === 'active' && one.has_invoice && one.indeterminate)!;
  const bills = (): number => invoiceRecords(product.services).all(AGENCY).length;
  await openLeases(page, product, code);
  const before = bills();
  const generate = button(page, 'Gerar agora');
  await generate.tap();
  const question = page.getByRole('alertdialog');
  const yes = await centre(button(question, 'Sim'));
  await button(question, 'Não').tap();
  await expect(question).toHaveCount(0);

  // Move the page so that "yes" opens at the place of the first tap.
  const [x, y] = await centre(generate);
  // With "yes" at (200, 500) and the button at (150, 300), the shift is 50px 200px, which brings
  // the button under "yes".
  await generate.evaluate(
    (element, ways) => (element.closest<HTMLElement>('.area')!.style.translate = ways),
    `${yes[0] - x}px ${yes[1] - y}px`,
  );
  await page.touchscreen.tap(...yes);
  await page.waitForTimeout(120);
  await page.touchscreen.tap(...yes);
  // An unwanted invoice needs time to appear, or the unchanged count would prove nothing.
  await page.waitForTimeout(500);
  await expect(question).toHaveCount(1);
  expect(bills()).toBe(before);
});
