import { addDays } from '#core/dates/day';
import { escapeHtml } from '#core/markup/escape-html';
import { isOverdue, openOn } from '#invoices/invoice-amounts';
import type { InvoiceChannel } from '#invoices/invoice-enums';
import { contactRecords, emailsOf, phonesOf } from '#local/contacts/contact-records';
import { contractRecords } from '#local/contracts/contract-records';
import { integrationOf } from '#local/integrations/entries';
import { readerFor } from '#local/leases/lease-notices';
import { leaseRecords } from '#local/leases/lease-records';
import type { StoredEmail } from '#local/mail/mail-records';
import { keepUndelivered, sendAutomaticMail } from '#local/mail/mail-sending';
import { notify } from '#local/notifications/notifications';
import { type Reason, Refusal, refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { agencyMoney } from '#local/settings/agency-money';
import { agencyParameters, daysFor, sayFor } from '#local/settings/parameters';
import { invoiceRecords, type StoredInvoice } from './invoice-records.ts';
import { documentAddress, transferLines } from './invoice-document.ts';
import { tellInvoice } from './invoice-history.ts';
import { placeOf } from './invoice-books.ts';

/** Sends an invoice to its payer. WhatsApp messages are only marked as sent: the local services can't send them. */
export function sendInvoice(
  services: Services,
  database: string,
  invoice: StoredInvoice,
  channel: InvoiceChannel,
  by = '',
): StoredInvoice {
  const contact =
    (invoice.payer && contactRecords(services).get(database, invoice.payer)) || refuse(400, 'invoice_error_contact');
  if (channel === 'whatsapp') {
    const whatsapp = integrationOf(services, database, 'whatsapp');
    if (!whatsapp?.active || !whatsapp.send_invoice_to_tenant) refuse(400, 'invoice_error_whatsapp');
    if (!phonesOf(contact).length) refuse(400, 'invoice_error_no_phone');
  } else {
    const email = emailsOf(contact)[0] ?? refuse(400, 'invoice_error_no_email');
    const say = sayFor(services, database);
    const due = say(isOverdue(invoice, agencyDay()) ? 'vencida em' : 'com vencimento em');
    const lines = [`${say('Olá')}, ${contact.name}!`, ...linesOf(services, database, invoice)];
    const text = lines.map((line) => `<p>${escapeHtml(line)}</p>`).join('');
    const url = documentAddress(services, database, invoice);
    const mail = sendAutomaticMail(services, database, {
      to: [email],
      subject: `${say('Fatura')} ${invoice.code} ${due} ${daysFor(services, database)(invoice.due_date)}`,
      body: `${text}<p><a href="${url}">${say('Ver a fatura')}</a></p>`,
      contact_id: contact.db_id,
      area: 'invoices',
    });
    requireSent(services, database, mail);
  }
  const sent = invoiceRecords(services).update(database, invoice.db_id, {
    sent_at: new Date().toISOString(),
  })!;
  tellInvoice(services, database, sent, 'sent', by);
  return sent;
}

/** What the payer has to pay today, and how. */
function linesOf(services: Services, database: string, invoice: StoredInvoice): string[] {
  const { description, due_date, bank_slip, property_id } = invoice;
  const [say, writeDay, today] = [sayFor(services, database), daysFor(services, database), agencyDay()];
  const { open } = openOn(invoice, today);
  // Payers may rent several homes.
  const place = placeOf(services, database, property_id).property_address;
  const amount = agencyMoney(services, database)(open);
  const lines = [
    `${description}: ${amount}, ${say('com vencimento em')} ${writeDay(due_date)}.`,
    !!place && `${say('Imóvel')}: ${place}`,
    isOverdue(invoice, today) && say('A fatura está vencida.'),
    isOverdue(invoice, today) &&
      openOn(invoice, addDays(today, 1)).open > open &&
      `${say('O valor já inclui multa e juros e vale até')} ${writeDay(today)}. ${say('Depois, a fatura mostra o valor atualizado.')}`,
    bank_slip?.status === 'registered' && `${say('Linha digitável')}: ${bank_slip.digitable_line}`,
  ];
  const transfer = transferLines(services, database, invoice);
  if (transfer.length) lines.push(`${say('Dados para a transferência')}:`, ...transfer);
  return lines.filter((line) => typeof line === 'string');
}

/** Refuses with the mail server's message, if there is one. The undelivered e-mail stays in the histories. */
export function requireSent(services: Services, database: string, mail: StoredEmail | undefined): void {
  if (!mail) refuse(400, 'invoice_error_no_email');
  if (mail.error) refuse(400, mail.error as Reason, () => keepUndelivered(services, database, mail));
}

/**
 * True if the payer has owed an invoice of the contract for longer than the agency allows. New ones are then sent only
 * by hand.
 */
export function isSuspended(services: Services, database: string, { contract, payer }: StoredInvoice): boolean {
  const days = agencyParameters(services, database).contract?.invoice_sending_suspend_days;
  if (!contract || !days) return false;
  const due = { to: addDays(agencyDay(), -days) };
  const owed = invoiceRecords(services).all(database, { contract: contract.db_id, due });
  // Unsent invoices were kept back or came back.
  return owed.some((one) => one.payer === payer && !!one.sent_at && isOverdue(one, agencyDay()));
}

/** Notifies the user who generated the invoice, else the one who entered its lease or contract, of a returned e-mail. */
export function notifyOfLostMail(services: Services, database: string, invoice: StoredInvoice): void {
  const { db_id, lease, contract, payer_name, description } = invoice;
  const terms = lease
    ? leaseRecords(services).get(database, lease.db_id)
    : contractRecords(services).get(database, contract?.db_id ?? 0);
  const created_by = invoice.created_by || (terms?.created_by ?? '');
  notify(services, database, readerFor(services, database, { created_by }), {
    type: 'system',
    title: 'email_not_delivered',
    description: escapeHtml(`${payer_name}\n${description}`),
    action: 'open_invoice',
    link: { type: 'Invoice', db_id },
  });
}

/**
 * Sends an invoice on the channels that were agreed. If that fails, a user has to send it. `onReturn` runs if the e-mail
 * comes back.
 */
export function sendAsAgreed(
  services: Services,
  database: string,
  invoice: StoredInvoice,
  onReturn?: () => void,
): StoredInvoice {
  let sent = invoice;
  for (const channel of [invoice.send_by_email && 'email', invoice.send_by_whatsapp && 'whatsapp'] as const) {
    if (!channel) continue;
    try {
      sent = services.db.transaction(() => sendInvoice(services, database, sent, channel));
    } catch (error) {
      // Payers without an address get no e-mail, so none comes back.
      if (error instanceof Refusal && error.afterRollback) {
        error.afterRollback();
        onReturn?.();
      }
    }
  }
  return sent;
}
