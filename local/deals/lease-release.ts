import { escapeHtml } from '#core/markup/escape-html';
import { RELEASE_SUBJECT } from '#deals/lease-release';
import { contactRecords, emailsOf } from '#local/contacts/contact-records';
import { sendAutomaticMail } from '#local/mail/mail-sending';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { agencyParameters } from '#local/settings/parameters';
import type { StoredDeal } from './deal-records.ts';

/** E-mails the contact of a rental deal that they can continue online. The e-mail is added to the histories of both. */
export function releaseLease(services: Services, database: string, deal: StoredDeal): void {
  if (deal.interest !== 'rent') refuse(400, 'Only a rental can be released');
  const contact = contactRecords(services).get(database, deal.contact_id ?? '') ?? refuse(400, 'Contact is required');
  const agency = agencyParameters(services, database).real_estate_data?.trade_mark ?? '';
  const lines = [
    `Olá, ${contact.name}!`,
    `A locação online de "${deal.title}" foi liberada para você. Responda a este e-mail para enviar os seus documentos e escolher a garantia.`,
    agency,
  ];
  const sent = sendAutomaticMail(services, database, {
    to: emailsOf(contact).slice(0, 1),
    subject: RELEASE_SUBJECT,
    body: lines.map((line) => `<p>${escapeHtml(line)}</p>`).join(''),
    contact_id: contact.db_id,
    deal_id: deal.db_id,
  });
  if (!sent) refuse(400, 'Contact has no e-mail');
}
