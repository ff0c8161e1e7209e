/*
 * Checks where notifications lead: to an invoice, to forms that send a report, to an action within
 * the text, and to records that exist only on this device. The first walk creates its
 * notifications through `tell` before signing in and opens them one after another above the list.
 * The second creates none: it writes refused records into the browser's database with
 * `keepRefused`, and the app has to turn them into notifications itself.
 */
import type { Page } from '@playwright/test';
import { actAsInstalledApp } from '#e2e/installed-app';
import { expect, type Product, signIn, test } from '#e2e/product';
import { notaRecords } from '#local/invoices/fiscal/nota-fiscal-records';
import { notify } from '#local/notifications/notifications';
import type { NewNotification } from '#notifications/notification';

const AGENCY = 'serra-azul';
const item = (page: Page, title: string) => page.locator('notification-item', { hasText: title });

/**
 * The recipient is the user that `signIn` takes by default. `given` is spread last, so a walk can
 * replace the type as well.
 */
function tell(product: Product, given: Partial<NewNotification> & { title: string }): void {
  notify(product.services, AGENCY, 'ana-martins', { type: 'system', ...given });
}

test('service invoices and forms to send reports open above the list', async ({ page, product }) => {
  const url = 'https://arquivos.exemplo/relatorio.pdf';
  // The key goes into the link and the invoice itself supplies the customer's name to look for, so
  // the walk depends on no fixed demo values.
  const { key, nota } = notaRecords(product.services).all(AGENCY)[0]!;
  tell(product, { title: 'Nota emitida', action: 'open_nota_fiscal', link: { type: 'NotaFiscal', db_key: key } });
  tell(product, { title: 'Por e-mail', action: 'open_email_report', url });
  tell(product, { title: 'Falta o contrato', description: '<b class="create_document">Criar agora</b>' });
  tell(product, { title: 'Por WhatsApp', action: 'open_whatsapp_report', url });
  await signIn(page, product);
  await page.locator('#menu-notifications').click();
  // The forms open above the list, so the last dialog is the one on top. Closing that one alone
  // leaves the list ready for the next item.
  const close = (): Promise<void> => page.getByRole('dialog').last().getByRole('button', { name: 'Fechar' }).click();

  await item(page, 'Nota emitida').click();
  await expect(page.locator('nota-fiscal-form')).toContainText(nota.cliente.nome);
  await close();
  await item(page, 'Por e-mail').click();
  await expect(page.locator('send-email').getByRole('textbox', { name: 'Texto' })).toContainText(url);
  await close();
  // Words in the text can have an action of their own.
  await item(page, 'Falta o contrato').getByText('Criar agora').click();
  await expect(page.locator('document-form')).toBeVisible();
  await close();
  await item(page, 'Por WhatsApp').click();
  // The address has to end the message, after a blank line. The form is left open, as nothing
  // follows.
  await expect(page.locator('whatsapp-send textarea')).toHaveValue(new RegExp(`Aqui está .*\n\n${url}$`));
});

/** Stores a record on the device as if the server had refused its upload. */
function keepRefused(page: Page, store: string, record: object): Promise<void> {
  // This function runs inside the page and can't see variables of the walk, so the name and the
  // record reach it as its one argument.
  const work = ([name, put]: readonly [string, object]): Promise<void> =>
    new Promise((resolve, reject) => {
      const opening = indexedDB.open(name, 1);
      // Runs only if the device has no such database yet. Otherwise the stores that the app made
      // are used as they are.
      opening.onupgradeneeded = () => {
        const documents = opening.result.createObjectStore('documents', { keyPath: '_id' });
        for (const key of ['code', 'db_id']) documents.createIndex(key, key);
      };
      opening.onerror = () => reject(new Error(name));
      opening.onsuccess = () => {
        const writing = opening.result.transaction('documents', 'readwrite');
        writing.objectStore('documents').put(put);
        // Waits for the whole transaction, since a successful `put` alone doesn't mean that the
        // record is committed. The connection is closed so that it can't hold up others to the
        // same database.
        writing.oncomplete = () => {
          opening.result.close();
          resolve();
        };
      };
    });
  const refused = { _rev: 1, action: 'ERROR', db_id: '0', code: '0', refusal: 'Recusado' };
  // Each user has a database per kind of record and agency, for example
  // `leads:ana-martins:serra-azul`. The fields in `record` win over the shared ones.
  return page.evaluate(work, [`${store}:ana-martins:${AGENCY}`, { ...refused, ...record }] as const);
}

test('a refused record opens only on the device that stores it', async ({ page, context, product }) => {
  await actAsInstalledApp(context);
  product.services.documents.update('usersProfile', 'ana-martins', { next_rating_date: '2100-01-01T00:00:00Z' });
  await signIn(page, product);
  await expect(page.locator('home-page')).toBeVisible();
  const badge = page.locator('#menu-notifications .badge');
  // The count is read before the records are stored, so the later check depends on the difference
  // alone: a count of 7 would have to become 10.
  const before = Number(await badge.textContent());
  const person = { firstname: 'Vera', lastname: 'Serrano', fullname: 'Vera Serrano' };
  await keepRefused(page, 'leads', { _id: 'a', type: 'lead', ...person });
  await keepRefused(page, 'contacts', { _id: 'b', type: 'organization', name: 'Padaria Serrano' });
  await keepRefused(page, 'properties', { _id: 'c', address: 'Rua das Flores, 10', neighborhood: 'Valongo' });
  // The records were written past the app, so nothing has told it about them. The connection is
  // dropped and restored before the count is expected to rise by one for each record.
  await context.setOffline(true);
  await context.setOffline(false);
  await expect(badge).toHaveText(String(before + 3));
  for (const [refused, screen] of [
    ['o lead Vera Serrano', 'contact-pane'],
    ['a organização Padaria Serrano', 'contact-pane'],
    ['o imóvel Rua das Flores, 10', 'property-details'],
  ] as const) {
    await page.locator('#menu-notifications').click();
    await item(page, refused).getByRole('button', { name: 'Editar' }).click();
    // Strips the article and the kind of record, which the screen doesn't have to show: "o lead
    // Vera Serrano" becomes "Vera Serrano". An earlier screen of the same kind may still be on the
    // page, hence `last()`.
    await expect(page.locator(screen).last()).toContainText(refused.replace(/^. \S+ /, ''));
  }
});
