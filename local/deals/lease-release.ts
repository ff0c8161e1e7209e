/*
 * Tells the contact of a rental deal by e-mail that they can continue online. The deal's proposals
 * and visits decide which home the text names, and the agency's language decides its wording. An
 * uncertain home only makes the text more general, whereas a wrong kind of deal, a missing contact
 * or an unsent e-mail ends in a refusal.
 */
import { escapeHtml } from '#core/markup/escape-html';
import type { DealVisit } from '#deals/deal';
import { ENGLISH_RELEASE_SUBJECT, RELEASE_SUBJECT } from '#deals/lease-release';
import type { ReserveStatus } from '#deals/property-reserve';
import { contactRecords, emailsOf } from '#local/contacts/contact-records';
import { sendAutomaticMail } from '#local/mail/mail-sending';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { agencyLanguage } from '#local/settings/parameters';
import { addressLine } from '#properties/address-line';
import { visitsOfDeal } from './deal-hooks.ts';
import type { StoredDeal } from './deal-records.ts';
import { reserveRecords } from './reserves/reserve-records.ts';

type Caller = Pick<Call, 'user' | 'rules' | 'database'>;

/**
 * The property that the contact will rent: that of the won or best proposal, else the one that they liked, or at least
 * didn't dislike, on a visit. Undefined if it could be several.
 */
function homeOf(services: Services, call: Caller, { db_id }: StoredDeal): StoredProperty | undefined {
  // The hook may be unset, in which case the proposals alone decide.
  const visits = visitsOfDeal.get(services)?.(call, db_id) ?? [];
  const proposals = reserveRecords(services).all(call.database, { deal: db_id, proposal: true });
  const proposed = (status: ReserveStatus): number[] =>
    proposals.filter((one) => one.status === status).map((one) => one.property_id);
  // Visits give the property's id in another form, so it is converted to a number like those of
  // the proposals.
  const visited = (fits: (visit: DealVisit) => boolean): number[] =>
    visits.filter(fits).flatMap(({ property }) => (property ? Number(property.db_id) : []));
  // The lists stand in order of certainty, and the first one that isn't empty is used alone. With
  // a pending proposal for home 7 and an active one for home 9, only 7 counts. The last list also
  // includes visits without an opinion.
  const [keys = []] = [
    ...(['deal_win', 'accepted', 'pending', 'active'] as const).map(proposed),
    visited(({ like }) => like),
    visited(({ notLike }) => !notLike),
  ].filter((found) => found.length);
  // Several proposals or visits for one home count once, and so don't make it look ambiguous.
  // Properties that are no longer found are dropped.
  const homes = [...new Set(keys)].flatMap((key) => propertyRecords(services).get(call.database, key) ?? []);
  const online = homes.filter((home) => home.available_digital_real_estate);
  // Homes that can be rented online take precedence: of 7 and 9, with only 9 online, 9 is chosen.
  // If both or neither are online, a second home remains and the result is undefined.
  const [home, other] = online.length ? online : homes;
  return other ? undefined : home;
}

/** The text names the home: the deal's title is written for colleagues. */
function wordsFor(name: string, home: StoredProperty | undefined, inEnglish: boolean): string[] {
  // Empty parts are left out, so an unknown home gives an empty place, and the sentences below
  // switch to their general form.
  const place = [addressLine(home), home?.neighborhood].filter(Boolean).join(', ');
  return inEnglish
    ? [
        `Hello, ${name}!`,
        `You can now rent ${place ? `the property at ${place}` : 'your new home'} online. Reply to this e-mail to send your documents and choose the guarantee.`,
      ]
    : [
        `Olá, ${name}!`,
        `A locação online ${place ? `do imóvel em ${place} ` : ''}foi liberada para você. Responda a este e-mail para enviar os seus documentos e escolher a garantia.`,
      ];
}

/** E-mails the contact of a rental deal that they can continue online. The e-mail is added to the histories of both. */
export function releaseLease(services: Services, call: Caller, deal: StoredDeal): void {
  const { database } = call;
  if (deal.interest !== 'rent') refuse(400, 'Only a rental can be released');
  const contact = contactRecords(services).get(database, deal.contact_id ?? '') ?? refuse(400, 'Contact is required');
  const inEnglish = agencyLanguage(services, database).startsWith('en');
  const lines = wordsFor(contact.name, homeOf(services, call, deal), inEnglish);
  // Only the contact's first address is used. Each line is escaped because names and addresses are
  // free text placed in HTML.
  const sent = sendAutomaticMail(services, database, {
    to: emailsOf(contact).slice(0, 1),
    subject: inEnglish ? ENGLISH_RELEASE_SUBJECT : RELEASE_SUBJECT,
    body: lines.map((line) => `<p>${escapeHtml(line)}</p>`).join(''),
    contact_id: contact.db_id,
    deal_id: deal.db_id,
  });
  // A contact without an address is noticed only here, through the result of the sending, since
  // the list of recipients may be empty.
  if (!sent) refuse(400, 'Contact has no e-mail');
}
