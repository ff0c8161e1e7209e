import type { Page } from '@playwright/test';
import { expect, type Product, signIn, test } from '#e2e/product';
import { notaRecords } from '#local/invoices/fiscal/nota-fiscal-records';
import { notify } from '#local/notifications/notifications';
import type { NewNotification } from '#notifications/notification';

const AGENCY = 'serra-azul';
const item = (page: Page, title: string) => page.locator('notification-item', { hasText: title });

function tell(product: Product, given: Partial<NewNotification> & { title: string }): void {
  notify(product.services, AGENCY, 'ana-martins', { type: 'system', ...given });
}

test('a service invoice and the two ways to pass on a report open above the list; what is gone says so', async ({
  page,
  product,
}) => {
  const url = 'https://arquivos.exemplo/relatorio.pdf';
  const { key, nota } = notaRecords(product.services).all(AGENCY)[0]!;
  tell(product, { title: 'Nota emitida', action: 'open_nota_fiscal', link: { type: 'NotaFiscal', db_key: key } });
  tell(product, { title: 'Por e-mail', action: 'open_email_report', url });
  tell(product, { title: 'Por WhatsApp', action: 'open_whatsapp_report', url });
  tell(product, { title: 'Compromisso apagado', type: 'task', link: { type: 'Calendar', db_id: 999_999 } });
  await signIn(page, product);
  await page.locator('#menu-notifications').click();
  const close = (): Promise<void> => page.getByRole('dialog').last().getByRole('button', { name: 'Fechar' }).click();

  await item(page, 'Nota emitida').click();
  await expect(page.locator('nota-fiscal-form')).toContainText(nota.cliente.nome);
  await close();
  await item(page, 'Por e-mail').click();
  await expect(page.locator('send-email').getByRole('textbox', { name: 'Texto' })).toContainText(url);
  await close();
  await item(page, 'Por WhatsApp').click();
  await expect(page.locator('whatsapp-send textarea')).toHaveValue(new RegExp(`Aqui está .*\n\n${url}$`));
  await close();
  await expect(item(page, 'Compromisso apagado').getByRole('button', { name: 'Concluir' })).toHaveCount(0);
  await item(page, 'Compromisso apagado').click();
  await expect(page.getByText('Talvez não exista mais').last()).toBeVisible();
});
